#pragma once

#include "util/object/TypeInfo.h"

#include <functional>

namespace OmbraEngine::UI {

// A callback that is an object, so that whoever registered it can name it again.
class OmbraAction final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    explicit OmbraAction(std::function<void()> call) : Invoke(std::move(call)) {}
    const std::function<void()> Invoke;
};

} // namespace OmbraEngine::UI
