/*
 * Lets a test play the server against a real client over TCP on this machine. GameServer accepts
 * clients on its own thread and hands each one to the script as a Peer, which sends and receives
 * protocols and closes the connection when the script returns. The test watches the two counters
 * from its own thread.
 */
#pragma once

#include "net/ProtocolRecords.h"

#include <functional>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

// One connection, seen from the server. It gives up after 30 seconds, later than any test.
class Peer {
public:
    explicit Peer(int socket) : m_socket(socket) {
        constexpr timeval limit{30, 0};
        constexpr int on = 1;
        setsockopt(socket, SOL_SOCKET, SO_RCVTIMEO, &limit, sizeof limit);
        setsockopt(socket, SOL_SOCKET, SO_SNDTIMEO, &limit, sizeof limit);
        // Sends small pieces without waiting to join them, which sendBytewise relies on to split a
        // frame.
        setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    }
    ~Peer() { close(m_socket); }

    // Repeats until all is sent, as one call may take only a part. An error ends it quietly, and
    // MSG_NOSIGNAL keeps a closed connection from ending the process.
    void send(KORV::Bytes bytes) {
        for (ssize_t sent = 0; !bytes.empty() && sent >= 0; bytes = bytes.subspan(std::max<ssize_t>(sent, 0)))
            sent = ::send(m_socket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
    }
    void sendBytewise(KORV::Bytes bytes) {
        for (const std::uint8_t& byte : bytes) send({&byte, 1});
    }
    void send(const KORV::Protocol& protocol) {
        KORV::OctetsStream frame;
        protocol.Encode(frame);
        send(frame.bytes());
    }

    // The next protocol, or null once the client has closed.
    Ref<KORV::CommonData> receive() {
        for (;;) {
            // Decodes before it reads, since one read may have brought several protocols.
            if (Ref<KORV::CommonData> protocol = KORV::Protocol::Decode(m_input)) return protocol;
            m_input.Commit();
            std::uint8_t part[65536];
            const ssize_t count = recv(m_socket, part, sizeof part, 0);
            // 0 means closed, and less means an error or that the 30 seconds are over.
            if (count <= 0) return nullptr;
            m_input.append({part, static_cast<std::size_t>(count)});
        }
    }
    // If the client has closed, the record keeps its default values.
    template <class Record> Record receive() {
        Record record;
        if (const Ref<KORV::CommonData> protocol = receive()) record.unmarshal(*protocol->GetData());
        return record;
    }

private:
    int m_socket;
    KORV::OctetsStream m_input;
};

// A game server on loopback. It plays its script with each client, one after the other.
class GameServer {
public:
    explicit GameServer(std::function<void(Peer&)> script) : m_listener(socket(AF_INET, SOCK_STREAM, 0)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        // Port 0 lets the system choose a free one, which getsockname then tells.
        bind(m_listener, reinterpret_cast<sockaddr*>(&address), size);
        getsockname(m_listener, reinterpret_cast<sockaddr*>(&address), &size);
        port = ntohs(address.sin_port);
        listen(m_listener, 128);
        // Starts last, when the socket is listening and the port is known.
        m_thread = std::jthread([this, script = std::move(script)] {
            for (int client; (client = accept(m_listener, nullptr, nullptr)) >= 0;) {
                ++visits;
                Peer peer(client);
                script(peer);
                // Counted just before the Peer closes the connection.
                ++farewells;
            }
        });
    }
    ~GameServer() {
        shutdown(m_listener, SHUT_RDWR); // ends the accept
        // Waits for a running script too. The socket is closed only afterwards, so the thread
        // can't meet its number in another use.
        m_thread.join();
        close(m_listener);
    }

    int port = 0;
    std::atomic<int> visits = 0, farewells = 0; // clients that came, and those whose script has ended

private:
    int m_listener;
    std::jthread m_thread;
};
