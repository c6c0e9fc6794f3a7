#include "bindings/engine/module.h"

#include "engine/Log.h"
#include "engine/SceneNode.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

ClassTable asyncOperation();
ClassTable behaviour();
ClassTable component();
ClassTable engineObject();
ClassTable rectTransform();
ClassTable resources();
ClassTable scene();
ClassTable sceneManager();
ClassTable sceneNode();
ClassTable scriptBehaviour();
ClassTable sortingLayer();
ClassTable staticBatchingUtility();
ClassTable systemInfo();
ClassTable textAsset();
ClassTable time();
ClassTable transform();

const Module& engineModule() {
    static const Module module{
        .classes{
            asyncOperation(),
            behaviour(),
            component(),
            engineObject(),
            rectTransform(),
            resources(),
            scene(),
            sceneManager(),
            sceneNode(),
            scriptBehaviour(),
            sortingLayer(),
            staticBatchingUtility(),
            systemInfo(),
            textAsset(),
            time(),
            transform(),
        },
        .enums{
            {"OmbraEngine.DeviceType", "Unknown Handheld Console Desktop"},
            enumeration<EngineObject::HideAndDontSave>(
                "OmbraEngine.HideFlags",
                "None HideInHierarchy HideInInspector DontSaveInEditor=4 NotEditable=8 "
                "DontSaveInBuild=16 DontUnloadUnusedAsset=32 DontSave=52 HideAndDontSave=61"),
            enumeration<LogType::Exception>("OmbraEngine.LogType", "Error Assert Warning Log Exception"),
            {"OmbraEngine.NPOTSupport", "None Restricted Full"},
            enumeration<SendMessageOptions::DontRequireReceiver>("OmbraEngine.SendMessageOptions",
                                                                 "RequireReceiver DontRequireReceiver"),
            enumeration<Space::Self>("OmbraEngine.Space", "World Self"),
        },
    };
    return module;
}

} // namespace Bindings
