#include "util/http/Client.h"

#include "util/http/Transfer.h"

#include <mutex>
#include <thread>
#include <utility>

namespace Http {

struct Client::State {
    struct Job {
        std::unique_ptr<Transfer> transfer;
        Done done;
    };

    void work(const std::stop_token& stop) {
        const std::stop_callback wake(stop, [this] { curl_multi_wakeup(multi.get()); });
        while (!stop.stop_requested()) {
            for (Job& job : takeNew()) begin(std::move(job));
            int count = 0;
            curl_multi_perform(multi.get(), &count);
            while (const CURLMsg* message = curl_multi_info_read(multi.get(), &count))
                end(std::move(running.extract(message->easy_handle).mapped()), message->data.result);
            curl_multi_poll(multi.get(), nullptr, 0, 60'000, nullptr);
        }
    }

    std::vector<Job> takeNew() {
        const std::lock_guard guard(lock);
        return std::exchange(added, {});
    }

    void begin(Job job) {
        try {
            job.transfer->join(multi.get());
        } catch (const WebException& failure) {
            return job.done({std::string(failure.message())});
        }
        CURL* handle = job.transfer->handle();
        running.emplace(handle, std::move(job));
    }

    static void end(Job job, CURLcode result) {
        if (const auto failure = job.transfer->judge(result))
            job.done({std::string(failure->message())});
        else
            job.done({std::nullopt, std::move(job.transfer->received)});
    }

    const Multi multi = makeMulti();
    std::mutex lock; // of `added`
    std::vector<Job> added;
    std::map<CURL*, Job> running;
    std::jthread thread{[this](const std::stop_token& stop) { work(stop); }}; // last: it uses all others
};

Client::Client() : m_state(std::make_unique<State>()) {}
Client::~Client() = default;

void Client::start(Request request, Done done) {
    auto transfer = std::make_unique<Transfer>(std::move(request), "file");
    const std::lock_guard guard(m_state->lock);
    m_state->added.push_back({std::move(transfer), std::move(done)});
    curl_multi_wakeup(m_state->multi.get());
}

} // namespace Http
