/*
 * Gathers the engine's core classes and enums into one Module for the Lua host. On the first call
 * the language names are joined into a text, the class functions run, and the enum rows pass
 * through withIdleEnums, whose result becomes the module's list. Later calls return the same
 * module without repeating this. The enum texts follow one notation: names are separated by
 * spaces, and a number is written where the count jumps.
 */
#include "bindings/engine/module.h"

#include "engine/Engine.h"
#include "engine/Event.h"
#include "engine/KeyCode.h"
#include "engine/QualitySettings.h"
#include "engine/SceneNode.h"
#include "engine/Sensors.h"
#include "engine/SystemLanguage.h"
#include "engine/TouchScreenKeyboard.h"
#include "host/screen/Movies.h"

#include <fmt/ranges.h>

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

// These are declared by hand and must match their definitions in name, namespace and return type.
// A new class needs a line here and a call in the list below, or scripts won't find it.
ClassTable application();
ClassTable asyncOperation();
ClassTable behaviour();
ClassTable component();
ClassTable engineObject();
ClassTable gyroscope();
ClassTable input();
ClassTable qualitySettings();
ClassTable rectTransform();
ClassTable resolution();
ClassTable resources();
ClassTable scene();
ClassTable sceneManager();
ClassTable sceneNode();
ClassTable screen();
ClassTable scriptBehaviour();
ClassTable sortingLayer();
ClassTable staticBatchingUtility();
ClassTable systemInfo();
ClassTable textAsset();
ClassTable time();
ClassTable touch();
ClassTable touchScreenKeyboard();
ClassTable transform();
ClassTable www();
// Takes the rows written below by value and returns the list that the module stores, so the enums
// a script sees are those of the result, not just those spelled out in this function.
std::vector<EnumTable> withIdleEnums(std::vector<EnumTable> others);

// A name without a number is one more than the name before it. Backspace=8 makes Tab 9, and Return
// needs its own 13 because 10 to 12 are left out. Slash comes to 47, so Number0 to Number9 are 48
// to 57; BackQuote=96 puts A at 97 and Z at 122. Numlock=300 leads to LeftAlt at 308, the
// enumerator given with this list below. Inserting a name in the middle of a run shifts those
// after it up to the next written number.
constexpr std::string_view keyCodes =
    "None Backspace=8 Tab Return=13 Pause=19 Escape=27 Space=32 "
    "Quote=39 Comma=44 Minus Period Slash "
    "Number0 Number1 Number2 Number3 Number4 Number5 Number6 Number7 Number8 Number9 "
    "Semicolon=59 Equals=61 LeftBracket=91 Backslash RightBracket BackQuote=96 "
    "A B C D E F G H I J K L M N O P Q R S T U V W X Y Z "
    "Delete=127 "
    "Keypad0=256 Keypad1 Keypad2 Keypad3 Keypad4 Keypad5 Keypad6 Keypad7 Keypad8 Keypad9 "
    "KeypadPeriod KeypadDivide KeypadMultiply KeypadMinus KeypadPlus Enter "
    "Up=273 Down Right Left Insert Home End PageUp PageDown "
    "F1 F2 F3 F4 F5 F6 F7 F8 F9 F10 F11 F12 F13 F14 F15 "
    "Numlock=300 CapsLock ScrollLock RightShift LeftShift RightCtrl LeftCtrl RightAlt LeftAlt";

