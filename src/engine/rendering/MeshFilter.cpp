/*
 * Holds a node's mesh, shared until mesh() is asked for one to change.
 */
#include "engine/rendering/MeshFilter.h"

#include "util/object/Field.h"

namespace OmbraEngine {

constinit TypeInfo MeshFilter::Type{describe<MeshFilter, Component>("OmbraEngine.MeshFilter")};

std::span<const Field> MeshFilter::fields() {
    static constexpr Field all[]{stored<&MeshFilter::sharedMesh>("sharedMesh")};
    return all;
}

Mesh* MeshFilter::mesh() {
    // claim() leaves an empty slot empty, so a mesh has to be there first.
    if (!sharedMesh) sharedMesh = make<Mesh>();
    return m_own.claim(sharedMesh);
}

void MeshFilter::letGo() { sharedMesh = nullptr; }

} // namespace OmbraEngine
