#pragma once

#include "util/ThreadPool.h"

#include <atomic>

// The threads for long work on files: a part of the engine. Its end tells the work to stop, and doesn't wait
// for what can't.
class FileJobs {
public:
    using Work = std::function<void(std::stop_token quit)>;
    static void run(Work work); // on the main thread; what the work throws is logged

    FileJobs();
    ~FileJobs();

private:
    ThreadPool m_pool;
    std::stop_source m_quit;
    const std::shared_ptr<std::atomic<int>> m_unfinished = std::make_shared<std::atomic<int>>();
};
