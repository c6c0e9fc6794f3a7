/*
 * Queues the moves that come in through OnMove and plays them against the frame clock. Tick spends
 * a frame's time on them: isDue holds back a new procedure, takeNext makes the next move active,
 * advance carries the body along it, and finish starts or lands a jump. Turning follows, and a
 * stop leads to endProcedure. A move is taken out of the queue or of m_activeMove before finish is
 * called, since that can lead back into Release.
 */
#include "world/behaviours/KZBufferedMoveController.h"

#include "engine/Engine.h"
#include "host/FrameClock.h"
#include "net/Command.h"
#include "util/math/Angles.h"
#include "world/Facing.h"
#include "world/KZUtility.h"
#include "world/behaviours/LocalGround.h"

#include <fmt/format.h>

using namespace OmbraEngine;

// The start and the end of a jump call a script, which may release the controller and so empty the queue, or
// destroy what it moves.

void KZBufferedMoveController::SetAsKZObj(KZObjectComponent* obj) {
    m_KZObj = obj;
    m_gameObj = m_KZObj ? m_KZObj->sceneNode() : nullptr;
    OnAnimationModelChange();
}

void KZBufferedMoveController::SetAsSceneNode(SceneNode* obj) {
    // Has to come first, because it clears the node as well as the object and the model.
    SetAsKZObj(nullptr);
    m_gameObj = obj;
}

void KZBufferedMoveController::OnAnimationModelChange() {
    // The old model's part is switched off while it is still known; the next line replaces it.
    if (m_model.enhance) m_model.enhance->setFunctionEnabled(false);
    m_model = AnimatedModel::of(m_KZObj.get());
}

// ---- The queue

void KZBufferedMoveController::OnMove(Vector3 dest, std::uint32_t flags, int movedir, int usetime,
                                      float speed, int facedir) {
    if (!m_gameObj) return;
    if (!isFinite(dest) || !std::isfinite(speed))
        return Log::warning(fmt::format("a move to {} at speed {} is ignored", dest.ToString(), speed));
    // The delay is empty only before the first move and after Release, so later moves don't change
    // it or restart the wait.
    if (!m_processDelay) { // a player's moves begin with a start, and the next one is an interval away
        const bool isPlayer = flags & KORV::GP_MOVE_START_MOVE;
        if (isPlayer) usetime = 0;
        m_processDelay = ExtraProcessDelay + (isPlayer ? KZObjectMoveSync::syncInterval : 0);
        m_firstNotifyTime = FrameClock::CurTime;
    }
    const bool isFull = m_moveNotifyQueue.size() >= mostQueued;
    // With 20 waiting, the next move drops them all and is then the only one queued.
    if (isFull) m_moveNotifyQueue.clear();
    const Vector3 heading = KZUtility::DecompressDirH2(std::uint16_t(movedir));
    const Vector3 facing =
        flags & KORV::GP_MOVE_DIR_DIFF ? KZUtility::DecompressDirH2(std::uint16_t(facedir)) : heading;
    m_moveNotifyQueue.push_back({FrameClock::CurTime, dest, flags, heading, facing, usetime, speed});
    if (isFull) logMove("too many move notify, discard");
}

int KZBufferedMoveController::GetUsetimeInQueue() const {
    // Summed in 64 bits, so that large times don't overflow on the way.
    std::int64_t sum = 0;
    for (const MoveNotify& move : m_moveNotifyQueue) sum += move.usetime;
    return int(sum);
}

bool KZBufferedMoveController::isDue(double time) const {
    // Within a procedure the next move is due at once; the delay counts only before the first.
    return m_isInProcedure || (m_processDelay && time - m_firstNotifyTime >= *m_processDelay);
}

void KZBufferedMoveController::takeNext(double time) {
    // A start move is finished on the spot and never becomes active, so the loop goes on to the
    // one behind it. The node is tested each round because finish may have destroyed it.
    while (m_gameObj && !m_activeMove && !m_moveNotifyQueue.empty()) {
        const MoveNotify move = m_moveNotifyQueue.front();
        m_moveNotifyQueue.pop_front();
        if (move.flags & KORV::GP_MOVE_START_MOVE)
            finish(move.flags);
        else
            start(move, time);
    }
}

// ---- The frame

bool KZBufferedMoveController::Tick(float tickTime) {
    bool hasStopped = false;
    for (float left = tickTime;;) {
        // The moment in the frame from which time is still unspent: with 0.04 seconds left it is
        // 0.04 before CurTime.
        const double time = FrameClock::CurTime - left;
        if (isDue(time)) takeNext(time);
        if (!m_gameObj) return false;
        if (!m_activeMove) {
            // The procedure stays open when the queue runs dry, so a late move starts without a
            // new delay.
            if (m_isInProcedure) logMove("avatar move lag");
            break;
        }
        if (!advance(left, time)) break;
        const std::uint32_t flags = std::exchange(m_activeMove, {})->flags;
        finish(flags);
        hasStopped = flags & KORV::GP_MOVE_STOP;
        // Returns without endProcedure; KZAvatarMoveBehavior gets there through Release when it is
        // removed.
        if (hasStopped && m_moveNotifyQueue.empty()) return true;
        // Time left after a stop isn't spent on the next procedure.
        if (hasStopped || !(left > 0)) break;
    }
    // Comes before endProcedure, which clears the flag tested here.
    if (m_isInProcedure && m_gameObj) turn(tickTime);
    if (hasStopped) endProcedure();
    if (!m_isJumping && m_KZObj) m_KZObj->AdjustDirectionBySupportPlane();
    return false;
}

