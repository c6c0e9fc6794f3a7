#include "gameutil/GameUtil.h"

// A family a line, by name.
// clang-format off
namespace GameUtil {

Family applicationFunctions(); // its life, timers, clocks, the sleep of the screen
Family branchFunctions(); // types, distances; the layers and material values of a node and all below
Family coolDownFunctions(); // the slots of the game, and the component that shows one
Family cursorFunctions(); // the desktop's, through its assistant
Family deviceFunctions(); // the soft keyboard, shakes, the window
Family diagnosticFunctions(); // memory, dumps, the watchdog, and the device
Family effectFunctions(); // requested from their pool, and played
Family encodingFunctions(); // UTF-16, Base64, MD5, zlib
Family fileFunctions(); // on the disk, in packages, and shipped
Family fontFunctions(); // what is on their textures
Family gameDataFunctions(); // received protocols, and the server's game commands
Family objectFunctions(); // characters: their component, timers, regions, bones and head texts
Family pictureFunctions(); // screenshots, and picture files
Family recordingFunctions(); // protocols written to a file, replayed, and as text
Family mapFunctions(); // lightmaps, presets, batches, fences
Family microphoneFunctions(); // which there are
Family resourceFunctions(); // bundles loaded and released, the pool of instances
Family soundFunctions(); // short clips, by their types
Family soundPlayerFunctions(); // the components that play sounds, muted
Family uiEventFunctions(); // the hook that hears them all, and a click without a finger
Family groundFunctions(); // its height, and where one can walk
Family uiViewFunctions(); // models and effects that stand in a window
Family updateFunctions(); // versions, the directory, the update of the resources, flags for the next start
Family waterFunctions(); // who wades in clear water, and how high it is
Family webFunctions(); // requests, uploads and downloads

std::vector<Family> families() {
    return {
        applicationFunctions(),
        branchFunctions(),
        coolDownFunctions(),
        cursorFunctions(),
        deviceFunctions(),
        diagnosticFunctions(),
        effectFunctions(),
        encodingFunctions(),
        fileFunctions(),
        fontFunctions(),
        gameDataFunctions(),
        objectFunctions(),
        pictureFunctions(),
        recordingFunctions(),
        mapFunctions(),
        microphoneFunctions(),
        resourceFunctions(),
        soundFunctions(),
        soundPlayerFunctions(),
        uiEventFunctions(),
        groundFunctions(),
        uiViewFunctions(),
        updateFunctions(),
        waterFunctions(),
        webFunctions(),
    };
}

} // namespace GameUtil
