#pragma once

#include "util/object/TypeInfo.h"

// What the game and the desktop assistant tell each other. On the wire each is a text, "KEY:parameters".
namespace VQGameAssistant {

enum class MessageParamFormat { Invalid, Integers, String };

// Those that scripts register get the numbers after these.
enum class ReceivedMessageType {
    INVALID, // and every key that nobody knows
    KEYDOWN,
    KEYUP,
    SYSKEYDOWN,
    SYSKEYUP,
    LBUTTONDOWN,
    LBUTTONUP,
    RBUTTONDOWN,
    RBUTTONUP,
    MBUTTONDOWN,
    MBUTTONUP,
    MOUSEMOVE,
    MOUSEWHEEL,
    GETPERFORMANCE,
};

struct ReceivedMessage {
    ReceivedMessageType type = ReceivedMessageType::INVALID;
    MessageParamFormat paramFormat = MessageParamFormat::Integers;
    std::int32_t arg1 = 0, arg2 = 0, arg3 = 0;
    std::string data;
};

enum class SentMessageType { ShowCursor = 1, SetCursorPos };

struct SentMessage {
    static TypeInfo Type;

    SentMessageType type{};
    std::int32_t arg1 = 0, arg2 = 0;
};

} // namespace VQGameAssistant
