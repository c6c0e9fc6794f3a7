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

    // Nodes of a map that are about to leave their parents join each list of an area that they belong to
    // through them.
    void keepInTheirAreas(const std::vector<SceneNode*>& nodes, const SceneNode& map);

    void Awake() override { DontDestroyOnLoad(this); }
    void Update() override;

private:
    struct Entry {
        std::string name;  // when it was registered
        CullingArea* area; // it unregisters before it goes
        bool isInside = false;
    };
    NotCopied<std::vector<Entry>> m_areas;
    CullingArea::Renderers m_showRenderers, m_hideRenderers; // of one frame
};
