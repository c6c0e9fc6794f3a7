/*
 * Runs a queued protocol through its client; exceptions other than ProtocolException pass on to
 * the caller.
 */
#include "net/extras/Task.h"

#include "engine/Log.h"

void KORV::Task::run() const {
    try {
        Dispatch(*manager, *session, protocol);
    } catch (const ProtocolException& failure) {
        OmbraEngine::Log::exception(failure, "while a protocol was dispatched");
        session->Close();
    }
}
