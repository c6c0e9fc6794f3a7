/*
 * Runs the sockets of the sessions on one thread around poll. open queues a session in m_added
 * under m_lock and finds its address, either at once or on a thread of its own; run takes the
 * queued sessions over, asks each what it waits for and serves those that are ready. The Wakeup is
 * an eventfd in the same poll, so that other threads can interrupt a wait that has no timeout.
 */
#include "net/Network.h"

#include "net/Session.h"

#include <cstring>
#include <netdb.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>

namespace KORV {
namespace {

std::optional<Address> findAddress(const std::string& host, std::int32_t port, int flags) {
    addrinfo hints{};
    hints.ai_flags = flags | AI_NUMERICSERV;
    hints.ai_socktype = SOCK_STREAM;
    addrinfo* found = nullptr;
    if (getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &found) != 0) return {};
    Address address;
    address.length = found->ai_addrlen;
    std::memcpy(&address.socket, found->ai_addr, found->ai_addrlen);
    freeaddrinfo(found);
    return address;
}

} // namespace

Descriptor::~Descriptor() {
    if (m_number >= 0) close(m_number);
}

Wakeup::Wakeup() : descriptor(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)) {
    if (descriptor < 0) throw IOException("the network thread cannot be woken");
}
void Wakeup::wake() const { eventfd_write(descriptor, 1); }
// One read takes back all wakes so far. The descriptor doesn't block, so a reset without a wake
// returns too.
void Wakeup::reset() const {
    eventfd_t count;
    eventfd_read(descriptor, &count);
}

Network::Network(Resolver resolver)
    : m_resolver(std::move(resolver)), m_thread([this](const std::stop_token& stop) { run(stop); }) {}

// The stop is requested before the wake: woken earlier, the thread could see no stop and go back
// into poll, and the join in the destructor of m_thread would hang.
Network::~Network() {
    m_thread.request_stop();
    m_wakeup->wake();
}

Network& Network::shared() {
    static Network network;
    return network;
}

std::optional<Address> Network::askSystem(const std::string& host, std::int32_t port) {
    return findAddress(host, port, 0);
}

void Network::open(const std::shared_ptr<Session>& session, const std::string& host, std::int32_t port) {
    {
        const std::lock_guard lock(m_lock);
        m_added.push_back(session);
    }
    if (const auto address = findAddress(host, port, AI_NUMERICHOST)) return session->setAddress(address);

    // By the time it has an answer the process may be ending: it touches nothing but a session that waits.
    std::thread([session = std::weak_ptr(session), resolver = m_resolver, host, port] {
        const std::optional<Address> address = resolver(host, port);
        if (const auto waiting = session.lock()) waiting->setAddress(address);
    }).detach();
}

void Network::run(const std::stop_token& stop) {
    std::vector<std::shared_ptr<Session>> sessions;
    std::vector<pollfd> waits;
    while (!stop.stop_requested()) {
        {
            const std::lock_guard lock(m_lock);
            sessions.insert(sessions.end(), m_added.begin(), m_added.end());
            m_added.clear();
        }
        // Slot 0 is the wakeup, and slot i + 1 belongs to sessions[i]. The erasure below keeps
        // this pairing, as it adds a slot for just those sessions that stay.
        waits = {{m_wakeup->descriptor, POLLIN, 0}};
        std::erase_if(sessions, [&](const auto& session) {
            const std::optional<pollfd> wait = session->nextWait();
            if (wait) waits.push_back(*wait);
            return !wait;
        });

        if (poll(waits.data(), waits.size(), -1) <= 0) continue;
        if (waits[0].revents) m_wakeup->reset();
        for (std::size_t i = 0; i < sessions.size(); ++i)
            if (waits[i + 1].revents) sessions[i]->serve(waits[i + 1].revents);
    }
}

} // namespace KORV
