/*
 * Changes a map to one of its presets over several frames and reports to a callback whether it
 * worked. Requests become routines that wait in line on the helper, and each switches the
 * materials first and then the ground. What gets loaded is noted in the old list at once; when it
 * comes into use it trades places with the resource that its slot held before. So at the end of a
 * switch the old list has just what is no longer needed, and all of it is released.
 */
#include "environment/map/MapPresetsHelper.h"

#include "engine/Log.h"
#include "host/tasks/KZRuntime.h"

#include <fmt/format.h>

using namespace OmbraEngine;

constinit TypeInfo MapPresetsHelper::Type{describe<MapPresetsHelper, ScriptBehaviour>("MapPresetsHelper")};

namespace {

std::string GetStringFromArray(const std::vector<std::string>& texts, std::size_t index) {
    // A list that is too short counts as having an empty path there, which pathOf then replaces.
    return index < texts.size() ? texts[index] : "";
}

} // namespace

// ---- From the request to its report

void MapPresetsHelper::SwitchPreset(SceneNode& map, std::string_view presetName, OnFinish onFinish) {
    MapPresets* presets = map.GetComponent<MapPresets>();
    // A map without presets has nothing to switch, which counts as success.
    if (!presets) return onFinish(true);
    MapPresetsHelper& helper = *map.getOrAddComponent<MapPresetsHelper>();
    helper.m_mapPresets = presets;
    helper.SwitchPreset(presetName, std::move(onFinish));
}

void MapPresetsHelper::SwitchPreset(std::string_view presetName, OnFinish onFinish) {
    // No name means the first preset, the map as authored.
    if (presetName.empty()) return SwitchPresetByIndex(0, std::move(onFinish));
    const auto& presets = m_mapPresets->presets;
    for (int index = 0; presets && index < std::ssize(*presets); ++index)
        if ((*presets)[index] && (*presets)[index]->name == presetName)
            return SwitchPresetByIndex(index, std::move(onFinish));
    Log::warning(fmt::format("no preset with name: {}, on {}", presetName, name().value_or("")));
    onFinish(false);
}

void MapPresetsHelper::SwitchPresetByIndex(int index, OnFinish onFinish) {
    KZRuntime::Instance()->StartRoutine(SwitchPresetByIndexCoroutine(this, index, std::move(onFinish)));
}

Routine MapPresetsHelper::SwitchPresetByIndexCoroutine(Ref<MapPresetsHelper> helper, int index,
                                                       OnFinish onFinish) {
    // The old list and the current index serve one switch at a time, so a request has to wait
    // until those before it are done.
    State& state = helper->m_state;
    const Turn turn(state.line); // for the callback too, so that a switch that it starts is the last in line
    while (!turn.hasCome()) co_await nextFrame();
    // On the first switch, 0 says that the map still looks as authored. When it shares a clone
    // with an earlier map that isn't certain, and -1 matches no preset, so that even a switch to 0
    // does its work.
    if (!state.currentPresetIndex && !helper->isAbandoned())
        state.currentPresetIndex = helper->m_mapPresets->takeClones() ? 0 : -1;

    bool succeeded =
        !helper->isAbandoned() && (index == state.currentPresetIndex || helper->hasPreset(index));
    if (succeeded && index != state.currentPresetIndex) {
        // Stays so if a step throws or the map goes away meanwhile. A failed switch from 0 to 2
        // may have changed some materials, and a later request for 0 then restores them instead of
        // taking 0 for current.
        state.currentPresetIndex = -1;
        try {
            co_await helper->switchMaterials(index);
            co_await helper->switchTerrain(index);
            if (!helper->isAbandoned()) state.currentPresetIndex = index;
        } catch (const std::exception& failure) {
            Log::exception(failure, "MapPresetsHelper");
        }
        // Needed after a failure too, since the list may have resources that were loaded but never
        // came into use.
        helper->ReleaseAllOldResources();
        succeeded = state.currentPresetIndex == index;
    }
    onFinish(succeeded);
}

bool MapPresetsHelper::hasPreset(int index) const {
    const auto length = m_mapPresets->presets ? std::ssize(*m_mapPresets->presets) : -1;
    if (index >= 0 && index < length) return true;
    Log::warning(fmt::format("index >= this.preset.length  index {}   length: {}", index, length));
    return false;
}

// ---- The steps. Scripts run between them, and may change the presets or destroy the map.

std::string MapPresetsHelper::pathOf(int index, Paths paths, std::size_t slot) const {
    // Checked anew at each call, as the presets may have changed during a wait; the exception ends
    // the switch, which is then reported as failed.
    const auto& presets = m_mapPresets->presets;
    if (!presets || index >= std::ssize(*presets) || !(*presets)[index])
        throw InvalidOperationException(fmt::format("the preset {} was taken away", index));
    const std::string path = GetStringFromArray(*(*presets)[index].*paths, slot);
    // An empty path of preset 2 leads to the same slot of preset 0. There it is returned even if
    // empty, which ends the recursion.
    return path.empty() && index != 0 ? pathOf(0, paths, slot) : path;
}

Material* MapPresetsHelper::materialAt(std::size_t slot) const {
    const auto& refs = m_mapPresets->materialRefs;
    return refs && slot < refs->size() ? MapPresets::GetMaterialFromRef((*refs)[slot]) : nullptr;
}

