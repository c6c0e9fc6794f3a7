#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/physics/Terrain.h"
#include "engine/rendering/LightmapSettings.h"
#include "engine/rendering/Renderer.h"

// The lightmaps that were baked for one piece of a map, and where its renderers and terrains lie on them. A
// script says when and how they join those of the world.
class LightmapSavingData final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();
    using LightmapsMode = OmbraEngine::LightmapsMode;

    struct TextureData {
        static TypeInfo Type;
        static std::span<const Field> fields();
        Ref<OmbraEngine::Texture2D> lightmapFar, lightmapNear; // colours, and directions
    };
    template <class T> struct Baked {
        static std::span<const Field> fields();
        Weak<T> target;
        int lightmapIndex = 0; // from the piece's first lightmap on; a negative one is none
        OmbraEngine::Vector4 lightmapScaleOffset;
    };
    using RendererData = Baked<OmbraEngine::Renderer>;
    using TerrainData = Baked<OmbraEngine::Terrain>;
    struct UVShares { // only for authoring tools
        static std::span<const Field> fields();
        Weak<OmbraEngine::Renderer> sourceRender;
        std::vector<Weak<OmbraEngine::Renderer>> targetRenders;
    };

    LightmapsMode lightmapsMode = LightmapsMode::NonDirectional;
    std::vector<TextureData> textureDatas;
    std::vector<RendererData> rendererDatas;
    std::vector<TerrainData> terrainDatas;
    std::vector<UVShares> uvShares;
    static inline bool SetStaticFlag = false; // appending marks the nodes of the renderers as static

    // A second set, which counts instead of the first while the switch is on.
    bool isOverrideModeAndTexture = false;
    LightmapsMode overrideLightmapsMode = LightmapsMode::NonDirectional;
    std::optional<std::vector<TextureData>> overrideTextureDatas; // none, unless it came from a bundle
    bool HasOverrideTextureDatas() const { return overrideTextureDatas && !overrideTextureDatas->empty(); }
    const std::vector<TextureData>& GetOverrideTextureDatas() const;
    LightmapsMode EffectiveLightmapsMode() const;
    const std::vector<TextureData>& EffectiveTextureDatas() const;

    // The first three append its lightmaps to the world's. "Index only" leaves scales and offsets alone.
    void LoadData() { append(false); }
    void LoadLightmapIndex() { append(true); }
    void ClearLightMapAndLoadData();
    void ReplaceData(bool indexOnly);
    void ApplyLightMapSettings(int slot); // over those from that slot on, which must exist; the mode stays

    void OnLoaded() override;

private:
    enum class Way { Append, Replace, Overwrite };
    void append(bool indexOnly);
    void load(Way way, std::size_t firstSlot, bool indexOnly);
    void letGo() override;
};
