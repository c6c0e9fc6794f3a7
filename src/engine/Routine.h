#pragma once

#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

class Object;

namespace OmbraEngine {

class AsyncOperation;
class RoutineRunner;

// A function that waits, and goes on in a later frame:
//
//     Routine fade(Ref<Light> light) {
//         while (light->intensity() > 0) {
//             light->setIntensity(light->intensity() - 0.1f);
//             co_await nextFrame();
//         }
//         co_await seconds(2);
//         co_await playSound();      // another routine: its exceptions come out here
//     }
//
// Parameters are taken by value, and a lambda that captures must not be one: both would be gone when it goes
// on. Bind what co_await needs to a local first when it has a destructor.
class [[nodiscard]] Routine {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    Routine() = default;
    Routine(Routine&& other) noexcept : m_handle(std::exchange(other.m_handle, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(m_handle, other.m_handle);
        return *this;
    }
    ~Routine() {
        if (m_handle) m_handle.destroy();
    }

    // Awaiting a routine runs it to its end first.
    bool await_ready() const { return !m_handle || m_handle.done(); }
    void await_suspend(Handle) const;
    void await_resume() const;

private:
    friend class RoutineRunner;
    explicit Routine(Handle handle) : m_handle(handle) {}

    Handle m_handle;
};

struct Routine::promise_type {
    std::exception_ptr failure;

    Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    // Only std::exception is kept. The rest, such as an error of Lua on its way, must pass.
    void unhandled_exception() {
        try {
            throw;
        } catch (const std::exception&) {
            failure = std::current_exception();
        }
    }
};

// What a routine can wait for, besides another routine.
struct Wait {
    enum Kind { NextFrame, EndOfFrame, Seconds, Until, Operation } kind = NextFrame;
    float seconds = 0;
    const std::function<bool()>* done = nullptr;
    const AsyncOperation* operation = nullptr;

    bool await_ready() const { return isDone(); }
    void await_suspend(Routine::Handle) const;
    void await_resume() const {}
    bool isDone() const; // of the last two kinds
};

inline Wait nextFrame() { return {}; }
inline Wait endOfFrame() { return {Wait::EndOfFrame}; } // after everything has been rendered
inline Wait seconds(float gameTime) { return {Wait::Seconds, gameTime}; }

// The routine holds what it waits for in a local.
inline Wait until(const std::function<bool()>& done) { return {Wait::Until, 0, &done}; }
inline Wait finished(const AsyncOperation& operation) { return {Wait::Operation, 0, nullptr, &operation}; }

using RoutineId = std::uint64_t; // never 0, never used twice

// Runs the routines of all components, in the order in which they were started.
class RoutineRunner {
public:
    RoutineRunner();
    ~RoutineRunner();

    RoutineId Start(const Object* owner, Routine routine); // runs the first step at once
    void Stop(RoutineId id);
    void StopAll(const Object* owner);
    void StopAll();
    bool running(RoutineId id) const;

    void beginFrame(std::uint64_t frame, double gameTime);
    void runDue();
    void runEndOfFrame();

private:
    friend class Routine;
    friend struct Wait;
    struct Task;
    struct Walk;
    struct Run;

    void resume(Task& task);
    template <class Which> void stopWhere(Which which);
    template <class Due> void runWhere(Due due);

    std::vector<std::unique_ptr<Task>> m_tasks;
    Task* m_current = nullptr;
    RoutineId m_last = 0;
    std::uint64_t m_frame = 0;
    double m_gameTime = 0;
    int m_depth = 0;
};

} // namespace OmbraEngine
