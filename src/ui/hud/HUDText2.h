#pragma once

#include "engine/ScriptBehaviour.h"
#include "ui/hud/HUDTextItem.h"

#include <list>

namespace OmbraEngine {
class CanvasRenderer;
namespace UI {
class Shadow;
class Text;
} // namespace UI
} // namespace OmbraEngine

// Short-lived texts that pop up at its node, drift and fade. Each is a label below that node, and is used
// again when its text is over. They fade by their renderer's tint and grow by their scale, so that no mesh is
// rebuilt. `KZPateTextComponent` makes each HUDText2.
class HUDText2 final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    using OnEntryDisappear = std::function<void(OmbraEngine::Vector3 localPosition)>;
    struct Entry {
        Weak<OmbraEngine::UI::Text> label;
        Weak<OmbraEngine::UI::Shadow> shadow;
        Weak<OmbraEngine::CanvasRenderer> canvasRenderer;
        double bornTime = 0; // unscaled
        float liftTime = 0;
        OmbraEngine::Vector3 initOffset, moveSpeed;
        bool useGravity = false, canOverlapped = true;
        Ref<OmbraEngine::AnimationCurve> alphaCurve, scaleCurve;
        OnEntryDisappear onDisappear; // called once, when it is freed
    };

    void Add(const HUDTextItem& item); // dropped while the component is switched off
    Entry& Create(const HUDTextItem& item);
    void Delete(const Entry& entry);
    void Clear();
    bool isVisible() const { return !mList.empty(); }

    static void CreateFont(std::string_view path); // for the texts that are made once it has been loaded
    static void CreateCache();
    static void ClearStaticState();

    void Update() override;
    void updateIfHidden(); // nobody else does, and what has run out is to be freed
    void OnDisable() override;

private:
    using Entries = std::list<Entry>;

    Entry CreateEntry();
    void free(Entries::iterator entry);
    void tellDisappeared();

    NotCopied<Entries> mList, mUnused;                        // in both, the latest is the last
    NotCopied<std::vector<std::function<void()>>> m_toBeTold; // once the lists are at rest
};