// The module is built on the first call, and the language guarantees that this happens once even
// when threads arrive together. Should a table function throw, nothing is kept and the next call
// starts again.
const Module& engineModule() {
    // The names come from systemLanguageNames, so the script's enum follows that list in order and
    // content. The text is static and is finished before the module that uses it; statics are
    // destroyed in reverse, so it also outlives the module.
    static const std::string languages = fmt::format("{}", fmt::join(systemLanguageNames, " "));
    // Flags are written with their numbers because they combine as bits. In HideFlags, DontSave=52
    // is 4 + 16 + 32, and HideAndDontSave=61 adds 1 for HideInHierarchy and 8 for NotEditable. A
    // changed bit therefore means working out both sums again. With enumeration, the template
    // argument must remain the last name of its text, as FourBones is for BlendWeights.
    static const Module module{
        .classes{
            application(),
            asyncOperation(),
            behaviour(),
            component(),
            engineObject(),
            gyroscope(),
            input(),
            qualitySettings(),
            rectTransform(),
            resolution(),
            resources(),
            scene(),
            sceneManager(),
            sceneNode(),
            screen(),
            scriptBehaviour(),
            sortingLayer(),
            staticBatchingUtility(),
            systemInfo(),
            textAsset(),
            time(),
            touch(),
            touchScreenKeyboard(),
            transform(),
            www(),
        },
        .enums = withIdleEnums({
            enumeration<AnisotropicFiltering::ForcedOn>("OmbraEngine.AnisotropicFiltering",
                                                        "Off PerTexture ForcedOn"),
            enumeration<BlendWeights::FourBones>("OmbraEngine.BlendWeights",
                                                 "OneBone=1 TwoBones FourBones=4"),
            enumeration<ColorSpace::Linear>("OmbraEngine.ColorSpace", "Gamma Linear"),
            enumeration<DeviceOrientation::FaceDown>(
                "OmbraEngine.DeviceOrientation",
                "Unknown Portrait PortraitUpsideDown LandscapeLeft LandscapeRight FaceUp FaceDown"),
            {"OmbraEngine.DeviceType", "Unknown Handheld Console Desktop"},
            enumeration<EventType::ExecuteCommand>("OmbraEngine.EventType",
                                                   "KeyDown ValidateCommand ExecuteCommand"),
            enumeration<Movies::ControlMode::Hidden>("OmbraEngine.FullScreenMovieControlMode",
                                                     "Full Minimal CancelOnInput Hidden"),
            enumeration<Movies::ScalingMode::Fill>("OmbraEngine.FullScreenMovieScalingMode",
                                                   "None AspectFit AspectFill Fill"),
            enumeration<EngineObject::HideAndDontSave>(
                "OmbraEngine.HideFlags",
                "None HideInHierarchy HideInInspector DontSaveInEditor=4 NotEditable=8 "
                "DontSaveInBuild=16 DontUnloadUnusedAsset=32 DontSave=52 HideAndDontSave=61"),
            enumeration<IMECompositionMode::Off>("OmbraEngine.IMECompositionMode", "Automatic On Off"),
            enumeration<KeyCode::LeftAlt>("OmbraEngine.KeyCode", keyCodes),
            enumeration<LogType::Exception>("OmbraEngine.LogType", "Error Assert Warning Log Exception"),
            enumeration<NetworkReachability::LocalNetwork>("OmbraEngine.NetworkReachability",
                                                           "None CarrierData LocalNetwork"),
            {"OmbraEngine.NPOTSupport", "None Restricted Full"},
            enumeration<RuntimePlatform::Linux>("OmbraEngine.RuntimePlatform",
                                                "Windows=2 IOS=8 Android=11 Linux=13"),
            enumeration<ScreenOrientation::AutoRotation>(
                "OmbraEngine.ScreenOrientation",
                "Unknown Portrait PortraitUpsideDown LandscapeLeft LandscapeRight AutoRotation"),
            enumeration<SendMessageOptions::DontRequireReceiver>("OmbraEngine.SendMessageOptions",
                                                                 "RequireReceiver DontRequireReceiver"),
            enumeration<ShadowProjection::Stable>("OmbraEngine.ShadowProjection", "Close Stable"),
            enumeration<Space::Self>("OmbraEngine.Space", "World Self"),
            {"OmbraEngine.SystemLanguage", languages},
            enumeration<ThreadPriority::High>("OmbraEngine.ThreadPriority", "Low BelowNormal Normal High"),
            enumeration<TouchPhase::Canceled>("OmbraEngine.TouchPhase",
                                              "Began Moved Stationary Ended Canceled"),
            enumeration<TouchScreenKeyboardType::EmailAddress>(
                "OmbraEngine.TouchScreenKeyboardType",
                "Default ASCIICapable NumbersAndPunctuation NumberPad=4 NamePhonePad=6 EmailAddress"),
            enumeration<UserAuthorization::Microphone>("OmbraEngine.UserAuthorization",
                                                       "Camera=1 Microphone"),
        }),
        .storedOnly{
            &SceneNode::Type,
        },
    };
    return module;
}

} // namespace Bindings
