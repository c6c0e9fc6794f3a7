#pragma once

#include "net/Network.h"
#include "net/ProtocolReader.h"

#include <atomic>
#include <poll.h>

namespace KORV {

class NetClient;

// One connection to a server. Any thread may send on it and close it; the network thread does all the rest,
// and tells the client of it without holding the lock.
class Session {
public:
    Session(std::weak_ptr<NetClient> client, std::shared_ptr<const Wakeup> wakeup);

    // False when there is no connection. What the socket doesn't take at once follows later, in order.
    bool Send(const Protocol& protocol);
    void SetISecurity(std::string_view name, Bytes key);
    void Close(); // at once, or before it has opened: nobody waits, and nothing more is sent

    // For the network.
    void setAddress(const std::optional<Address>& address); // nothing: there is no such host
    std::optional<pollfd> nextWait();                       // nothing once it has ended
    void serve(short events);

private:
    void connect();
    void finishConnect();
    bool flush();   // false when the connection is lost
    bool receive(); // false when there was nothing yet

    const std::weak_ptr<NetClient> m_client;
    const std::shared_ptr<const Wakeup> m_wakeup;
    std::atomic<bool> m_isClosing = false;

    std::mutex m_lock; // guards what follows
    std::optional<Address> m_address;
    Descriptor m_socket;
    bool m_isOpen = false;
    int m_sendError = 0;
    OctetsStream m_output;                 // read up to what was sent
    std::unique_ptr<Security> m_newFilter; // for what is received from now on

    // The network thread's own: unpacking takes its time, and nobody waits for it.
    Octets m_received;
    ProtocolReader m_reader;
};

} // namespace KORV
