#pragma once

#include "environment/map/CullingArea.h"

// Looks in each frame which areas the main camera is in, and switches the renderers of those whose state has
// changed. What one area shows and another hides in the same frame is shown.
class CullingAreaManager final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    using SceneNode = OmbraEngine::SceneNode;

    static CullingAreaManager& Instance(); // it outlives scenes, but not its game

    void RegisterCullingArea(CullingArea& area); // one whose name is taken is refused, with a warning
    void UnregisterCullingArea(const CullingArea& area);
    bool IsAreaTriggered(const CullingArea& area) const; // the camera was in it when it last looked
    void SetAllAreaDirty();

    // The first area that has a node of this one's name in a branch of its inner objects (1), or of its outer
    // ones (2).
    struct Relation {
        int innerOuter = -1;
        CullingArea* area = nullptr;
    };
    Relation FindRelatedArea(SceneNode& obj) const {
        return findRelatedAreas({&obj}, registeredAreas()).front();
    }

    // Nodes of a map that are about to leave their parents join the lists of the areas that they belong to
    // through them.
    void keepInTheirAreas(const std::vector<SceneNode*>& nodes, const SceneNode& map);

    void Awake() override { DontDestroyOnLoad(this); }
    void Update() override;

private:
    using Areas = std::vector<CullingArea*>;
    Areas registeredAreas() const;
    static std::vector<Relation> findRelatedAreas(const std::vector<SceneNode*>& nodes, const Areas& areas);

    struct Entry {
        std::string name;  // when it was registered
        CullingArea* area; // it unregisters before it goes
        bool isInside = false;
    };
    NotCopied<std::vector<Entry>> m_areas;
    CullingArea::Renderers m_showRenderers, m_hideRenderers; // of one frame
};
