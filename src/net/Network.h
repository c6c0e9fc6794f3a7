#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <sys/socket.h>
#include <thread>
#include <utility>
#include <vector>

namespace KORV {

class Session;

struct Address {
    sockaddr_storage socket{};
    socklen_t length = 0;
};

// A file descriptor that is closed with its owner.
class Descriptor {
public:
    explicit Descriptor(int number = -1) : m_number(number) {}
    Descriptor(Descriptor&& other) noexcept : m_number(std::exchange(other.m_number, -1)) {}
    Descriptor& operator=(Descriptor other) noexcept {
        std::swap(m_number, other.m_number);
        return *this;
    }
    ~Descriptor();

    operator int() const { return m_number; }

private:
    int m_number;
};

// Ends the wait of the network thread. It may outlive that thread.
class Wakeup {
public:
    Wakeup();
    void wake() const;
    void reset() const;
    const Descriptor descriptor;
};

// The network thread. It opens the connections, moves their bytes and closes them; the other threads only ask
// for it, and wait for nothing.
class Network {
public:
    // Finds the address of a host, or nothing. It may take its time: it runs on a thread of its own, which
    // nobody waits for.
    using Resolver = std::function<std::optional<Address>(const std::string& host, std::int32_t port)>;

    explicit Network(Resolver resolver = &askSystem);
    ~Network();
    static Network& shared();

    const std::shared_ptr<const Wakeup>& wakeup() const { return m_wakeup; }
    void open(const std::shared_ptr<Session>& session, const std::string& host, std::int32_t port);

private:
    static std::optional<Address> askSystem(const std::string& host, std::int32_t port);
    void run(const std::stop_token& stop);

    Resolver m_resolver;
    std::shared_ptr<const Wakeup> m_wakeup = std::make_shared<Wakeup>();
    std::mutex m_lock;
    std::vector<std::shared_ptr<Session>> m_added;
    std::jthread m_thread; // the last member: it uses all others
};

} // namespace KORV
