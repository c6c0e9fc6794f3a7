#pragma once

#include "engine/EngineObject.h"

#include <memory>

namespace OmbraEngine {

// A file that belongs to the application, as text or as the bytes it is made of.
class TextAsset final : public EngineObject {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using Bytes = std::vector<std::uint8_t>;
    TextAsset() = default;
    explicit TextAsset(Bytes bytes) : m_bytes(std::make_shared<Bytes>(std::move(bytes))) {}

    const std::shared_ptr<Bytes>& bytes() const; // the asset's own, not a copy
    std::string text() const;

protected:
    void die() override;

private:
    std::shared_ptr<Bytes> m_bytes = std::make_shared<Bytes>();
};

} // namespace OmbraEngine
