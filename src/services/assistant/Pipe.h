#pragma once

#include <mutex>
#include <span>
#include <string>
#include <string_view>

namespace VQGameAssistant {

// The assistant's device, for one connection. One thread opens, reads and closes it; any may write, and
// interrupt it. What fails is an IOException.
class Pipe {
public:
    Pipe();
    Pipe(const Pipe&) = delete;
    ~Pipe();

    void open(const std::string& path); // for this process alone; it is never created
    void close();

    std::size_t read(std::span<char> to); // waits for something; 0 at the end, and once it is interrupted
    bool write(std::string_view bytes);   // all of them, and no others in between; false while it is closed

    void interrupt(); // ends every wait, now and later
    bool isInterrupted(int withinMilliseconds = 0) const;

private:
    bool waitFor(short event) const; // false when it is interrupted

    const int m_interruption;
    std::mutex m_writeLock; // also of changes to m_device
    int m_device = -1;
};

} // namespace VQGameAssistant
