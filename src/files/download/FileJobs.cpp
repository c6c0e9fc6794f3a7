/*
 * Runs long file work on a pool that gains threads as jobs pile up. The pool belongs to a part of
 * the engine and is made for the first job. When the game stops, it is dropped, and the next job
 * gets a new one.
 */
#include "files/download/FileJobs.h"

#include "engine/Engine.h"
#include "engine/Log.h"
#include "host/StopGameCleaner.h"
#include "util/ThreadPool.h"

#include <atomic>
#include <optional>

namespace FileJobs {
namespace {

constexpr int mostThreads = 16; // most of them only wait for a server

struct Workers {
    ~Workers() {
        // Requested before leaving the pool, so that jobs still running learn of it.
        quit.request_stop();
        pool.leave();
    }

    ThreadPool pool{&OmbraEngine::Log::exception, 0};
    std::stop_source quit;
    // Shared with the jobs, as one may finish after Workers is gone.
    const std::shared_ptr<std::atomic<int>> unfinished = std::make_shared<std::atomic<int>>();
};

// A part of the engine, which owns the workers of the running game.
struct Employer {
    Employer() { current = this; }
    ~Employer() { current = nullptr; }

    static inline Employer* current = nullptr;
    std::optional<Workers> workers;
};

const bool endsWithTheGame = StopGameCleaner::Register([] {
    if (Employer::current) Employer::current->workers.reset();
});

} // namespace

void run(Work work) {
    std::optional<Workers>& workers = OmbraEngine::enginePart<Employer>().workers;
    if (!workers) workers.emplace();
    // Waiting jobs count too: a third unfinished job with two threads adds one, a twentieth with
    // 16 threads adds none.
    if (std::min(++*workers->unfinished, mostThreads) > workers->pool.ThreadCount())
        workers->pool.AddThread();
    workers->pool.AddTask(
        [work = std::move(work), quit = workers->quit.get_token(), unfinished = workers->unfinished] {
            OmbraEngine::guarded("in a file job", [&] { work(quit); });
            --*unfinished;
        });
}

} // namespace FileJobs
