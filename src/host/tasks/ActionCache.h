#pragma once

#include <functional>
#include <utility>

// Makes callbacks that carry one more argument than they are called with: what `Generate` returns calls the
// executor with its own arguments, then that one.
template <class... Args> struct ActionCache {
    template <class T, class Executor>
    static std::function<void(Args...)> Generate(T argExtra, Executor executor) {
        return [argExtra = std::move(argExtra), executor = std::move(executor)](Args... args) {
            executor(std::forward<Args>(args)..., argExtra);
        };
    }
};
