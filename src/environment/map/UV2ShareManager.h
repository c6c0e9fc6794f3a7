#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/physics/Terrain.h"
#include "engine/rendering/MeshRenderer.h"
#include "util/object/OwnRef.h"

// Gathers the renderers that share the baked texture coordinates of others below one node, and points them at
// their lightmaps.
class UV2ShareManager final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    struct UV2Data final : Object {
        static TypeInfo Type;
        TypeInfo& type() const override { return Type; }
        static std::span<const Field> fields();

        Weak<OmbraEngine::MeshRenderer> sourceObj, targetObj;
        int sourceObjInstanceID = 0, targetObjInstanceID = 0;
        int lightmapIndex = 0; // from the piece's first lightmap on
        OmbraEngine::Vector4 lightmapScaleOffset;

        void UpdateValue(const UV2Data& other);          // all but the target
        bool Equals(const Object* other) const override; // it has the same target
        std::string ToString() const override;
    };
    std::vector<OwnRef<UV2Data>> data;

    // Their slot is the piece's first; the renderer goes before the terrain.
    Weak<OmbraEngine::MeshRenderer> index0Renderer;
    Weak<OmbraEngine::Terrain> index0Terrain;
    static constexpr int fromIndex0 = -2;

    void Load(int lightmapStartIndex);

private:
    int firstSlot() const;
};
