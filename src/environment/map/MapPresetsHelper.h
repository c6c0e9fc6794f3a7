#pragma once

#include "assets/HeldResource.h"
#include "environment/map/MapPresets.h"

#include <map>

// Gives a map another of its looks: loads the preset's assets one after the other, copies them into the map's
// materials and terrain, and holds each for as long as the map shows it. It is added at the first switch.
class MapPresetsHelper final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    // Switches run one at a time, and each reports once. A load that fails leaves its part as it was, and is
    // no failure of the switch. The empty name is the first preset's; a node without presets reports true.
    using OnFinish = std::function<void(bool succeeded)>;
    static void SwitchPreset(OmbraEngine::SceneNode& map, std::string_view presetName, OnFinish onFinish);
    void SwitchPreset(std::string_view presetName, OnFinish onFinish);
    void SwitchPresetByIndex(int index, OnFinish onFinish);

private:
    using Routine = OmbraEngine::Routine;
    using Paths = std::vector<std::string> MapPresets::MapPreset::*;
    static constexpr int NormalSplatTextureCount = 4; // one more is the normal map
    struct Loaded {
        Ref<OmbraEngine::EngineObject> asset;
        std::size_t place = 0; // of its id among the old ones
    };

    static Routine SwitchPresetByIndexCoroutine(Ref<MapPresetsHelper> helper, int index, OnFinish onFinish);
    bool hasPreset(int index) const; // if not, with a warning
    bool isAbandoned() const { return destroyed() || !m_mapPresets; }
    std::string pathOf(int index, Paths paths, std::size_t slot) const;
    OmbraEngine::Material* materialAt(std::size_t slot) const;

    Routine switchMaterials(int index);
    void restoreMaterial(std::size_t slot);
    Routine switchTerrain(int index);
    void SetSplatTextures(std::span<const Loaded> textures);
    Routine LoadResource(std::string path, Loaded& result);
    void ReleaseAllOldResources();
    void letGo() override;

    // The place of a switch among those that wait.
    class Turn {
    public:
        using Line = std::vector<const Turn*>;
        explicit Turn(Line& line) : m_line(line) { line.push_back(this); }
        Turn(const Turn&) = delete;
        ~Turn() { std::erase(m_line, this); }
        bool hasCome() const { return m_line.front() == this; }

    private:
        Line& m_line;
    };

    Weak<MapPresets> m_mapPresets;
    struct State {
        // None before the first switch. -1 after one that broke off, or if an earlier map has the same look.
        std::optional<int> currentPresetIndex;
        Turn::Line line;
        // Each slot holds what it shows. A new id is among the old ones, which go at the end of the switch,
        // until a slot takes it in exchange for its own.
        std::map<std::size_t, HeldResource> materials, textures;
        std::vector<HeldResource> old;
    };
    NotCopied<State> m_state;
};
