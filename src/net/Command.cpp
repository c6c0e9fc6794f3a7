/*
 * Packs a command as its 16-bit type and the fields that its marshal writes, little end first. In
 * the other direction it reads the type from the received bytes and looks for an object to match.
 */
#include "net/Command.h"

#include "engine/Log.h"

namespace KORV {

void EncodeCommand(const Command& command, Octets& out) {
    BinaryWriter bw;
    bw.Write(command.getCommandType());
    command.marshal(bw);
    // out ends up with just this command: what it held before goes into bw and is dropped with it.
    out.swap(bw.memory());
}

std::unique_ptr<Command> DecodeCommand(const Octets& content) {
    if (content.size() < 2) {
        OmbraEngine::Log::warning("Command decode error, type: 0");
        return nullptr;
    }
    const auto type = BinaryReader(content).Read<std::int16_t>();
    auto command = CommandList::CreateS2CCommand(type);
    if (!command) OmbraEngine::Log::info("Command instance not found, type: " + std::to_string(type));
    return command;
}

void player_move::marshal(BinaryWriter& bw) const {
    for (const float coordinate : {pos.x, pos.y, pos.z}) bw.Write(coordinate);
    bw.Write(timestamp);
    for (const std::uint16_t field : {flags, move_dir, use_time, speed}) bw.Write(field);
    bw.Write(move_stamp);
    // Without face_dir the fields take 12 + 4 + 8 + 1 = 25 bytes, with it 27. The flag, sent
    // earlier, tells the reader which.
    if (flags & GP_MOVE_DIR_DIFF) bw.Write(face_dir);
}

void cmd_task_notify::marshal(BinaryWriter& bw) const {
    bw.Write(static_cast<std::uint32_t>(placeholder.size()));
    bw.WriteBytes({placeholder});
}

} // namespace KORV
