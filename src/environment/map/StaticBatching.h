#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/rendering/MeshFilter.h"
#include "host/tasks/TaskRoutine.h"

// Keeps the renderer of its node out of the batches.
class NoBatchingComponent final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
};

// Gives meshes another box before their map is batched.
class OverrideMeshBounds final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    bool bOverrideBounds = true;
    std::vector<Weak<OmbraEngine::MeshFilter>> meshFilters;
    OmbraEngine::Bounds boundsInWorld;
};

namespace KZOmbraHelper {

// Moves the static renderers of a map whose materials have the same name below a node "BatchN" of its root, a
// batch a step. They stay in their culling areas. The callback hears whether the map has lasted to the end.
TaskRoutine StaticBatching(Weak<OmbraEngine::SceneNode> go, std::function<void(bool)> callback);

void ApplyMeshBounds(const OverrideMeshBounds& overrideMeshBounds); // to the shared meshes

} // namespace KZOmbraHelper
