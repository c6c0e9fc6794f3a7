/*
 * Describes hang points, help paths, nested prefabs and effect playback to Lua. Most rows bind
 * members directly; the two hang point methods go through wrappers that refuse a missing name.
 */
#include "host/lua/Class.h"
#include "world/assist/HangPointList.h"
#include "world/assist/HelpPath.h"
#include "world/assist/NestedPrefab.h"
#include "world/assist/PlayGfx.h"

using namespace LuaInterface;
using namespace OmbraAssist;

namespace Bindings {

namespace {

using PointName = std::optional<std::string_view>;

// An absent name throws ArgumentNullException before the list is searched; an empty string counts
// as a name and is passed on. The throw is the other branch of the conditional, so *name is never
// evaluated on an empty optional.
HangPointInfo* findHangPoint(HangPointList& list, PointName name) {
    return list.FindHangPoint(name ? *name : throw ArgumentNullException("name"));
}

// Refuses an absent name as findHangPoint does, but reports the parameter as hangPointName.
void attachSubObj(HangPointList& list, OmbraEngine::SceneNode* subObj, PointName name) {
    list.AttachSubObj(subObj, name ? *name : throw ArgumentNullException("hangPointName"));
}

} // namespace

ClassTable hangPointInfo() {
    using I = HangPointInfo;
    return Class<I>()
        .field<&I::name>("name")
        .field<&I::hangObj>("hangObj")
        .field<&I::offset>("offset")
        .field<&I::rotation>("rotation");
}

ClassTable hangPointList() {
    return Class<HangPointList>()
        .method<&findHangPoint>("FindHangPoint")
        .method<&attachSubObj>("AttachSubObj");
}

ClassTable helpPath() { return Class<HelpPath>().field<&HelpPath::path>("path"); }

// Generate and Clear are methods of an instance; RecursiveGenerate is registered with function, as
// a static one.
ClassTable nestedPrefab() {
    using N = NestedPrefab;
    return Class<N>()
        .field<&N::prefab>("prefab")
        .method<&N::Generate>("Generate")
        .function<&N::RecursiveGenerate>("RecursiveGenerate")
        .method<&N::Clear>("Clear");
}

ClassTable playGfx() {
    using G = PlayGfx;
    return Class<G>()
        .field<&G::GfxPath>("GfxPath")
        .field<&G::Duration>("Duration")
        .field<&G::PlayOnStart>("PlayOnStart")
        .property<&G::fxOne>("fxOne")
        .method<&G::isPlaying>("isPlaying")
        .method<&G::ContextMenu_Play>("ContextMenu_Play")
        .method<&G::Play>("Play")
        .method<&G::Stop>("Stop");
}

} // namespace Bindings
