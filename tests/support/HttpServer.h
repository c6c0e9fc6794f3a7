/*
 * Accepts connections on one thread and serves each on a thread of its own, so that a request left
 * hanging holds up no other. A serving thread reads the request, makes the answer and records the
 * request under the lock, then sends without it. The destructor shuts the listener, which ends the
 * accept loop and, through the stop tokens, the hanging requests.
 */
#pragma once

#include <arpa/inet.h>
#include <condition_variable>
#include <cstdlib>
#include <fmt/format.h>
#include <functional>
#include <mutex>
#include <stdexcept>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>
#include <vector>

// A real HTTP server on loopback. It takes one request from each connection, sends the bytes that the test's
// function makes of it, and closes. The paths "/silent" and "/stalls" are its own: it never answers the
// first, and never ends the body of the second.
class HttpServer {
public:
    struct Request {
        std::string method, path, head, body;
        // The name must match in letter case. The 4 counts the line break before it and the colon
        // and blank after it; a missing header gives an empty text.
        std::string header(const std::string& name) const {
            const std::size_t at = head.find("\r\n" + name + ": "), from = at + name.size() + 4;
            return at == head.npos ? "" : head.substr(from, head.find("\r\n", from) - from);
        }
    };
    using Answer = std::function<std::string(const Request&)>; // for one request at a time

    // Unless it is empty, headerLines must end with its own \r\n, because the one that follows it
    // makes the blank line before the body.
    static std::string reply(std::string_view body, int status = 200, std::string_view headerLines = "") {
        return fmt::format("HTTP/1.1 {} X\r\nConnection: close\r\nContent-Length: {}\r\n{}\r\n{}", status,
                           body.size(), headerLines, body);
    }

    explicit HttpServer(Answer answer) : m_answer(std::move(answer)) {
        [[maybe_unused]] static const int once = setenv("no_proxy", "127.0.0.1", 1);
        // Port 0 lets the system choose a free port, which getsockname then reads back.
        sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        auto* any = reinterpret_cast<sockaddr*>(&address);
        if (bind(m_listener, any, size) || listen(m_listener, 64) || getsockname(m_listener, any, &size))
            throw std::runtime_error("the test server can't listen");
        m_port = ntohs(address.sin_port);
        m_acceptor = std::jthread([this] {
            std::vector<std::jthread> serving; // stopped and joined when the listener is shut
            for (int client; (client = accept(m_listener, nullptr, nullptr)) >= 0;)
                serving.emplace_back([this, client](const std::stop_token& stop) {
                    serve(client, stop);
                    close(client);
                });
        });
    }
    ~HttpServer() {
        // Makes the blocked accept fail, which ends the loop. The descriptor is closed only after
        // the join, so that the thread can't accept on a number that has been reused.
        shutdown(m_listener, SHUT_RDWR);
        m_acceptor.join();
        close(m_listener);
    }

    std::string url(std::string_view path = "") const {
        return fmt::format("http://127.0.0.1:{}{}", m_port, path);
    }

    // All requests so far, once there are that many.
    std::vector<Request> requests(std::size_t atLeast = 0) {
        std::unique_lock guard(m_lock);
        // After 30 seconds it gives up and returns what there is, so a test must still check the
        // count.
        m_changed.wait_for(guard, std::chrono::seconds(30), [&] { return m_requests.size() >= atLeast; });
        return m_requests;
    }

    // For changing what the test's function looks at.
    [[nodiscard]] std::unique_lock<std::mutex> pause() { return std::unique_lock(m_lock); }

private:
    static bool receive(int client, Request& request) {
        std::string data;
        const auto more = [&] {
            char piece[4096];
            const ssize_t count = recv(client, piece, sizeof piece, 0);
            if (count > 0) data.append(piece, count);
            return count > 0;
        };
        while (data.find("\r\n\r\n") == data.npos)
            if (!more()) return false;
        const std::size_t blank = data.find(' ');
        request = {data.substr(0, blank), data.substr(blank + 1, data.find(' ', blank + 1) - blank - 1),
                   data.substr(0, data.find("\r\n\r\n") + 4)};
        // The leading '0' turns a missing Content-Length into 0 and leaves others as they are:
        // "12" is read as 012, which is 12.
        while (data.size() < request.head.size() + std::stoul('0' + request.header("Content-Length")))
            if (!more()) return false;
        request.body = data.substr(request.head.size());
        return true;
    }

    void serve(int client, const std::stop_token& stop) {
        Request request;
        if (!receive(client, request)) return;
        const bool hangs = request.path == "/silent" || request.path == "/stalls";
        // Held while the test's function runs, so that function must not call requests() or
        // pause() on this server: it would wait for itself.
        std::unique_lock guard(m_lock);
        std::string answer = hangs ? "" : m_answer(request);
        if (request.path == "/stalls") answer = "HTTP/1.1 200 X\r\nContent-Length: 100\r\n\r\nbegun";
        // Recorded before the answer is sent, so a client that has its answer finds its request in
        // the list.
        m_requests.push_back(request);
        m_changed.notify_all();
        guard.unlock();
        send(client, answer.data(), answer.size(), MSG_NOSIGNAL);
        guard.lock();
        // An ordinary request passes straight through; a hanging one keeps its connection open
        // until the server is destroyed.
        m_changed.wait(guard, stop, [&] { return !hangs; });
    }

    const Answer m_answer;
    const int m_listener = socket(AF_INET, SOCK_STREAM, 0);
    int m_port = 0;
    std::mutex m_lock;
    std::condition_variable_any m_changed;
    std::vector<Request> m_requests;
    std::jthread m_acceptor;
};
