/*
 * Describes the listener's type as a Behaviour under its name.
 */
#include "engine/audio/AudioListener.h"

namespace OmbraEngine {

constinit TypeInfo AudioListener::Type{describe<AudioListener, Behaviour>("OmbraEngine.AudioListener")};

} // namespace OmbraEngine
