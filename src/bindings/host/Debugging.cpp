/*
 * Builds the Lua class tables for logging switches and for helpers that print scene nodes and
 * collections. KZDebug is reached through its static Instance, on which the switches and methods
 * work, while the helper functions need no object.
 */
#include "host/log/ComponentEventLogger.h"
#include "host/log/KZDebug.h"
#include "host/lua/Class.h"
#include "host/scene/OmbraDebugHelper.h"

using namespace LuaInterface;

namespace Bindings {

namespace {

// Serves only as the tag that Class needs, since the bound functions are named through
// OmbraDebugHelper.
struct DebugHelper { // a table needs a class
    static TypeInfo Type;
};
// constinit makes the compiler reject any run-time initialisation, so the description is ready
// before dynamic initialisers in other files run.
constinit TypeInfo DebugHelper::Type{describeStatic("OmbraDebugHelper")};

// A function pointer doesn't carry default arguments, so this wrapper makes the one-argument call
// that scripts know as FormatSceneNodeTree. The full parameter list is bound as
// FormatSceneNodeTree_2.
std::string formatWholeTree(const OmbraEngine::SceneNode* node) {
    return OmbraDebugHelper::FormatSceneNodeTree(node);
}

} // namespace

// Registers the class with no members of its own.
ClassTable componentEventLogger() { return Class<ComponentEventLogger>(); }

ClassTable kzDebug() {
    return Class<KZDebug>()
        .staticProperty<&KZDebug::Instance>("Instance")
        .property<&KZDebug::IsClientMove, &KZDebug::setIsClientMove>("IsClientMove")
        .property<&KZDebug::AutoLogLuaTrace, &KZDebug::setAutoLogLuaTrace>("AutoLogLuaTrace")
        .property<&KZDebug::LuaRegistryRefTrace, &KZDebug::setLuaRegistryRefTrace>("LuaRegistryRefTrace")
        .property<&KZDebug::IsSuppressLog, &KZDebug::setIsSuppressLog>("IsSuppressLog")
        .function<&KZDebug::ClearStaticState>("ClearStaticState")
        .function<&KZDebug::init>("init")
        .method<&KZDebug::Clear>("Clear")
        .method<&KZDebug::SetSuppressLog>("SetSuppressLog");
}

ClassTable ombraDebugHelper() {
    return Class<DebugHelper>()
        .function<&OmbraDebugHelper::FormatSceneNodePath>("FormatSceneNodePath")
        .function<&formatWholeTree>("FormatSceneNodeTree")
        .function<&OmbraDebugHelper::FormatSceneNodeTree>("FormatSceneNodeTree_2")
        .function<&OmbraDebugHelper::FormatCollection>("FormatCollection")
        .function<&OmbraDebugHelper::AddWeakReference>("AddWeakReference")
        .function<&OmbraDebugHelper::GetAllWeakLiveObjs>("GetAllWeakLiveObjs");
}

} // namespace Bindings
