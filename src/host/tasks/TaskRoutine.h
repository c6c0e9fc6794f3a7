#pragma once

#include <coroutine>
#include <memory>
#include <optional>

// Work for the task queue that is done in steps. What a step yields says when the next one comes: after that
// many seconds, in the next frame (0), or at once if this frame has time left (a negative number).
//
//     TaskRoutine growForest(std::vector<Ref<Tree>> trees) {
//         for (const Ref<Tree>& tree : trees) {
//             tree->grow();
//             co_yield -1;
//         }
//     }
//
// Parameters are taken by value, and a lambda that captures must not be one. It may be made on any thread.
class [[nodiscard]] TaskRoutine {
public:
    struct promise_type {
        float wait = 0;

        TaskRoutine get_return_object() { return TaskRoutine(Handle::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        std::suspend_always yield_value(float seconds) {
            wait = seconds;
            return {};
        }
        void return_void() {}
        void unhandled_exception() { throw; } // out of step()
    };

    std::optional<float> step() { // what it yields; nothing once it has ended
        const Handle handle = Handle::from_address(m_frame.get());
        handle.resume();
        return handle.done() ? std::nullopt : std::optional(handle.promise().wait);
    }

private:
    using Handle = std::coroutine_handle<promise_type>;
    struct Free {
        void operator()(void* frame) const { Handle::from_address(frame).destroy(); }
    };
    explicit TaskRoutine(Handle handle) : m_frame(handle.address()) {}

    std::unique_ptr<void, Free> m_frame;
};
