/*
 * Keeps the connection to the assistant on a thread of its own and cuts the incoming bytes into
 * messages. The thread opens the pipe, announces itself, then reads, parses and queues until the
 * pipe ends or is interrupted; the game takes the queue once a frame. Types, queue, performance
 * data and pause flag are shared under m_lock, while Send may come from either side. Close joins
 * the thread, so it must not be called on it.
 */
#include "services/assistant/VqGameAssistantRawInput.h"

#include "engine/Log.h"
#include "util/Exceptions.h"
#include "util/LittleEndian.h"
#include "util/Utf8.h"

#include <cstring>
#include <fmt/format.h>
#include <utility>

namespace VQGameAssistant {

namespace {

// The buffer must hold a frame together with its length, so the longest text is 20480 - 4 = 20476
// bytes.
constexpr std::size_t bufferSize = 20480, lengthSize = sizeof(std::uint32_t);
constexpr std::size_t mostMessages = 65'536; // that wait for a frame
constexpr int retryMilliseconds = 1000;

void logChannel(std::string_view text, std::string_view reason = {}) {
    OmbraEngine::Log::info(fmt::format("VqGameAssistantRawInput: {}{}", text, reason));
}

// Takes the text up to the next "|". A "-" anywhere makes it negative, whatever else is no digit begins it
// anew, and what is too large keeps its low bits.
std::int32_t takeField(std::string_view& text) {
    // Without a "|" the field is all that is left.
    const std::string_view field = text.substr(0, text.find('|'));
    // The last field has no "|" behind it, hence the min. After it the text is empty, and each
    // further call gives 0.
    text.remove_prefix(std::min(field.size() + 1, text.size()));
    std::uint32_t number = 0;
    // "-12" gives -12, "3x45" gives 45. The arithmetic is unsigned, so that overflow wraps instead
    // of being undefined.
    for (const char c : field)
        if (c != '-') number = c >= '0' && c <= '9' ? number * 10 + (c - '0') : 0;
    return static_cast<std::int32_t>(field.find('-') == field.npos ? number : 0 - number);
}

} // namespace

// The built-in types must be there before a message is parsed, since parse falls back on the first
// of them.
VqGameAssistantRawInput::VqGameAssistantRawInput() { forgetTypesAndMessages(); }

void VqGameAssistantRawInput::Start(std::string path) {
    Close();
    setPaused(false); // nobody tells a closed channel of the end of a pause
    // Must exist before the thread does, which uses it at once.
    m_pipe.emplace();
    m_thread = std::thread(&VqGameAssistantRawInput::run, this, std::move(path));
}

void VqGameAssistantRawInput::Close() {
    if (!m_thread.joinable()) return;
    // The order matters: the interruption ends the thread's waits, the join makes sure that it no
    // longer uses the pipe, and only then may the pipe go. A thread that has ended by itself is
    // still joined here.
    m_pipe->interrupt();
    m_thread.join();
    m_pipe.reset();
    logChannel("Connection closed.");
}

// Length and text go out in a single write, so frames of two threads can't mix. "ShowCursor:1" is
// sent as the bytes 12, 0, 0, 0 and then its 12 characters.
bool VqGameAssistantRawInput::Send(std::string_view text) try {
    std::string frame;
    appendLittleEndian(frame, static_cast<std::uint32_t>(text.size()));
    if (m_pipe && m_pipe->write(frame.append(text))) return true;
    logChannel("Failed to send data: m_pipe = null");
    return false;
} catch (const IOException& failure) {
    logChannel("Failed to send data: ", failure.what());
    m_bConnected = false;
    m_pipe->interrupt(); // the thread ends by itself: this may well be that thread
    logChannel("Connection closed.");
    return false;
}

// ---- What both threads share

std::vector<ReceivedMessage> VqGameAssistantRawInput::takeMessages() {
    const std::lock_guard guard(m_lock);
    // Leaves an empty queue behind and holds the lock only for the exchange, not while the
    // messages are handled.
    return std::exchange(m_ReceivedMessages, {});
}

std::optional<std::string> VqGameAssistantRawInput::performanceData() {
    const std::lock_guard guard(m_lock);
    return m_performanceData;
}

void VqGameAssistantRawInput::setPaused(bool paused) {
    const std::lock_guard guard(m_lock);
    m_isPaused = paused;
    m_ReceivedMessages.clear();
}

// The number is the place in the list, which is also what parse gives as the type. After the 14
// built-in ones, 0 to 13, the first registered type gets 14. If a key is registered twice,
// messages keep the first number.
int VqGameAssistantRawInput::registerType(std::string key, MessageParamFormat format) {
    const std::lock_guard guard(m_lock);
    m_types.push_back({std::move(key), format});
    return static_cast<int>(m_types.size()) - 1;
}

void VqGameAssistantRawInput::forgetTypesAndMessages() {
    const std::lock_guard guard(m_lock);
    m_types.clear();
    // The order must match ReceivedMessageType, because parse casts the place to it. Place 0
    // stands for whatever is unknown.
    for (const char* key :
         {"", "KEYDOWN", "KEYUP", "SYSKEYDOWN", "SYSKEYUP", "LBUTTONDOWN", "LBUTTONUP", "RBUTTONDOWN",
          "RBUTTONUP", "MBUTTONDOWN", "MBUTTONUP", "MOUSEMOVE", "MOUSEWHEEL"})
        m_types.push_back({key});
    m_types.push_back({"getPerformance", MessageParamFormat::String});
    m_ReceivedMessages.clear();
}

// ---- The thread

void VqGameAssistantRawInput::run(const std::string& path) {
    logChannel("Thread begin...");
    if (!open(path)) return;
    logChannel("Connection established!");
    // Sent before m_bConnected is set: the game's side sends nothing until then, so this is the
    // first frame.
    if (Send("features:RawInput")) {
        m_bConnected = true;
        if (Send("getPerformance:getPerformance")) receive();
    }
    m_bConnected = false;
    logChannel("Closing connection...");
    m_pipe->interrupt(); // a send that waits would keep it from closing
    m_pipe->close();
}

bool VqGameAssistantRawInput::open(const std::string& path) {
    do {
        logChannel("Opening pipe ..");
        try {
            m_pipe->open(path);
            // The greeting goes out bare, without the length that Send puts before a text.
            return m_pipe->write("raw_input");
        } catch (const IOException& failure) {
            // The greeting may fail after the device was opened, so it is closed before the next
            // attempt.
            m_pipe->close();
            logChannel("Failed to open pipe: ", failure.what());
        }
    } while (!m_pipe->isInterrupted(retryMilliseconds));
    return false;
}

void VqGameAssistantRawInput::receive() try {
    std::vector<char> buffer(bufferSize);
    // The unfinished frame of the last round lies at the front, and new bytes are read in behind
    // it. As queueFrames refuses frames longer than the buffer, there is always room left; a read
    // into no room would look like the end.
    for (std::size_t held = 0; const std::size_t count = m_pipe->read(std::span(buffer).subspan(held));) {
        std::string_view bytes(buffer.data(), held + count);
        if (!queueFrames(bytes)) break;
        held = bytes.size();
        // The ranges may overlap, so memcpy wouldn't do.
        std::memmove(buffer.data(), bytes.data(), held);
    }
    if (!m_pipe->isInterrupted()) logChannel("connection lost");
} catch (const std::exception& failure) {
    logChannel("can not read error = : ", failure.what());
}

bool VqGameAssistantRawInput::queueFrames(std::string_view& bytes) {
    // Held for the whole batch, since parse reads m_types too.
    const std::lock_guard guard(m_lock);
    for (std::uint32_t length; bytes.size() >= lengthSize; bytes.remove_prefix(lengthSize + length)) {
        std::memcpy(&length, bytes.data(), lengthSize);
        // Must be refused before the next check, which would wait for a frame that can never fit.
        if (length > bufferSize - lengthSize) return false;
        // With 8 bytes there and a length of 6, only 4 of the text have come: the rest waits for
        // the next read.
        if (length > bytes.size() - lengthSize) break;
        ReceivedMessage message = parse(bytes.substr(lengthSize, length));
        // Kept even during a pause, and never queued, so it doesn't reach the scripts.
        if (message.type == ReceivedMessageType::GETPERFORMANCE) {
            if (!m_performanceData || m_performanceData->empty()) m_performanceData = std::move(message.data);
        } else if (!m_isPaused) {
            // A full queue ends the connection rather than growing or losing single messages.
            if (m_ReceivedMessages.size() == mostMessages) return false;
            m_ReceivedMessages.push_back(std::move(message));
        }
    }
    return true;
}

ReceivedMessage VqGameAssistantRawInput::parse(std::string_view text) const {
    const std::size_t colon = text.find(':');
    // Without a colon the whole text is the key.
    auto type = std::ranges::find(m_types, text.substr(0, colon), &MessageType::key);
    if (type == m_types.end()) type = m_types.begin();
    ReceivedMessage message{static_cast<ReceivedMessageType>(type - m_types.begin()), type->format};

    std::string_view parameters = colon == text.npos ? "" : text.substr(colon + 1);
    if (type->format == MessageParamFormat::Integers) {
        // "MOUSEMOVE:640|360" gives 640, 360 and 0, for a missing field counts as 0.
        for (std::int32_t* field : {&message.arg1, &message.arg2, &message.arg3})
            *field = takeField(parameters);
    } else if (type->format == MessageParamFormat::String) {
        // A colon with nothing behind it is accepted as an empty text; only a missing colon is an
        // error.
        if (colon == text.npos) throw FormatException(fmt::format("the message {} has no text", type->key));
        message.data = utf8::sanitise(std::string(parameters));
    }
    return message;
}

} // namespace VQGameAssistant
