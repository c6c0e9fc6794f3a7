#include "files/download/FileJobs.h"

#include "engine/Engine.h"
#include "engine/Log.h"

namespace {
constexpr int mostThreads = 16; // most of them only wait for a server
}

FileJobs::FileJobs() : m_pool(&OmbraEngine::Log::exception, 0) {}

FileJobs::~FileJobs() {
    m_quit.request_stop();
    m_pool.leave();
}

void FileJobs::run(Work work) {
    FileJobs& jobs = OmbraEngine::enginePart<FileJobs>();
    if (std::min(++*jobs.m_unfinished, mostThreads) > jobs.m_pool.ThreadCount()) jobs.m_pool.AddThread();
    jobs.m_pool.AddTask(
        [work = std::move(work), quit = jobs.m_quit.get_token(), unfinished = jobs.m_unfinished] {
            OmbraEngine::guarded("in a file job", [&] { work(quit); });
            --*unfinished;
        });
}
