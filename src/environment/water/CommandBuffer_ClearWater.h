#pragma once

#include "engine/rendering/Renderer.h"
#include "engine/rendering/RendererWatcher.h"

// Keeps those who wade in clear water visible. The water is drawn late, from a copy of the screen; so each
// camera that sees it gets a command buffer that first draws them with shaders of their own, and then takes
// that copy.
class CommandBuffer_ClearWater final : public OmbraEngine::RendererWatcher {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();
    using Renderer = OmbraEngine::Renderer;

    static constexpr int evt = 11; // when a camera runs the buffer: right after all that is opaque

    // The settings outlive a game.
    using Name = std::optional<std::string>;
    static bool functionEnabled() { return s_functionEnabled; }
    static void setFunctionEnabled(bool enabled); // off: the buffers go, and who is in the water stays
    static inline bool drawUnderWater = false;
    static inline int rendererQueueInWater = 2900; // what the opaque queue becomes
    static inline Name underWaterShaderName = "Hidden/Character/Equip .. UnderWater";
    static inline Name underWaterTransparentShaderName = "Hidden/Character/Equip Transparent .. UnderWater";
    static inline std::vector<Name> ignoreShaders{"Character/Shadow"};

    // Who is in the water. Nobody enters before a camera has seen it, and only the last works while it is
    // off.
    static bool IsNeedRenderUnderWater(Renderer& render); // gives it a material of its own
    static void RendererEnter(Renderer& renderer);
    static void RendererExit(Renderer& renderer);
    static void RendererCheckAll(); // those that are gone or switched off leave
    static void RendererClear();
    static void RemoveAllCommandBuffer(); // of that event, also those of others

    Ref<OmbraEngine::Shader> m_BlurShader;
    OmbraEngine::Material* material() const { return m_own.material.get(); } // made of that, with a buffer
    void setMaterial(OmbraEngine::Material* material) { m_own.material = material; }

    void OnEnable() override { cleanUp(); }
    void OnDisable() override { cleanUp(); }
    void OnWillRenderObject(OmbraEngine::Camera& camera) override;

private:
    void cleanUp();
    void letGo() override;

    static inline bool s_functionEnabled = false;
    struct Own {
        Ref<OmbraEngine::Material> material;
    };
    NotCopied<Own> m_own;
};
