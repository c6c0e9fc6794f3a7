/*
 * Stores shader values as a flat list of slots, where property id and kind of value together
 * identify a slot. The public getters and setters choose the kind and go through find, get and
 * set. Reading falls through to defaults() when this object has no slot of that kind; writing
 * touches this object's slots alone. Copies and blends work on slotsWithDefaults, and loaded
 * records end in the same setters.
 */
#include "engine/graphics/ShaderValues.h"

#include "util/Numbers.h"
#include "util/math/Stored.h"

#include <fmt/format.h>

#include <algorithm>
#include <bit>

namespace OmbraEngine {

template <class V> const V* ShaderValues::find(PropertyId id) const {
    for (const Slot& slot : m_slots)
        if (slot.id == id && std::holds_alternative<V>(slot.value)) return &std::get<V>(slot.value);
    const ShaderValues* below = defaults();
    // The search goes on in the defaults, with their own defaults() behind them, so the chain must
    // end in null.
    return below ? below->find<V>(id) : nullptr;
}

template <class V> V ShaderValues::get(PropertyId id, V otherwise) const {
    const V* value = find<V>(id);
    return value ? *value : otherwise;
}

// The same id with another kind gets a slot of its own. The index tells the kinds apart, as no
// type occurs twice in the variant.
void ShaderValues::set(PropertyId id, Value value) {
    const auto found = std::ranges::find_if(
        m_slots, [&](const Slot& slot) { return slot.id == id && slot.value.index() == value.index(); });
    if (found == m_slots.end())
        m_slots.push_back({id, std::move(value)});
    else
        found->value = std::move(value);
}

// A double holds every float and every integer as it is.
float ShaderValues::GetFloat(PropertyId id) const { return static_cast<float>(get<double>(id)); }
void ShaderValues::SetFloat(PropertyId id, float value) { set(id, double{value}); }
int ShaderValues::GetInt(PropertyId id) const { return toInteger<int>(get<double>(id)); }
void ShaderValues::SetInt(PropertyId id, int value) { set(id, static_cast<double>(value)); }

Vector4 ShaderValues::GetVector(PropertyId id) const { return get<Vector4>(id); }
void ShaderValues::SetVector(PropertyId id, Vector4 value) { set(id, value); }
Color ShaderValues::GetColor(PropertyId id) const { return std::bit_cast<Color>(GetVector(id)); }
void ShaderValues::SetColor(PropertyId id, Color value) { SetVector(id, std::bit_cast<Vector4>(value)); }

Matrix4x4 ShaderValues::GetMatrix(PropertyId id) const { return get(id, Matrix4x4::identity()); }
void ShaderValues::SetMatrix(PropertyId id, const Matrix4x4& value) { set(id, value); }

Texture* ShaderValues::GetTexture(PropertyId id) const {
    // A slot that holds null still hides a texture of the defaults, because find stops at the
    // first slot of the kind.
    const Ref<Texture>* texture = find<Ref<Texture>>(id);
    return texture && *texture ? texture->get() : nullptr;
}
void ShaderValues::SetTexture(PropertyId id, Texture* texture) { set(id, Ref<Texture>(texture)); }

Vector2 ShaderValues::GetTextureOffset(PropertyId id) const { return get<Tiling>(id).offset; }
// Offset and scale share a slot, so the half that isn't given is read first and written back. If
// it came from the defaults, it is now fixed here, and later changes of the default no longer
// reach it.
void ShaderValues::SetTextureOffset(PropertyId id, Vector2 offset) {
    set(id, Tiling{offset, GetTextureScale(id)});
}
Vector2 ShaderValues::GetTextureScale(PropertyId id) const { return get<Tiling>(id).scale; }
void ShaderValues::SetTextureScale(PropertyId id, Vector2 scale) {
    set(id, Tiling{GetTextureOffset(id), scale});
}

void ShaderValues::SetBuffer(PropertyId id, ComputeBuffer* buffer) { set(id, Ref<ComputeBuffer>(buffer)); }

// The reference points into a slot. Setting another property may grow the list and end its life,
// so copy what must outlast the next change.
template <class Element> const std::vector<Element>& ShaderValues::GetArray(PropertyId id) const {
    if (const auto* values = find<std::vector<Element>>(id)) return *values;
    throw NullReferenceException(fmt::format("no such array was set for the property with id {}", id.number));
}

template <class Element> void ShaderValues::SetArray(PropertyId id, std::vector<Element> values) {
    if (values.empty()) throw ArgumentException("an array for a shader can't be empty");
    set(id, std::move(values));
}

// The templates are defined here and not in the header, so the element types that callers may use
// are instantiated here.
template const std::vector<float>& ShaderValues::GetArray(PropertyId) const;
template const std::vector<Vector4>& ShaderValues::GetArray(PropertyId) const;
template const std::vector<Matrix4x4>& ShaderValues::GetArray(PropertyId) const;
template void ShaderValues::SetArray(PropertyId, std::vector<float>);
template void ShaderValues::SetArray(PropertyId, std::vector<Vector4>);
template void ShaderValues::SetArray(PropertyId, std::vector<Matrix4x4>);

// Looks at this object's own slots, not at the defaults.
bool ShaderValues::has(PropertyId id) const {
    return std::ranges::find(m_slots, id, &Slot::id) != m_slots.end();
}

std::vector<ShaderValues::Slot> ShaderValues::slotsWithDefaults() const {
    const ShaderValues* below = defaults();
    std::vector<Slot> slots = below ? below->m_slots : std::vector<Slot>();
    slots.insert(slots.end(), m_slots.begin(), m_slots.end());
    return slots;
}

void ShaderValues::takeOver(const ShaderValues& other) {
    // The defaults come first, so a value set in other overwrites its default. The slots are
    // copies, which lets other be this object.
    for (Slot& slot : other.slotsWithDefaults()) set(slot.id, std::move(slot.value));
}

void ShaderValues::blend(const ShaderValues& from, const ShaderValues& to, float t) {
    ShaderValues mixed; // apart, since this may be one of the two
    for (const ShaderValues* side : {&from, &to})
        for (const auto& [id, value] : side->slotsWithDefaults()) {
            if (std::holds_alternative<double>(value)) {
                // A side without the value counts with what it reads when unset: from nothing to 4
                // with t 0.25 gives 1.
                mixed.SetFloat(id, lerp(from.GetFloat(id), to.GetFloat(id), t));
            } else if (std::holds_alternative<Vector4>(value)) {
                mixed.SetVector(id, lerp(from.GetVector(id), to.GetVector(id), t));
            } else if (std::holds_alternative<Tiling>(value)) {
                const Tiling a = from.get<Tiling>(id), b = to.get<Tiling>(id);
                mixed.set(id, Tiling{lerp(a.offset, b.offset, t), lerp(a.scale, b.scale, t)});
            }
        }
    // Slots that weren't mixed, such as textures and matrices, stay as they were.
    takeOver(mixed);
}

namespace {

struct StoredProperty {
    static std::span<const Field> fields() {
        static constexpr Field all[]{
            stored<&StoredProperty::name>("name"),       stored<&StoredProperty::number>("number"),
            stored<&StoredProperty::vector>("color"),    stored<&StoredProperty::vector>("vector"),
            stored<&StoredProperty::texture>("texture"), stored<&StoredProperty::offset>("offset"),
            stored<&StoredProperty::scale>("scale"),
        };
        return all;
    }

    void putInto(ShaderValues& values) const {
        // A number wins over a vector, and a vector over the texture. A record with neither sets
        // texture, offset and scale, even where the texture is null.
        if (number) return values.SetFloat(name, *number);
        if (vector) return values.SetVector(name, *vector);
        values.SetTexture(name, texture.get());
        values.SetTextureOffset(name, offset);
        values.SetTextureScale(name, scale);
    }

    std::string name;
    std::optional<float> number;
    std::optional<Vector4> vector;
    Ref<Texture> texture;
    Vector2 offset, scale = Vector2::one();
};

} // namespace

} // namespace OmbraEngine

void StoredForm<OmbraEngine::ShaderValues>::read(OmbraEngine::ShaderValues& values, StoredValue& from) {
    std::vector<OmbraEngine::StoredProperty> properties;
    StoredForm<decltype(properties)>::read(properties, from);
    // Adds to what values already holds; of two records with the same name and kind the later one
    // wins.
    for (const auto& property : properties) property.putInto(values);
}
