#pragma once

#include <type_traits>
#include <utility>

// Gives a variable its present value back when the scope ends, also by an exception.
template <class V> class Restore {
public:
    explicit Restore(V& variable) : m_variable(variable), m_old(variable) {}
    Restore(V& variable, std::type_identity_t<V> meanwhile) : Restore(variable) {
        variable = std::move(meanwhile);
    }
    Restore(const Restore&) = delete;
    ~Restore() { m_variable = std::move(m_old); }

private:
    V& m_variable;
    V m_old;
};
