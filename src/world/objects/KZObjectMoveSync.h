#pragma once

#include "engine/SceneNode.h"

#include <limits>

// Reports the moves of the player's own character to the server. It is told of them in every frame, and sends
// a change at once, everything else once in an interval. Positions are local, directions are the codes of
// KZUtility::CompressDirH2.
class KZObjectMoveSync final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    using Vector3 = OmbraEngine::Vector3;
    enum class JumpOp { None, JumpStart, JumpLand };

    static constexpr float usualInterval = 0.4f;
    static inline float syncInterval = usualInterval; // seconds
    static void ClearStaticState() { syncInterval = usualInterval; }

    explicit KZObjectMoveSync(OmbraEngine::SceneNode& node) : m_node(&node) {}

    void SyncMove(bool isMoving, float moveSpeed); // where the node stands
    void SyncMoveEx(bool isMoving, float moveSpeed, JumpOp jumpOp, Vector3 pos, int movedir);
    void ForceSyncMove();        // what it was told last, unless that has just been sent
    void Calibrate(Vector3 pos); // the server knows that it stands there now

private:
    struct Move {
        bool isMoving = false;
        float speed = 0;
        JumpOp jumpOp = JumpOp::None;
        Vector3 pos{};
        std::optional<std::uint16_t> direction{}; // without one: away from the last report
    };
    void sync(const Move& move);
    void report(const Move& move, double time);
    void send(const Move& move, double time, std::uint16_t flags);
    std::uint16_t faceDirection() const;

    Weak<OmbraEngine::SceneNode> m_node;
    bool m_isJumping = false;
    Move m_lastMove, m_lastSync; // that it was told, and that it has sent
    double m_lastSyncTime = std::numeric_limits<float>::lowest();
    std::optional<int> m_lastMoveFrame, m_lastForcedFrame;
};
