#pragma once

#include <string>
#include <string_view>

// Values as text, with their numbers in a format: "F2" or "0.00" for two decimals, "E3" with an exponent,
// "G5" for five digits. An empty one is "F1"; any other is a FormatException.
namespace OmbraEngine {

struct Bounds;
struct Matrix4x4;
struct Ray;

std::string formatted(const Bounds& bounds, std::string_view format);
std::string formatted(const Matrix4x4& matrix, std::string_view format); // a line a row
std::string formatted(const Ray& ray, std::string_view format);

} // namespace OmbraEngine
