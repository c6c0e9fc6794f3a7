#pragma once

#include "effects/EndsWithEffect.h"
#include "effects/FxOne.h"
#include "effects/materials/MaterialFx.h"
#include "effects/materials/MaterialParameters.h"
#include "engine/animation/Animation.h"

// Plays material effects on the model whose child its node is. Their clips run on an Animation of that node,
// and in each frame it copies what they drive into the renderers' own materials. An untouched copy of each
// material tells what to go back to. While nothing plays it switches itself off. Effects that hang on the
// model look like it, and get their materials back before they serve elsewhere.
class MaterialFxPlayer final : public OmbraEngine::ScriptBehaviour, public EndsWithEffect {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using Material = OmbraEngine::Material;

    // Without this list, all active renderers of the model. It is read when the materials are collected.
    std::optional<std::vector<Weak<OmbraEngine::Renderer>>> meshRenders;

    // Nothing happens on a node that is inactive or being destroyed. An effect with fewer flags than
    // properties is refused.
    void Play(MaterialFx* matFx);
    void Stop(MaterialFx* fx, bool resetProperties); // null: all, and the materials are restored and released
    bool IsPlaying() const { return m_state.isPlaying; }

    void SetMaterialToOris(bool bRelease);
    void OnModelChanged(); // collects the materials again, with what scripts have made of them
    // A clone of a model shares its materials at first. Nobody would end a flash on those that it then gets.
    static void takeOffPassing(Material& own, const Material& shared);

    bool versionFlag_MaterialLeakFixed() const { return true; }
    static bool IsThisMatSupportMatFx(const Material&) { return true; }

    void Awake() override { CheckAndInit(); }
    void OnEnable() override { CheckAndInit(); }
    void OnDisable() override;
    void endWithEffect() override {
        if (IsPlaying() || !m_state.surfaces.empty()) Stop(nullptr, true);
    }
    void LateUpdate() override;

protected:
    void sayFarewell() override;

private:
    using Values = OmbraEngine::ShaderValues;
    struct Property {
        std::string name;
        OmbraEngine::PropertyId id;
        bool isColor;
        bool operator==(const Property&) const = default;
    };
    // What it needs of an effect, which may be destroyed while its clip plays.
    struct Effect {
        explicit Effect(MaterialFx& fx);
        bool goesBack() const;

        Weak<MaterialFx> fx;
        std::string clipName;
        MaterialFx::MaterialWrapMode wrapMode;
        std::vector<Property> properties;
    };
    struct Surface {
        Ref<Material> working, untouched; // other players may go back to the same copy
        Weak<FxOne> effect;               // that hangs on the model, and brought it
        FxOne::HandlerId onLeave = 0;
    };

    void CheckAndInit();
    void GetMats();
    void restore(const Surface& surface);
    void showOthers(const Surface& surface, const Property* only);
    static void takeOffEffects(Material& copy, const Material& working, bool onlyPassing);
    static Ref<Material> untouchedCopyOf(const Material& working);
    static void setBack(const Property& property, Material& working, const Material& untouched);
    static void copyValue(const Property& property, Values& to, const Values& from);
    static bool haveSameValue(const Property& property, const Values& one, const Values& other);
    void ReleaseMats();
    static void forget(const Surface& surface);
    template <class Which> void leaveAlone(Which which);
    void RemoveProperities(const Effect& gone, bool forceStop);
    bool IsUsedByOtherFx(const Property& property) const;
    bool isPassing(const Property& property) const; // it goes back by itself
    void SetPropertyBack(const Property& property);
    void show(const Property& property);
    void Cleanup();
    bool plays(std::string_view clipName) const { return m_parts.ani && m_parts.ani->IsPlaying(clipName); }

    // Looked for once in each life: when a script destroys the animation, nothing plays any more.
    struct Parts {
        bool bInit = false;
        Weak<OmbraEngine::Animation> ani;
        Weak<MaterialParameters> materialParameters;
    };
    BeginsAnew<Parts> m_parts;

    struct State {
        std::vector<Surface> surfaces;
        bool isPlaying = false;
        std::vector<Effect> currentFxs;
        std::vector<Property> changed; // and not put back since
        Values shown;                  // by those
        int currentLayer = 0;
    };
    NotCopied<State> m_state;
};
