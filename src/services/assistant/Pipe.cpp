/*
 * Reads and writes a device without blocking in the calls themselves: waitFor polls until the
 * device is ready or interrupt was called. The lock keeps messages whole and guards the descriptor
 * against writers. read takes no lock, so a reader has to be interrupted and done before close.
 */
#include "services/assistant/Pipe.h"

#include "util/Exceptions.h"

#include <fcntl.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/file.h>
#include <system_error>
#include <unistd.h>
#include <utility>

namespace VQGameAssistant {

namespace {

IOException pipeFailure(const std::string& action, int reason = errno) {
    return IOException("cannot " + action + ": " + std::generic_category().message(reason));
}

bool isWorthRetrying() { return errno == EINTR || errno == EAGAIN; }

} // namespace

// Closing a descriptor wakes nobody who waits on it, so every wait also watches a second one.
Pipe::Pipe() : m_interruption(eventfd(0, EFD_CLOEXEC)) {
    if (m_interruption < 0) throw pipeFailure("prepare the pipe");
}

Pipe::~Pipe() {
    close();
    ::close(m_interruption);
}

void Pipe::open(const std::string& path) {
    const int device = ::open(path.c_str(), O_RDWR | O_NOCTTY | O_NONBLOCK | O_CLOEXEC);
    if (device < 0 || flock(device, LOCK_EX | LOCK_NB) != 0) {
        // Kept because ::close may overwrite errno.
        const int reason = errno;
        if (device >= 0) ::close(device);
        throw pipeFailure("open \"" + path + '"', reason);
    }
    const std::lock_guard guard(m_writeLock);
    m_device = device;
}

void Pipe::close() {
    const std::lock_guard guard(m_writeLock);
    // The -1 makes a second close do nothing, and write return false.
    if (m_device >= 0) ::close(std::exchange(m_device, -1));
}

// Returns 0 when interrupted, and also at the end of the input.
std::size_t Pipe::read(std::span<char> to) {
    while (waitFor(POLLIN)) {
        if (const ssize_t count = ::read(m_device, to.data(), to.size()); count >= 0) return count;
        if (!isWorthRetrying()) throw pipeFailure("read");
    }
    return 0;
}

bool Pipe::write(std::string_view bytes) {
    const std::lock_guard guard(m_writeLock);
    if (m_device < 0) return false;
    // The device may take a part: of 10 bytes with 4 taken, 6 go into the next round.
    while (!bytes.empty()) {
        if (!waitFor(POLLOUT)) throw pipeFailure("write", ECANCELED);
        if (const ssize_t count = ::write(m_device, bytes.data(), bytes.size()); count >= 0)
            bytes.remove_prefix(count);
        else if (!isWorthRetrying())
            throw pipeFailure("write");
    }
    return true;
}

// Nothing reads the counter back, so it stays readable and ends all later waits too.
void Pipe::interrupt() { eventfd_write(m_interruption, 1); }

// 0 just asks; a longer time is a sleep that interrupt cuts short.
bool Pipe::isInterrupted(int withinMilliseconds) const {
    pollfd watched{m_interruption, POLLIN};
    return poll(&watched, 1, withinMilliseconds) > 0;
}

bool Pipe::waitFor(short event) const {
    pollfd watched[]{{m_interruption, POLLIN}, {m_device, event}};
    while (poll(watched, 2, -1) < 0)
        if (errno != EINTR) throw pipeFailure("wait");
    // An interruption wins even if the device is ready as well. Errors of the device count as
    // ready, and show in the read or write that follows.
    return watched[0].revents == 0;
}

} // namespace VQGameAssistant
