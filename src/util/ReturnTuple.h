#pragma once

// Where a step routine leaves its results: the caller makes the holder, shares it with the routine and reads
// it once the routine has finished. What the routine never stores stays zero.
template <class... Values> struct ReturnTuple;

template <class A> struct ReturnTuple<A> { A value_0{}; };
template <class A, class B> struct ReturnTuple<A, B> : ReturnTuple<A> { B value_1{}; };
template <class A, class B, class C> struct ReturnTuple<A, B, C> : ReturnTuple<A, B> { C value_2{}; };
template <class A, class B, class C, class D> struct ReturnTuple<A, B, C, D> : ReturnTuple<A, B, C> {
    D value_3{};
};
template <class A, class B, class C, class D, class E>
struct ReturnTuple<A, B, C, D, E> : ReturnTuple<A, B, C, D> {
    E value_4{};
};
template <class A, class B, class C, class D, class E, class F>
struct ReturnTuple<A, B, C, D, E, F> : ReturnTuple<A, B, C, D, E> {
    F value_5{};
};
template <class A, class B, class C, class D, class E, class F, class G>
struct ReturnTuple<A, B, C, D, E, F, G> : ReturnTuple<A, B, C, D, E, F> {
    G value_6{};
};
