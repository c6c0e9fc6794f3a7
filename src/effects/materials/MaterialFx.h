#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/animation/AnimationClip.h"

// One effect on the surface of a model, for a MaterialFxPlayer: a clip that drives fields of
// MaterialParameters, and the names of the shader properties that follow them.
class MaterialFx final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    enum class Mode { Normal, StopOther };       // on top of the other effects, or in their place
    enum class MaterialWrapMode { Once, Clamp }; // at its end the properties go back, or stay as they are

    const std::optional<std::string>& fxname(); // of its clip; until one is set, that of its node
    void setFxname(std::optional<std::string> name) { m_fxname = std::move(name); }

    Mode mode = Mode::Normal;
    MaterialWrapMode wrapMode = MaterialWrapMode::Once;
    Ref<OmbraEngine::AnimationClip> clip;
    std::optional<std::vector<std::optional<std::string>>> propertyNames;
    std::optional<std::vector<bool>> isColor; // for each of them; otherwise it is a float

protected:
    void letGo() override { clip = nullptr; }

private:
    std::optional<std::string> m_fxname;
};
