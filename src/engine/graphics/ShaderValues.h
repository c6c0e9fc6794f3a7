#pragma once

#include "engine/graphics/ComputeBuffer.h"
#include "engine/graphics/PropertyId.h"
#include "engine/graphics/Texture.h"

#include <variant>

template <class V> struct StoredForm;
class StoredValue;

namespace OmbraEngine {

// Values for the properties of shaders: those of a material, of one renderer, or of the whole game. Whatever
// is set is kept. Each kind has a slot of its own under a name; float and integer share one, and so do colour
// and vector. What was never set reads as zero, none, the identity or a scale of one.
class ShaderValues {
public:
    float GetFloat(PropertyId id) const;
    void SetFloat(PropertyId id, float value);
    int GetInt(PropertyId id) const;
    void SetInt(PropertyId id, int value);
    Vector4 GetVector(PropertyId id) const;
    void SetVector(PropertyId id, Vector4 value);
    Color GetColor(PropertyId id) const;
    void SetColor(PropertyId id, Color value);
    Matrix4x4 GetMatrix(PropertyId id) const;
    void SetMatrix(PropertyId id, const Matrix4x4& value);
    Texture* GetTexture(PropertyId id) const; // null for one that was destroyed, too
    void SetTexture(PropertyId id, Texture* texture);
    Vector2 GetTextureOffset(PropertyId id) const;
    void SetTextureOffset(PropertyId id, Vector2 offset);
    Vector2 GetTextureScale(PropertyId id) const;
    void SetTextureScale(PropertyId id, Vector2 scale);
    void SetBuffer(PropertyId id, ComputeBuffer* buffer);

    // Of floats, vectors or matrices. An empty array is refused, and reading one that was never set throws.
    template <class Element> const std::vector<Element>& GetArray(PropertyId id) const;
    template <class Element> void SetArray(PropertyId id, std::vector<Element> values);

    bool has(PropertyId id) const; // a value of any kind
    bool isEmpty() const { return m_slots.empty(); }
    void Clear() { m_slots.clear(); }

    void takeOver(const ShaderValues& other); // all that it reads, its defaults included
    // The numbers, vectors, offsets and scales that either of them has; `t` is clamped.
    void blend(const ShaderValues& from, const ShaderValues& to, float t);

    ShaderValues() = default;
    ShaderValues(const ShaderValues&) = default;
    ShaderValues& operator=(const ShaderValues&) = default;
    virtual ~ShaderValues() = default;

protected:
    virtual const ShaderValues* defaults() const { return nullptr; } // for what isn't set here

private:
    struct Tiling {
        Vector2 offset, scale = Vector2::one();
    };
    using Value = std::variant<double, Vector4, Tiling, Matrix4x4, Ref<Texture>, Ref<ComputeBuffer>,
                               std::vector<float>, std::vector<Vector4>, std::vector<Matrix4x4>>;
    struct Slot {
        PropertyId id;
        Value value;
    };

    template <class V> const V* find(PropertyId id) const;
    template <class V> V get(PropertyId id, V otherwise = {}) const;
    void set(PropertyId id, Value value);
    std::vector<Slot> slotsWithDefaults() const; // the defaults first

    std::vector<Slot> m_slots;
};

} // namespace OmbraEngine

// A list of records. Each has a name, and a number, a color, a vector, or else a texture with offset and
// scale.
template <> struct StoredForm<OmbraEngine::ShaderValues> {
    static void read(OmbraEngine::ShaderValues& values, StoredValue& from);
};