void KZBufferedMoveController::start(const MoveNotify& move, double time) {
    if (!std::exchange(m_isInProcedure, true) && m_model.enhance) m_model.enhance->Enable();
    // Starts from where the body is now, not from the last destination, so the path has no jump in
    // it.
    m_activeMove = ActiveMove{move, m_gameObj->transform()->localPosition(), time};
    m_destTurnDir = move.facedir;
    showMove(move);
}

// What the move doesn't need of the time stays in `left`.
bool KZBufferedMoveController::advance(float& left, double time) {
    const ActiveMove& move = *m_activeMove;
    Transform& body = *m_gameObj->transform();
    const float available = std::exchange(left, 0.0f);
    if (move.usetime <= 0) {
        body.setLocalPosition({move.dest.x, m_isJumping ? m_jumpHeight : move.dest.y, move.dest.z});
        return true;
    }

    const double duration = move.usetime / 1000.0, elapsed = available + (time - move.startTime);
    // A move of 200 ms that began 0.18 seconds before `time`, with 0.05 available, has 0.23
    // elapsed: it is complete and 0.03 goes back to Tick.
    left = float(std::fmax(elapsed - duration, 0));
    Vector3 position = lerp(move.startPos, move.dest, float(elapsed / duration));
    if (m_isJumping && m_KZObj && m_KZObj->moveStyle() != KZObjectMoveStyle::InSky) {
        // Only the time this move used lifts the body, since the next move accounts for the rest.
        const float used = std::fmax(available - left, 0.0f), rise = used * m_verticalSpeed;
        const LocalGround::Arc arc =
            LocalGround::jumped(*m_KZObj, {position.x, m_jumpHeight, position.z}, rise, m_verticalSpeed > 0);
        position = arc.position;
        // The rise uses the speed from before gravity: at speed 5, gravity 10 and 0.1 seconds it
        // is 0.5, and the speed becomes 4.
        m_jumpHeight += rise;
        m_verticalSpeed = arc.hasLanded ? 0 : m_verticalSpeed - used * Gravity;
    }
    body.setLocalPosition(position);
    return elapsed >= duration;
}

void KZBufferedMoveController::finish(std::uint32_t flags) {
    // Landing wins if both flags are set.
    if (flags & KORV::GP_MOVE_JUMPLAND) {
        setJumping(false);
    } else if (flags & KORV::GP_MOVE_STARTJUMP) {
        // Read before setJumping, whose script may destroy the node.
        m_jumpHeight = m_gameObj->transform()->localPosition().y;
        setJumping(true);
    }
}

void KZBufferedMoveController::setJumping(bool isJumping) {
    m_verticalSpeed = isJumping ? JumpSpeed : 0;
    const bool wasJumping = std::exchange(m_isJumping, isJumping);
    m_model.setBool("isJumping", isJumping);
    // The script is called last and only on a change. m_isJumping is already up to date, so a
    // Release from inside doesn't report the landing again.
    if (wasJumping != isJumping && m_KZObj) m_KZObj->OnJumpingChang(isJumping);
}

void KZBufferedMoveController::turn(float tickTime) {
    Transform& body = *m_gameObj->transform();
    const Vector3 ahead = Facing::level(Facing::localForward(body));
    // The angle over the speed is the time the turn needs: 90 degrees at 180 a second take 0.5
    // seconds.
    if (const float angle = angleBetween(ahead, m_destTurnDir); angle > 0)
        Facing::turnLocally(
            body, KZUtility::SmoothLerpDir(ahead, m_destTurnDir, tickTime, angle / TurnSpeed, TurnAccelTime));
}

// ---- The model

void KZBufferedMoveController::showMove(const MoveNotify& move) {
    // From 100 degrees on, the move counts as walking backwards. Its direction is then flipped for
    // the angle aside: moving 170 degrees off the facing leaves 10.
    const bool isForward = angleBetween(move.movedir, move.facedir) < 100;
    if (m_model.enhance) {
        const auto heading = [](Vector3 way) { return toDegrees(std::atan2(way.z, way.x)); };
        const float aside =
            deltaAngle(heading(isForward ? move.movedir : -move.movedir), heading(move.facedir));
        m_model.enhance->SetDestFaceAngle(aside, !(move.flags & KORV::GP_MOVE_DIR_DIFF));
    }
    showSpeed(move.speed, isForward);
}

void KZBufferedMoveController::showSpeed(float speed, bool isForward) {
    // Walking backwards is told to the settings as a negative speed.
    if (m_model.config) m_model.config->SetupAnimationSpeed(isForward ? speed : -speed);
    m_model.setBool("isMoving", speed > 0);
}

// ---- The end

void KZBufferedMoveController::endProcedure() {
    logMove("End move");
    if (m_isJumping) setJumping(false);
    if (m_model.enhance) m_model.enhance->setFunctionEnabled(false);
    showSpeed(0, true);
    m_activeMove.reset();
    m_isInProcedure = false;
    // A move that already waits has its delay counted from its own arrival, not from this end.
    m_firstNotifyTime = m_moveNotifyQueue.empty() ? 0 : m_moveNotifyQueue.front().notifytime;
}

void KZBufferedMoveController::Release() {
    endProcedure();
    m_moveNotifyQueue.clear();
    // The next OnMove works out the delay afresh.
    m_processDelay.reset();
    // Both must be set again before another jump has an arc.
    JumpSpeed = Gravity = 0;
    // Tested here because the script that endProcedure can call may have destroyed the node.
    if (m_gameObj) Facing::turnLocally(*m_gameObj->transform(), m_destTurnDir);
}

void KZBufferedMoveController::logMove(std::string_view message) const {
    if (!m_KZObj || !m_KZObj->LogMove) return;
    Log::warning(fmt::format("#{}({}) {}", FrameClock::FrameCount,
                             float(Engine::current().time.realtimeSinceStartup()), message));
}
