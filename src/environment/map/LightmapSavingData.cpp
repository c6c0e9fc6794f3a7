/*
 * Puts the lightmaps of one piece into the world's list and points the piece's renderers and
 * terrains at them. The public calls differ just in the way, the first slot and whether scales and
 * offsets are left alone; load does the work for all of them. The stored indices count from the
 * piece's own first lightmap, so load adds the first slot to them. The override switch is read at
 * each load, and changing it does nothing to what was loaded before.
 */
#include "environment/map/LightmapSavingData.h"

#include "engine/Engine.h"
#include "util/math/Stored.h"
#include "util/object/Box.h"

using namespace OmbraEngine;

constinit TypeInfo LightmapSavingData::Type{
    describe<LightmapSavingData, ScriptBehaviour>("LightmapSavingData")};
constinit TypeInfo LightmapSavingData::TextureData::Type{
    describeValue<TextureData>("LightmapSavingData+TextureData")};

std::span<const Field> LightmapSavingData::TextureData::fields() {
    static constexpr Field all[]{
        stored<&TextureData::lightmapFar>("lightmapFar"),
        stored<&TextureData::lightmapNear>("lightmapNear"),
    };
    return all;
}

template <class T> std::span<const Field> LightmapSavingData::Baked<T>::fields() {
    static constexpr Field all[]{
        // The one template serves renderers and terrains, and the name of this field is all that
        // differs between them.
        stored<&Baked::target>(std::same_as<T, Renderer> ? "renderer" : "terrain"),
        stored<&Baked::lightmapIndex>("lightmapIndex"),
        stored<&Baked::lightmapScaleOffset>("lightmapScaleOffset"),
    };
    return all;
}

std::span<const Field> LightmapSavingData::UVShares::fields() {
    static constexpr Field all[]{
        stored<&UVShares::sourceRender>("sourceRender"),
        stored<&UVShares::targetRenders>("targetRenders"),
    };
    return all;
}

std::span<const Field> LightmapSavingData::fields() {
    using L = LightmapSavingData;
    static constexpr Field all[]{
        stored<&L::uvShares>("uvShares"),
        stored<&L::isOverrideModeAndTexture>("isOverrideModeAndTexture"),
        stored<&L::overrideLightmapsMode>("overrideLightmapsMode"),
        stored<&L::overrideTextureDatas>("overrideTextureDatas"),
        stored<&L::lightmapsMode>("lightmapsMode"),
        stored<&L::textureDatas>("textureDatas"),
        stored<&L::terrainDatas>("terrainDatas"),
        stored<&L::rendererDatas>("rendererDatas"),
    };
    return all;
}

void LightmapSavingData::OnLoaded() {
    // After loading, a missing second set becomes an empty one, so that turning the switch on
    // gives no lightmaps rather than an exception.
    if (!overrideTextureDatas) overrideTextureDatas.emplace();
}

void LightmapSavingData::letGo() {
    textureDatas.clear();
    overrideTextureDatas.reset();
}

const std::vector<LightmapSavingData::TextureData>& LightmapSavingData::GetOverrideTextureDatas() const {
    return overrideTextureDatas ? *overrideTextureDatas : throw NullReferenceException();
}

LightmapsMode LightmapSavingData::EffectiveLightmapsMode() const {
    return isOverrideModeAndTexture ? overrideLightmapsMode : lightmapsMode;
}

const std::vector<LightmapSavingData::TextureData>& LightmapSavingData::EffectiveTextureDatas() const {
    return isOverrideModeAndTexture ? GetOverrideTextureDatas() : textureDatas;
}

void LightmapSavingData::append(bool indexOnly) {
    load(Way::Append, enginePart<LightmapSettings>().lightmaps.size(), indexOnly);
}

// Appending from slot 0 writes over the world's lightmaps, and load cuts off those beyond the
// piece's own.
void LightmapSavingData::ClearLightMapAndLoadData() { load(Way::Append, 0, false); }
void LightmapSavingData::ReplaceData(bool indexOnly) { load(Way::Replace, 0, indexOnly); }

void LightmapSavingData::ApplyLightMapSettings(int slot) {
    if (slot >= 0 && slot < std::ssize(enginePart<LightmapSettings>().lightmaps))
        load(Way::Overwrite, slot, false);
}

void LightmapSavingData::load(Way way, std::size_t firstSlot, bool indexOnly) {
    const std::string owner = sceneNode()->ToString();
    // This throws when the switch is on and there is no second set. It comes before the world's
    // settings are touched, so they are then unchanged.
    const std::vector<TextureData>& pairs = EffectiveTextureDatas();
    auto& [lightmaps, mode] = enginePart<LightmapSettings>();
    if (way != Way::Overwrite) mode = EffectiveLightmapsMode();
    // With 3 lightmaps in the world and 2 here, appending makes 5, while starting at slot 0 leaves
    // 2. Overwriting never shortens the list, but may lengthen it: from slot 2 it makes 4.
    lightmaps.resize(std::max(firstSlot + pairs.size(), way == Way::Overwrite ? lightmaps.size() : 0));
    for (std::size_t i = 0; i < pairs.size(); ++i)
        lightmaps[firstSlot + i] = {pairs[i].lightmapFar, pairs[i].lightmapNear};

    const auto point = [&](const auto& entries) { // whether all of them are there
        for (const auto& [target, index, scaleOffset] : entries) {
            if (!target) continue;
            // When appending after 3 lightmaps, index 1 becomes 4. A negative index leaves the
            // target as it was, except when replacing: the first slot is 0 then, so -1 is written
            // as -1 and takes away the former lightmap.
            if (index >= 0 || way == Way::Replace)
                target->lightmapIndex = static_cast<int>(firstSlot + index);
            if (!indexOnly) target->lightmapScaleOffset = scaleOffset;
        }
        return std::ranges::all_of(entries, [](const auto& entry) { return bool(entry.target); });
    };
    // Two separate calls, so that the terrains are pointed at their lightmaps even when a renderer
    // is gone.
    const bool hasAllRenderers = point(rendererDatas), hasAllTerrains = point(terrainDatas);
    if (SetStaticFlag && way == Way::Append)
        for (const RendererData& entry : rendererDatas)
            if (entry.target && entry.lightmapIndex >= 0) entry.target->sceneNode()->setStatic(true);

    // Replacing is silent about lost targets, overwriting reports just renderers, and appending
    // reports both kinds.
    if (!hasAllRenderers && way != Way::Replace)
        Log::warning("some renderers in LightmapSavingData is null on: " + owner);
    if (!hasAllTerrains && way == Way::Append)
        Log::warning("some terrains in LightmapSavingData is null on: " + owner);
}