Routine MapPresetsHelper::switchMaterials(int index) {
    m_mapPresets->takeClones();
    const std::size_t count = m_mapPresets->materialRefs ? m_mapPresets->materialRefs->size() : 0;
    for (std::size_t slot = 0; slot < count && !isAbandoned(); ++slot) {
        // The first preset loads no materials, since their authored looks are in the clones.
        if (index == 0) {
            if (materialAt(slot))
                restoreMaterial(slot);
            else
                Log::error(fmt::format("null origin material clone  @ {}, mappreset name: default   index: "
                                       "{}  material index: {}",
                                       name().value_or(""), index, slot));
            continue;
        }
        const std::string path = pathOf(index, &MapPresets::MapPreset::materialPaths, slot);
        Loaded loaded;
        Routine loading = LoadResource(path, loaded);
        co_await loading;
        if (isAbandoned()) co_return;

        const Material* source = as<Material>(loaded.asset.get());
        // Looked up after the wait, because the renderer or its materials may have changed during
        // it.
        Material* target = materialAt(slot);
        if (isNull(source)) {
            Log::error(fmt::format("null material  @ {}   index: {}  i: {}", path, index, slot));
        } else if (target == source) { // the map's own, which has the former look by now
            // Copying it onto itself would wipe it, as takeLook clears the target first.
            restoreMaterial(slot);
        } else if (target) {
            MapPresets::takeLook(*target, *source);
            // The slot now holds the new resource, and the former one takes its place among the
            // old. A load that failed or found no target isn't swapped, and so is released with
            // them.
            std::swap(m_state.materials[slot], m_state.old.at(loaded.place));
        }
    }
}

void MapPresetsHelper::restoreMaterial(std::size_t slot) {
    // The caller must have made sure that there is a material in this slot.
    Material& material = *materialAt(slot);
    const Material* origin = m_mapPresets->GetOriginMaterial(material.GetInstanceID());
    if (!origin) return;
    MapPresets::takeLook(material, *origin);
    // The authored look needs no loaded resource, so the slot is emptied and what it held is
    // released at the end of the switch.
    m_state.old.push_back(std::exchange(m_state.materials[slot], {}));
}

Routine MapPresetsHelper::switchTerrain(int index) {
    // All textures are loaded before the first is set, so the ground doesn't show a mixture of two
    // presets during the waits.
    std::array<Loaded, NormalSplatTextureCount + 1> textures;
    for (std::size_t slot = 0; slot < textures.size(); ++slot) {
        if (isAbandoned() || !m_mapPresets->terrain) co_return;
        Routine loading = LoadResource(pathOf(index, &MapPresets::MapPreset::terrainSplatTexturePaths, slot),
                                       textures[slot]);
        co_await loading;
    }
    if (!isAbandoned()) SetSplatTextures(textures);
}

void MapPresetsHelper::SetSplatTextures(std::span<const Loaded> textures) {
    const Weak<Terrain>& terrain = m_mapPresets->terrain;
    if (!terrain || !terrain->terrainData) return;
    std::vector<TerrainLayer>& layers = terrain->terrainData->layers;
    for (std::size_t slot = 0; slot < textures.size(); ++slot) {
        // Slots below NormalSplatTextureCount are the textures of the layers with the same index.
        // The one after them is the normal map of layer 0.
        const bool isNormalMap = slot == NormalSplatTextureCount;
        const std::size_t layer = isNormalMap ? 0 : slot;
        Texture2D* texture = as<Texture2D>(textures[slot].asset.get());
        // A layer whose texture is missing keeps the one it has.
        if (isNull(texture) || layer >= layers.size()) continue;
        (isNormalMap ? layers[layer].normalMap : layers[layer].texture) = texture;
        std::swap(m_state.textures[slot], m_state.old.at(textures[slot].place));
    }
}

// ---- Resource ids

Routine MapPresetsHelper::LoadResource(std::string path, Loaded& result) {
    if (path.empty()) co_return;
    // The optional tells no answer yet from an answer without an asset, so a load that yields null
    // also ends the wait.
    const auto answer =
        std::make_shared<std::optional<Ref<EngineObject>>>(); // it may come after this was stopped
    AssetUtility::ResourceManager& manager = AssetUtility::ResourceManager::Instance();
    const std::int32_t resId = manager.AsyncLoadResourceManuallyAndCleanUp(
        path, {}, [answer](std::int32_t, EngineObject* asset) { answer->emplace(asset); });
    // An index, since the list may move in memory as it grows. The resource is listed before the
    // wait, so it gets released even if the map goes away meanwhile.
    result.place = m_state.old.size();
    m_state.old.push_back({&manager, resId});
    while (!*answer) co_await nextFrame();
    result.asset = **answer;
}

void MapPresetsHelper::ReleaseAllOldResources() {
    // The list is emptied before the first release, so that nothing in it can be released twice.
    for (HeldResource& resource : std::exchange(m_state.old, {})) resource.release();
}

// Not in OnDestroy, which a map that was never active doesn't get.
void MapPresetsHelper::letGo() {
    // These are the resources still in use by the current look, which the end of a switch doesn't
    // release.
    for (auto* slots : {&m_state.materials, &m_state.textures})
        for (auto& [slot, resource] : *slots) resource.release();
    ReleaseAllOldResources();
}
