#pragma once

#include "net/BinaryIO.h"
#include "util/math/Vector.h"

namespace KORV {

enum GP_MOVE_FLAG : std::uint16_t {
    GP_MOVE_NONE = 0,
    GP_MOVE_START_MOVE = 1,
    GP_MOVE_STARTJUMP = 4,
    GP_MOVE_JUMPING = 8,
    GP_MOVE_JUMPLAND = 16,
    GP_MOVE_NORMAL_SHIFT = 16,
    GP_MOVE_NO_OPERATE = 32,
    GP_MOVE_STOP = 64,
    GP_MOVE_WALK = 128,
    GP_MOVE_POS_NOTIFY = 256,
    GP_MOVE_RUN = 512,
    GP_MOVE_KNOCKBACK = 1024,
    GP_MOVE_DIR_DIFF = 2048, // the face direction follows
    GP_MOVE_SHIFT_LEFT = 4096,
    GP_MOVE_EXTRA_SYNCPOS = 8192,
    GP_MOVE_SHIFT_RIGHT = 16384
};

// A small record of game play for the server.
class Command {
public:
    explicit Command(std::uint16_t type) : m_type(type) {}
    virtual ~Command() = default;
    std::uint16_t getCommandType() const { return m_type; }
    virtual void marshal(BinaryWriter& bw) const = 0; // the fields alone

private:
    std::uint16_t m_type;
};

void EncodeCommand(const Command& command, Octets& out); // the type, then the fields

// The server's commands have no classes, since the scripts read them: so both give null, the second with a
// line in the log.
struct CommandList {
    static std::unique_ptr<Command> CreateS2CCommand(std::int32_t /*type*/) { return nullptr; }
};
std::unique_ptr<Command> DecodeCommand(const Octets& content);

struct player_move : Command {
    player_move() : Command(1) {}
    void marshal(BinaryWriter& bw) const override;

    OmbraEngine::Vector3 pos;
    std::int32_t timestamp = 0; // server time
    std::uint16_t flags = GP_MOVE_NONE;
    std::uint16_t move_dir = 0;
    std::uint16_t use_time = 0; // milliseconds
    std::uint16_t speed = 0;    // 256 for 1
    std::uint8_t move_stamp = 0;
    std::uint16_t face_dir = 0;

protected:
    using Command::Command;
};

struct player_skill_move : player_move {
    player_skill_move() : player_move(116) {}
};

struct cmd_task_notify : Command {
    cmd_task_notify() : Command(22) {}
    void marshal(BinaryWriter& bw) const override;

    std::vector<std::uint8_t> placeholder; // what the quest library has to say
};

} // namespace KORV
