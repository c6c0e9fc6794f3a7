/*
 * Collects the three audio class tables from Sounds.cpp and the names of three enums into one
 * Module, built on the first call and shared by later ones.
 */
#include "bindings/engine/audio/module.h"

#include "engine/audio/AudioSource.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

ClassTable audioClip();
ClassTable audioListener();
ClassTable audioSource();

const Module& engineAudioModule() {
    // Each enumeration names the last enumerator of its list, such as Frame for Automatic Fixed
    // Frame, so the two must change together.
    static const Module module{

        .classes{
            audioClip(),
            audioListener(),
            audioSource(),
        },
        .enums{
            enumeration<AudioRollOffMode::Custom>("OmbraEngine.AudioRollOffMode",
                                                  "Logarithmic Linear Custom"),
            enumeration<AudioSpectrumWindow::Blackman>("OmbraEngine.AudioSpectrumWindow",
                                                       "Rectangular Triangle Hamming Hann Blackman"),
            enumeration<AudioVelocityUpdateMode::Frame>("OmbraEngine.AudioVelocityUpdateMode",
                                                        "Automatic Fixed Frame"),
        },
    };
    // Static storage keeps this reference valid after the function returns.
    return module;
}

} // namespace Bindings
