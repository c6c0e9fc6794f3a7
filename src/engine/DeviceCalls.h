#pragma once

namespace OmbraEngine {

// What was asked of a motor and a graphics driver that this machine hasn't: a part of the engine that only
// keeps count.
struct DeviceCalls {
    long vibrations = 0;
    long pluginEvents = 0; // their callbacks are pointers from a script, and never called
    int lastPluginEvent = 0;
};

} // namespace OmbraEngine
