#pragma once

#include "engine/SceneNode.h"
#include "engine/ScriptBehaviour.h"
#include "host/events/CustomOmbraEvent.h"

namespace OmbraAssist {

// Shows one set of nodes while the screen is wider than high, and another one otherwise.
class ScreenOrientationSelector final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    enum class Orientation { NoneYet = -1, Landscape, Portrait };
    using OrientationChangeEvent =
        OmbraEngineEx::Events::NamedEvent<"OmbraAssist.ScreenOrientationSelector+OrientationChangeEvent",
                                          std::int32_t>;

    using Elements = std::vector<Weak<OmbraEngine::SceneNode>>;
    Elements landscapeElements, portraitElements; // new ones count from the next change on

    Orientation orientation() const { return m_run.lastOrientation; }
    OrientationChangeEvent* onOrientationChange() const { return m_OrientationChangeEvent.get(); }

    void Start() override { Update(); }
    void Update() override;

private:
    struct Run {
        Orientation lastOrientation = Orientation::NoneYet;
    };
    BeginsAnew<Run> m_run;
    OmbraEngineEx::Events::OwnEvent<OrientationChangeEvent> m_OrientationChangeEvent;
};

} // namespace OmbraAssist
