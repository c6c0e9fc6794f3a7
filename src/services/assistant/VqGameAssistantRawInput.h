#pragma once

#include "services/assistant/Messages.h"
#include "services/assistant/Pipe.h"

#include <atomic>
#include <optional>
#include <thread>
#include <vector>

namespace VQGameAssistant {

// The channel to the desktop assistant. Its thread opens the pipe, again and again until that works, and
// queues what arrives. A connection that ends is not made anew. Each message is a frame: four bytes of
// length, little end first, and so many of text. Failures are logged.
class VqGameAssistantRawInput {
public:
    VqGameAssistantRawInput();
    ~VqGameAssistantRawInput() { Close(); }

    void Start(std::string path);
    void Close(); // returns when the thread has ended
    bool isConnected() const { return m_bConnected; }

    bool Send(std::string_view text);
    std::vector<ReceivedMessage> takeMessages();
    std::optional<std::string> performanceData(); // the first that isn't empty
    void setPaused(bool paused);                  // drops what waits; so is all that comes during a pause

    int registerType(std::string key, MessageParamFormat format); // gives its number
    void forgetTypesAndMessages();

private:
    struct MessageType {
        std::string key;
        MessageParamFormat format = MessageParamFormat::Integers;
    };

    // On the thread.
    void run(const std::string& path);
    bool open(const std::string& path); // false when the channel is closed before
    void receive();
    bool queueFrames(std::string_view& bytes); // takes the whole ones; false at one too long or too many
    ReceivedMessage parse(std::string_view text) const;

    std::mutex m_lock; // of the next four
    std::vector<MessageType> m_types;
    std::vector<ReceivedMessage> m_ReceivedMessages;
    std::optional<std::string> m_performanceData;
    bool m_isPaused = false;

    std::atomic<bool> m_bConnected = false;
    std::optional<Pipe> m_pipe; // from Start to Close
    std::thread m_thread;
};

} // namespace VQGameAssistant
