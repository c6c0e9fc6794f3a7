/*
 * Runs one non-blocking TCP connection for a poll loop. nextWait starts the connect once an
 * address is set, tells what to poll for, and tears the session down when it is closing; serve
 * acts on what poll found. Send adds to an output buffer under the lock and writes at once if
 * nothing was waiting; the rest goes out from serve. Received bytes go through the reader and on
 * to the client after the lock is released.
 */
#include "net/Session.h"

#include "engine/Log.h"
#include "net/NetClient.h"

#include <cerrno>
#include <cstring>
#include <fmt/format.h>
#include <netinet/in.h>
#include <netinet/tcp.h>

using OmbraEngine::Log;

namespace KORV {
namespace {

// The sizes that the servers are used to, for our output and for the system's buffers.
constexpr std::int32_t bufferSize = 65536;
constexpr int socketBuffer = 65535;

// What is taken from the socket at a time: a hostile server can pack a thousand times as much into it.
constexpr std::int32_t receivedSize = 8192;

bool mustWait(int error) { return error == EAGAIN || error == EWOULDBLOCK || error == EINTR; }

} // namespace

Session::Session(std::weak_ptr<NetClient> client, std::shared_ptr<const Wakeup> wakeup)
    : m_client(std::move(client)), m_wakeup(std::move(wakeup)), m_output(bufferSize) {}

bool Session::Send(const Protocol& protocol) {
    const std::lock_guard lock(m_lock);
    if (!m_isOpen || m_isClosing) return false;
    // With bytes still waiting, the new ones queue behind them; else the socket is tried right
    // here. For what stays, the network thread must be woken, so that it polls for POLLOUT.
    const bool isFirst = m_output.eos();
    protocol.Encode(m_output);
    const bool isSound = !isFirst || flush();
    if (!m_output.eos()) m_wakeup->wake();
    return isSound;
}

void Session::SetISecurity(std::string_view name, Bytes key) {
    std::unique_ptr<Security> filter = Security::Create(name);
    filter->SetParameter(key);
    const std::lock_guard lock(m_lock);
    // receive passes it to the reader before its next read, so the reader is touched by the
    // network thread alone.
    m_newFilter = std::move(filter);
}

void Session::Close() {
    // No lock here: receive calls this while it holds m_lock, which can't be locked twice.
    m_isClosing = true;
    m_wakeup->wake();
}

void Session::setAddress(const std::optional<Address>& address) {
    const std::lock_guard lock(m_lock);
    m_address = address.value_or(Address());
    m_wakeup->wake();
}

std::optional<pollfd> Session::nextWait() {
    std::unique_lock lock(m_lock);
    // connect may set m_isClosing itself, so the flag is read again below and the same call ends
    // the session.
    if (m_address && m_socket < 0 && !m_isClosing) connect();
    if (!m_isClosing) {
        // Before the session is open, POLLOUT reports the end of the connect. Afterwards it is
        // asked for while output waits, else poll would keep returning at once.
        const bool sends = !m_isOpen || !m_output.eos();
        return pollfd{m_socket, static_cast<short>((m_isOpen ? POLLIN : 0) | (sends ? POLLOUT : 0)), 0};
    }

    m_socket = Descriptor();
    m_output.wipe(); // unsent, there may be a password in it
    // The exchange lets the client hear of the end once, and not at all if the session hadn't
    // opened.
    const bool wasOpen = std::exchange(m_isOpen, false);
    lock.unlock();
    const std::shared_ptr<NetClient> client = m_client.lock();
    if (wasOpen && client) client->sessionClosed(*this);
    return {};
}

void Session::connect() {
    if (m_address->length == 0) {
        Log::warning("the server's host isn't known");
        m_isClosing = true;
        return;
    }
    const auto& address = reinterpret_cast<const sockaddr&>(m_address->socket);
    m_socket = Descriptor(socket(address.sa_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0));
    constexpr int on = 1;
    setsockopt(m_socket, SOL_SOCKET, SO_KEEPALIVE, &on, sizeof on);
    // Else a message would wait until the server has acknowledged the one before.
    setsockopt(m_socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    setsockopt(m_socket, SOL_SOCKET, SO_SNDBUF, &socketBuffer, sizeof socketBuffer);
    setsockopt(m_socket, SOL_SOCKET, SO_RCVBUF, &socketBuffer, sizeof socketBuffer);
    if (::connect(m_socket, &address, m_address->length) == 0 || errno == EINPROGRESS) return;
    Log::warning(fmt::format("Connect failed, error code {}", errno));
    m_isClosing = true;
}

// Call it when poll has reported something: while connecting, the call itself is taken as the sign
// that the connect is done.
void Session::serve(short events) {
    try {
        std::unique_lock lock(m_lock);
        const bool isConnecting = !m_isOpen;
        if (isConnecting) finishConnect();
        // POLLERR and POLLHUP lead to receive too, where recv brings out the error or the end.
        const bool hasReceived = !isConnecting && events & ~POLLOUT && receive();
        if (!isConnecting && events & POLLOUT) flush();
        lock.unlock();

        const std::shared_ptr<NetClient> client = m_client.lock();
        if (!client) return Close();
        if (isConnecting) client->sessionOpened(*this);
        if (hasReceived) m_reader.add(m_received);
        while (!m_isClosing) {
            const Ref<CommonData> protocol = m_reader.next();
            if (!protocol) break;
            OmbraEngine::guarded("a protocol was received",
                                 [&] { client->protocolReceived(*this, protocol); });
        }
    } catch (const std::exception& failure) {
        Log::warning(failure.what());
        m_isClosing = true;
    }
}

void Session::finishConnect() {
    int error = 0;
    socklen_t size = sizeof error;
    getsockopt(m_socket, SOL_SOCKET, SO_ERROR, &error, &size);
    if (error) throw IOException(fmt::format("Connect failed, error code {}", error));
    m_isOpen = true;
}

bool Session::flush() {
    while (!m_output.eos()) {
        const Bytes rest = m_output.bytes().subspan(m_output.position());
        const ssize_t sent = send(m_socket, rest.data(), rest.size(), MSG_NOSIGNAL);
        if (sent < 0 && !mustWait(errno)) {
            m_sendError = errno;
            shutdown(m_socket, SHUT_RDWR); // what has arrived is still read, then the session ends
            m_output.position(m_output.size());
            return false;
        }
        if (sent < 0) break;
        m_output.position(m_output.position() + static_cast<std::int32_t>(sent));
    }
    if (m_output.eos()) {
        m_output.wipe(); // the login's password was in it
        m_output.Reset();
    } else if (m_output.position() >= m_output.remain()) {
        // At least as much has been sent as is left: 40000 sent and 30000 left come here, 30000
        // sent and 40000 left don't.
        m_output.Commit();
    }
    return true;
}

bool Session::receive() {
    if (m_newFilter) m_reader.setFilter(std::move(m_newFilter));
    m_received.resize(receivedSize);
    const ssize_t count = recv(m_socket, m_received.buffer().data(), receivedSize, 0);
    if (count < 0 && mustWait(errno)) return false;
    // A count of 0 is a plain end, unless an earlier send failed: then its error is reported.
    if (const int error = count < 0 ? errno : count == 0 ? m_sendError : 0)
        throw IOException(fmt::format("the connection is lost: {}", std::strerror(error)));
    if (count == 0) {
        Log::info("closed by remote host");
        Close();
    }
    m_received.resize(count);
    return count > 0;
}

} // namespace KORV
