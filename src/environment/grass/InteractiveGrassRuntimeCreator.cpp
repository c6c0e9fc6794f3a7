/*
 * Plants grass through GrassBuilder and then renews the row offsets, so that blades can be looked
 * up by their cell. It has no part in shakes.
 */
#include "environment/grass/InteractiveGrassRuntimeCreator.h"

#include "util/math/Stored.h"

using namespace OmbraEngine;

constinit TypeInfo InteractiveGrassRuntimeCreator::Type{
    describe<InteractiveGrassRuntimeCreator, ScriptBehaviour>("InteractiveGrassRuntimeCreator")};

std::span<const Field> InteractiveGrassRuntimeCreator::fields() {
    using C = InteractiveGrassRuntimeCreator;
    static constexpr Field all[]{
        stored<&C::xCount>("xCount"),
        stored<&C::zCount>("zCount"),
        stored<&C::spacingDistance>("spacingDistance"),
        stored<&C::size>("size"),
        stored<&C::heightMultiply>("heightMultiply"),
        stored<&C::sizeRandom>("sizeRandom"),
        stored<&C::rotateRandom>("rotateRandom"),
        stored<&C::uvLayout>("uvLayout"),
        stored<&C::grassesMask>("grassesMask"),
        stored<&C::grassIdOffset>("grassIdOffset"),
        stored<&C::uvWeights>("uvWeights"),
        stored<&C::mesh>("mesh"),
    };
    return all;
}

Ref<Mesh> InteractiveGrassRuntimeCreator::Create(const Terrain* terrain) {
    // Here size is that of a blade and spacingDistance that of a cell, while in InteractiveGrass
    // size is the cell's. The builder takes the cell's first.
    const GrassBuilder builder{grid(),     spacingDistance, size,     heightMultiply,
                               sizeRandom, rotateRandom,    uvLayout, uvWeights};
    Ref<Mesh> planted = builder.Create(*sceneNode(), terrain);
    UpdateGrassLineInfos();
    return planted;
}

bool InteractiveGrassRuntimeCreator::IsGrass(int cell) const {
    // Only for the entry in the log; the answer comes from the next line. With a mask of one byte,
    // cell 7 needs 8 bits and passes, while cell 8 needs 9, is logged and holds no grass.
    grid().checkMask(std::int64_t{cell} + 1);
    return grid().IsGrass(cell);
}
