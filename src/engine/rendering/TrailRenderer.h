#pragma once

#include "engine/rendering/Renderer.h"

namespace OmbraEngine {

// How a trail behind its node would be drawn. No way is recorded: it covers the node's place alone.
class TrailRenderer final : public Renderer {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Bounds bounds() const override { return inWorld({}); }

    void Clear() { ++m_clearCount; }
    int clearCount() const { return m_clearCount; }

    float startWidth = 1, endWidth = 1;

private:
    int m_clearCount = 0;
};

} // namespace OmbraEngine
