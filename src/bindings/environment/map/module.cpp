/*
 * Builds the Lua tables for culling areas, saved lightmaps and map presets and puts them into one
 * module. The builders sit in an unnamed namespace, so other source files can't call them. The
 * nested types TextureData, MapPreset and MaterialRef have tables of their own beside those of the
 * classes that contain them.
 */
#include "bindings/environment/map/module.h"

#include "bindings/GivenList.h"
#include "environment/map/CullingAreaManager.h"
#include "environment/map/LightmapSavingData.h"
#include "environment/map/MapPresets.h"
#include "environment/map/StaticBatching.h"
#include "environment/map/UV2ShareManager.h"
#include "host/lua/Class.h"

using namespace LuaInterface;

namespace Bindings {
namespace {

ClassTable cullingAreaManager() {
    // Instance has a getter alone, so scripts fetch the manager through it but have no setter to
    // replace it.
    return Class<CullingAreaManager>()
        .staticProperty<&CullingAreaManager::Instance>("Instance")
        .method<&CullingAreaManager::SetAllAreaDirty>("SetAllAreaDirty");
}

ClassTable lightmapSavingData() {
    using L = LightmapSavingData;
    // Scripts know the field isOverrideModeAndTexture as OverrideMode, so a search for one name
    // misses the other.
    return Class<L>()
        .method<&L::GetOverrideTextureDatas>("GetOverrideTextureDatas")
        .method<&L::LoadData>("LoadData")
        .method<&L::ClearLightMapAndLoadData>("ClearLightMapAndLoadData")
        .method<&L::LoadLightmapIndex>("LoadLightmapIndex")
        .method<&L::ReplaceData>("ReplaceData")
        .method<&L::ApplyLightMapSettings>("ApplyLightMapSettings")
        .reflectOnly()
        .field<&L::isOverrideModeAndTexture>("OverrideMode");
}

ClassTable textureData() {
    using T = LightmapSavingData::TextureData;
    return Class<T>()
        .reflectOnly()
        .field<&T::lightmapFar>("lightmapFar")
        .field<&T::lightmapNear>("lightmapNear");
}

ClassTable mapPresets() {
    using Materials = GivenList<&MapPresets::materials>;
    using Refs = GivenList<&MapPresets::materialRefs>;
    using Presets = GivenList<&MapPresets::presets>;
    // The three lists go through the get and set of GivenList, while onFinish and terrain are
    // plain fields. Each alias fixes one member, so the getter and setter of a row can't end up on
    // different lists.
    return Class<MapPresets>()
        .field<&MapPresets::onFinish>("onFinish")
        .field<&MapPresets::terrain>("terrain")
        .property<&Materials::get, &Materials::set>("materials")
        .property<&Refs::get, &Refs::set>("materialRefs")
        .property<&Presets::get, &Presets::set>("presets")
        .method<&MapPresets::GetOriginMaterial>("GetOriginMaterial");
}

ClassTable mapPreset() {
    using P = MapPresets::MapPreset;
    return Class<P>()
        .reflectOnly()
        .field<&P::name>("name")
        .field<&P::materialPaths>("materialPaths")
        .field<&P::terrainSplatTexturePaths>("terrainSplatTexturePaths");
}

ClassTable materialRef() {
    using R = MapPresets::MaterialRef;
    return Class<R>().reflectOnly().field<&R::renderer>("renderer").field<&R::idInRenderer>("idInRenderer");
}

} // namespace

const Module& environmentMapModule() {
    // Built once, on the first call. A new builder has to be added to classes by hand, and the
    // types under storedOnly are those without a table in this module.
    static const Module module{
        .classes{
            cullingAreaManager(),
            lightmapSavingData(),
            mapPreset(),
            mapPresets(),
            materialRef(),
            textureData(),
        },
        .enums{},
        .storedOnly{
            &CullingArea::Type,
            &NoBatchingComponent::Type,
            &OverrideMeshBounds::Type,
            &UV2ShareManager::Type,
        },
    };
    return module;
}

} // namespace Bindings
