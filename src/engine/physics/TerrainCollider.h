#pragma once

#include "engine/physics/Collider.h"
#include "engine/physics/TerrainData.h"

namespace OmbraEngine {

// The ground of a terrain. Its first corner is at its node, whose rotation and scale don't count.
class TerrainCollider final : public Collider {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    void setTerrainData(TerrainData* data); // again, after it was changed

    Solid solidAt(Vector3 position, Quaternion rotation) const override;
    bool hasLostShape() const override { return !m_data; }

protected:
    void letGo() override;

private:
    Ref<TerrainData> m_data;
};

} // namespace OmbraEngine
