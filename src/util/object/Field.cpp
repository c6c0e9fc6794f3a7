/*
 * Finds a field by name in a class's table, and reads or writes a single float within it.
 */
#include "util/object/Field.h"

#include <algorithm>

const Field* findField(std::span<const Field> fields, std::string_view name) {
    const auto found = std::ranges::find(fields, name, &Field::name);
    return found == fields.end() ? nullptr : &*found;
}

std::optional<FloatField> FloatField::find(const TypeInfo& type, std::string_view path) {
    const std::size_t dot = path.find('.');
    const Field* field = type.field(path.substr(0, dot));
    if (!field) return std::nullopt;
    // "color.r" looks for "r" among the floats of color. Without a dot the empty name is sought,
    // which is that of a lone float.
    const auto found = std::ranges::find(field->floats, dot == path.npos ? "" : path.substr(dot + 1));
    if (found == field->floats.end()) return std::nullopt;
    return FloatField{field, static_cast<std::size_t>(found - field->floats.begin())};
}

float FloatField::get(Object& owner) const {
    float floats[4];
    field->getFloats(&owner, floats);
    return floats[index];
}

void FloatField::set(Object& owner, float value) const {
    float floats[4];
    // setFloats() writes them all at once, so the others are read first and go back as they were.
    field->getFloats(&owner, floats);
    floats[index] = value;
    field->setFloats(&owner, floats);
}
