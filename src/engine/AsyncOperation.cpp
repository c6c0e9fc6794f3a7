/*
 * Defines the operation's type record, with Object as its base.
 */
#include "engine/AsyncOperation.h"

constinit TypeInfo OmbraEngine::AsyncOperation::Type{
    describe<AsyncOperation, Object>("OmbraEngine.AsyncOperation")};
