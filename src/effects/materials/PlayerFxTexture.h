#pragma once

#include "engine/gui/GUIBehaviour.h"
#include "engine/rendering/Renderer.h"

// For trying out textures on a model: a button on the screen puts the next one into its shared materials.
class PlayerFxTexture final : public OmbraEngine::GUIBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    std::vector<Ref<OmbraEngine::Texture>> textures;
    int index = 0;
    Weak<OmbraEngine::SceneNode> target; // unless it is set, the parent
    std::string propertyName = "_NoiseTex";

    void Next(int delta);                           // beyond either end comes the other
    void SetTexture(OmbraEngine::Texture* texture); // where the property holds one

    void Start() override;
    void OnGUI() override;

protected:
    void letGo() override { textures.clear(); }

private:
    std::vector<Weak<OmbraEngine::Renderer>> renderers;
};
