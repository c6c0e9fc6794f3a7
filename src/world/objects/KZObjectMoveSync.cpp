/*
 * Turns per-frame move calls into timed commands for the game session. Both sync calls build a
 * Move for sync(), which decides whether anything is due; report() adds the jump flags and send()
 * fills in the command. Directions, durations and the interval are measured from m_lastSync and
 * m_lastSyncTime, while m_lastMove keeps what ForceSyncMove() may still send.
 */
#include "world/objects/KZObjectMoveSync.h"

#include "host/FrameClock.h"
#include "host/KZTimeManager.h"
#include "host/StopGameCleaner.h"
#include "host/log/KZDebug.h"
#include "net/KZGameSession.h"
#include "util/Numbers.h"
#include "world/Facing.h"
#include "world/KZUtility.h"

#include <algorithm>

using namespace OmbraEngine;

constinit TypeInfo KZObjectMoveSync::Type{describe<KZObjectMoveSync, Object>("KZObjectMoveSync")};

namespace {

const bool sendersAreRegistered = StopGameCleaner::Register(KZObjectMoveSync::ClearStaticState);

double previousFrameTime() { return FrameClock::CurTime - FrameClock::DeltaTime; }
std::uint16_t codeOfDirection(Vector3 direction) {
    return KZUtility::CompressDirH2(direction.x, direction.z);
}

} // namespace

void KZObjectMoveSync::SyncMove(bool isMoving, float moveSpeed) {
    sync({isMoving, moveSpeed, JumpOp::None, m_node->transform()->localPosition()});
}

void KZObjectMoveSync::SyncMoveEx(bool isMoving, float moveSpeed, JumpOp jumpOp, Vector3 pos, int movedir) {
    if (jumpOp == JumpOp::JumpStart) m_isJumping = true;
    if (jumpOp == JumpOp::JumpLand) m_isJumping = false;
    sync({isMoving, moveSpeed, jumpOp, pos, std::uint16_t(movedir)});
}

void KZObjectMoveSync::sync(const Move& move) {
    // A start goes out from the last sent place, dated one frame back. send() then marks
    // m_lastSync as moving, so the test below sees no change, and the move itself waits for the
    // interval unless it carries a jump.
    if (move.isMoving && !m_lastSync.isMoving)
        send({.isMoving = true, .pos = m_lastSync.pos}, previousFrameTime(), KORV::GP_MOVE_START_MOVE);
    if (move.jumpOp != JumpOp::None || move.isMoving != m_lastSync.isMoving ||
        FrameClock::CurTime - m_lastSyncTime >= syncInterval)
        report(move, FrameClock::CurTime);
    m_lastMove = move;
    m_lastMoveFrame = FrameClock::FrameCount;
    m_lastForcedFrame.reset();
}

void KZObjectMoveSync::ForceSyncMove() {
    const int frame = FrameClock::FrameCount;
    // A forced report may be dated to the previous frame, which leaves CurTime later than
    // m_lastSyncTime, so the frame number has to stop a second one.
    if (FrameClock::CurTime <= m_lastSyncTime || m_lastForcedFrame == frame) return;
    // While this frame's move has not been told yet, the last one is sent with its own place and
    // time.
    const bool isEarlier = m_lastMoveFrame.value_or(frame) < frame;
    Move move = m_lastMove.isMoving ? Move{true, m_lastMove.speed, m_lastMove.jumpOp} : Move();
    move.pos = isEarlier ? m_lastMove.pos : m_node->transform()->localPosition();
    report(move, isEarlier ? previousFrameTime() : FrameClock::CurTime);
    m_lastForcedFrame = frame;
}

void KZObjectMoveSync::Calibrate(Vector3 pos) {
    m_lastMove.pos = pos;
    // Leaves isMoving false, so the next moving call sends a start from this place.
    m_lastSync = {.pos = pos};
    m_lastSyncTime = FrameClock::CurTime;
}

void KZObjectMoveSync::report(const Move& move, double time) {
    std::uint16_t flags = m_isJumping ? KORV::GP_MOVE_JUMPING : KORV::GP_MOVE_NONE;
    if (move.jumpOp == JumpOp::JumpStart) flags |= KORV::GP_MOVE_STARTJUMP;
    if (move.jumpOp == JumpOp::JumpLand) flags |= KORV::GP_MOVE_JUMPLAND;
    send(move, time, flags);
}

void KZObjectMoveSync::send(const Move& move, double time, std::uint16_t flags) {
    if (debugSwitches.IsClientMove) return;
    KORV::player_move command;
    command.pos = move.pos;
    command.timestamp = KZGameSession::game.GetSeverTimeStampDelta();
    command.face_dir = faceDirection();
    command.move_dir = move.direction.value_or(
        move.pos == m_lastSync.pos ? command.face_dir : codeOfDirection(move.pos - m_lastSync.pos));
    command.flags = flags | (move.isMoving ? KORV::GP_MOVE_WALK : KORV::GP_MOVE_STOP);
    if (std::abs(command.move_dir - command.face_dir) > 3) command.flags |= KORV::GP_MOVE_DIR_DIFF;
    const double milliseconds = (time - m_lastSyncTime) * 1000 - 0.01; // 400.00003 are 400
    // The very first report would span an immense time and is capped at 999. A start dated before
    // a sync in the same frame gives 0.
    command.use_time = toInteger<std::uint16_t>(std::clamp(std::ceil(milliseconds), 0.0, 999.0));
    command.speed = toInteger<std::uint16_t>(move.speed * 256.0 + 0.5);
    command.move_stamp = KZTimeManager::MoveStampSn;
    KZGameSession::Instance()->SendGameData(command);
    // Only now, since the direction and duration above need the previous report.
    m_lastSync = move;
    m_lastSyncTime = time;
}

std::uint16_t KZObjectMoveSync::faceDirection() const {
    return codeOfDirection(Facing::localForward(*m_node->transform()));
}
