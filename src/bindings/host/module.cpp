/*
 * Gathers the host's class tables, its two enumerations and the types that are merely stored into
 * a single module. The tables come from functions defined in other source files and are called
 * once, when the module is first asked for. The layer enumeration is put together at run time from
 * the layer list, while the task priorities are written out as text.
 */
#include "bindings/host/module.h"

#include "host/scene/InstanceDrawer.h"
#include "host/scene/LayerDef.h"
#include "host/screen/HideSplashScreen.h"
#include "host/screen/UIVersionVisibility.h"
#include "host/tasks/TaskQueue.h"

using namespace LuaInterface;

namespace Bindings {

// A new class needs a declaration here and also an entry in the list below; with the declaration
// alone it compiles but never reaches the module.
ClassTable byteArray();
ClassTable componentEventLogger();
ClassTable countedDetail();
ClassTable dictionary();
ClassTable directory();
ClassTable kzDebug();
ClassTable list();
ClassTable logFilter();
ClassTable luaCodeSampler();
ClassTable luaConstructorInfo();
ClassTable luaEvent();
ClassTable luaMethodInfo();
ClassTable luaOmbraEventHandler();
ClassTable luaQProfiler();
ClassTable luaStringToTypeMapper();
ClassTable luaUInt64();
ClassTable luaValueInfo();
ClassTable objectsCounter();
ClassTable ombraDebugHelper();
ClassTable platformConfig();
ClassTable reflectionUtils();
ClassTable systemArray();
ClassTable systemObject();
ClassTable systemType();
ClassTable taskQueueForLua();
ClassTable threadJobForLua();
ClassTable timeSpan();
ClassTable waitHandle();

// The layers by their names, without blanks.
static EnumTable layerDef() {
    // Static, so that the text is built once and outlives any view of it that the returned table
    // may keep.
    static const std::string members = [] {
        std::string text;
        for (const auto& [layer, name] : OmbraAssist::LayerDef::all()) {
            // Blanks separate the members in this text, so a name must not contain any: layer 9
            // called "Far Away" becomes "FarAway=9 ".
            for (const char letter : name)
                if (letter != ' ') text += letter;
            // Each value is written out, so gaps between the layer numbers do no harm.
            text += '=' + std::to_string(layer) + ' ';
        }
        return text;
    }();
    return {"OmbraAssist.LayerDef", members};
}

const Module& hostModule() {
    // Built on the first call, after which callers share the same object. In the priorities, Low
    // and Begin are two names for 0, and End gives the enumeration its type.
    static const Module module{
        .classes{
            // clang-format off
            byteArray(),
            componentEventLogger(),
            countedDetail(),
            dictionary(),
            directory(),
            kzDebug(),
            list(),
            logFilter(),
            luaCodeSampler(),
            luaConstructorInfo(),
            luaEvent(),
            luaMethodInfo(),
            luaOmbraEventHandler(),
            luaQProfiler(),
            luaStringToTypeMapper(),
            luaUInt64(),
            luaValueInfo(),
            objectsCounter(),
            ombraDebugHelper(),
            platformConfig(),
            reflectionUtils(),
            systemArray(),
            systemObject(),
            systemType(),
            taskQueueForLua(),
            threadJobForLua(),
            timeSpan(),
            waitHandle(),
            // clang-format on
        },
        .enums{
            layerDef(),
            enumeration<TaskQueuePriority::End>("TaskQueuePriority",
                                                "Low=0 Begin=0 Normal High RealTime End"),
        },
        .storedOnly{
            &HideSplashScreen::Type,
            &InstanceDrawer::Type,
            &UIVersionVisibility::Type,
        },
    };
    return module;
}

} // namespace Bindings
