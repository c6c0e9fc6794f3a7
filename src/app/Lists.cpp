/*
 * Gathers the Lua binding modules into one list and derives from it the classes that stored data
 * may create. The first function holds the list itself, and the second walks it, so a module
 * entered there brings its classes along without a second entry elsewhere. A module that is
 * included above but not entered in the list takes part in neither. The order of the list carries
 * over to the classes, module by module.
 */
#include "app/Lists.h"

#include "bindings/animation/module.h"
#include "bindings/assets/module.h"
#include "bindings/audio/clips/module.h"
#include "bindings/audio/module.h"
#include "bindings/effects/materials/module.h"
#include "bindings/effects/meshes/module.h"
#include "bindings/audio/voice/module.h"
#include "bindings/effects/module.h"
#include "bindings/effects/motion/module.h"
#include "bindings/engine/animation/module.h"
#include "bindings/engine/audio/module.h"
#include "bindings/engine/graphics/module.h"
#include "bindings/engine/module.h"
#include "bindings/engine/physics/module.h"
#include "bindings/engine/rendering/module.h"
#include "bindings/engine/text/module.h"
#include "bindings/engine/ui/module.h"
#include "bindings/environment/map/module.h"
#include "bindings/environment/movie/module.h"
#include "bindings/environment/grass/module.h"
#include "bindings/environment/posteffects/module.h"
#include "bindings/environment/sky/module.h"
#include "bindings/environment/water/module.h"
#include "bindings/environment/regions/module.h"
#include "bindings/files/module.h"
#include "bindings/fixtures/module.h"
#include "bindings/game/module.h"
#include "bindings/host/input/module.h"
#include "bindings/host/module.h"
#include "bindings/net/module.h"
#include "bindings/services/assistant/module.h"
#include "bindings/services/module.h"
#include "bindings/services/storage/module.h"
#include "bindings/ui/controls/module.h"
#include "bindings/ui/debug/module.h"
#include "bindings/ui/graphics/module.h"
#include "bindings/ui/hud/module.h"
#include "bindings/ui/layout/module.h"
#include "bindings/ui/module.h"
#include "bindings/ui/root/module.h"
#include "bindings/ui/text/module.h"
#include "bindings/ui/views/module.h"
#include "bindings/update/version/module.h"
#include "bindings/util/math/module.h"
#include "bindings/world/assist/module.h"
#include "bindings/world/behaviours/module.h"
#include "bindings/world/camera/module.h"
#include "bindings/world/drama/module.h"
#include "bindings/world/input/module.h"
#include "bindings/world/module.h"
#include "bindings/world/tween/module.h"
#include "bindings/world/motors/module.h"
#include "bindings/world/objects/module.h"
#include "bindings/world/skills/module.h"
#include "engine/EngineObject.h"

// An entry a line, by name.
// clang-format off

std::span<const LuaInterface::Module* const> Lists::modules() {
    using namespace Bindings;
    // The array is filled on the first call, by calling each module's function, so it doesn't
    // depend on the order in which static objects of other source files are set up. It holds
    // addresses only, so the modules must outlive it.
    static const LuaInterface::Module* const all[]{
        &animationModule(),
        &assetsModule(),
        &effectsMaterialsModule(),
        &effectsMeshesModule(),
        &audioVoiceModule(),
        &effectsModule(),
        &audioClipsModule(),
        &audioModule(),
        &effectsMotionModule(),
        &engineAnimationModule(),
        &engineAudioModule(),
        &engineGraphicsModule(),
        &engineModule(),
        &enginePhysicsModule(),
        &engineRenderingModule(),
        &engineTextModule(),
        &engineUiModule(),
        &environmentGrassModule(),
        &environmentMapModule(),
        &environmentPostEffectsModule(),
        &environmentMovieModule(),
        &environmentSkyModule(),
        &environmentWaterModule(),
        &environmentRegionsModule(),
        &filesModule(),
        &fixturesModule(),
        &gameModule(),
        &hostInputModule(),
        &hostModule(),
        &netModule(),
        &servicesAssistantModule(),
        &servicesModule(),
        &servicesStorageModule(),
        &uiControlsModule(),
        &uiDebugModule(),
        &uiGraphicsModule(),
        &uiHudModule(),
        &uiLayoutModule(),
        &uiModule(),
        &uiRootModule(),
        &uiTextModule(),
        &uiViewsModule(),
        &updateVersionModule(),
        &utilMathModule(),
        &worldAssistModule(),
        &worldBehavioursModule(),
        &worldCameraModule(),
        &worldDramaModule(),
        &worldInputModule(),
        &worldModule(),
        &worldTweenModule(),
        &worldMotorsModule(),
        &worldObjectsModule(),
        &worldSkillsModule(),
    };
    // The span points into the static array and stays valid after the return; callers needn't copy
    // it.
    return all;
}

// clang-format on

std::vector<TypeInfo*> Lists::storedClasses() {
    // The vector is built anew on each call and belongs to the caller, but the TypeInfo objects it
    // points to do not.
    std::vector<TypeInfo*> all;
    for (const LuaInterface::Module* module : modules()) {
        // A bound class counts only if it can be created and is an engine object. The test of
        // create leaves out classes that have nothing to make an instance with, and the second one
        // leaves out plain objects and helpers that are bound for scripts alone.
        for (const LuaInterface::ClassTable& table : module->classes)
            if (table.type.create && table.type.is(OmbraEngine::EngineObject::Type))
                all.push_back(&table.type);
        // These classes have no table for Lua here and are taken without the two tests. For
        // example, a module with three tables, one of them without create and one not an engine
        // object, and with two entries in storedOnly adds 1 + 2 = 3 classes.
        all.insert(all.end(), module->storedOnly.begin(), module->storedOnly.end());
    }
    // Duplicates are not removed: a class named by two modules, or both in a table and in
    // storedOnly, appears twice.
    return all;
}
