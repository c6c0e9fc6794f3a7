#pragma once

#include "util/object/TypeInfo.h"

#include <memory>
#include <vector>

// Bytes that travel through Lua as one object. They are shared with whoever else holds them, and may be
// missing.
class ByteArray final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    explicit ByteArray(std::shared_ptr<std::vector<std::uint8_t>> shared) : bytes(std::move(shared)) {}
    explicit ByteArray(std::vector<std::uint8_t> own)
        : bytes(std::make_shared<std::vector<std::uint8_t>>(std::move(own))) {}

    std::shared_ptr<std::vector<std::uint8_t>> bytes;
};
