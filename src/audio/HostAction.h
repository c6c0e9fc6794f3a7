#pragma once

#include "util/object/TypeInfo.h"

#include <functional>

// A function of the host as an object. Scripts can only hand it on.
class HostAction final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    explicit HostAction(std::function<void()> function) : invoke(std::move(function)) {}

    const std::function<void()> invoke;
};
