#include "bindings/LuaHost.h"

namespace Bindings {

static constexpr LuaInterface::EnumTable enums[] = {
    {"TaskQueuePriority", "Low=0 Begin=0 Normal High RealTime End"},
    {"BehaviorType", "Move AvatarMove Turn SkillJump SkillMove Fly AutoMove NumType Invalid=-1"},
    {"EaseType", "easeInQuad easeOutQuad easeInOutQuad easeInCubic easeOutCubic easeInOutCubic easeInQuart "
                 "easeOutQuart easeInOutQuart easeInQuint easeOutQuint easeInOutQuint easeInSine easeOutSine "
                 "easeInOutSine easeInExpo easeOutExpo easeInOutExpo easeInCirc easeOutCirc easeInOutCirc "
                 "linear spring bounce easeInBack easeOutBack easeInOutBack elastic punch"},
    {"KZObjectMoveStyle", "OnGround InSky InWater Jump"},
    {"OmbraAssist.LayerDef",
     "Default TransparentFX IgnoreRaycast Water=4 UI Terrain=8 Building Player NPC NPCBlocking Matter "
     "SmallBuilding FX FXCG HostPlayer UI_Forever UI_Model_1 MineBlocking FarBuilding LakeRiver "
     "FenceBlocking PateTextCG=28 UICG PateText Invisible"},
    {"BehaviorFinishState", "Cancel Success Clear"},
    {"FxPlayFlags", "EnemyEffect=1"},
    {"OmbraEngine.UI.UIHelper+ScrollToChildAlign", "Top=1 Left Middle Bottom Right Insight Insight2"},
    {"InputType", "FingerTouch MouseLeft MouseRight MouseMiddle"},
    {"ToskelWrapper+ToskelEventItem",
     "toskelEventStart toskelGetDirBegin toskelGetDirFinish toskelProgramUpdateBegin "
     "toskelProgramUpdateFinish toskelResourceUpdateBegin toskelResourceUpdateFinish toskelSwitchPlatform "
     "toskelAuthorize toskelChooseServer toskelEnter"},

    {"OmbraEngine.SendMessageOptions", "RequireReceiver DontRequireReceiver"},
    {"OmbraEngine.Space", "World Self"},
    {"OmbraEngine.HideFlags", "None HideInHierarchy HideInInspector DontSaveInEditor=4 NotEditable=8 "
                              "DontSaveInBuild=16 DontUnloadUnusedAsset=32 DontSave=52 HideAndDontSave=61"},
    {"OmbraEngine.LogType", "Error Assert Warning Log Exception"},
    {"OmbraEngine.DeviceType", "Unknown Handheld Console Desktop"},
    {"OmbraEngine.NPOTSupport", "None Restricted Full"},
};

std::span<const LuaInterface::EnumTable> allEnums() { return enums; }

} // namespace Bindings
