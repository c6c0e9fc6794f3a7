#pragma once

#include "world/behaviours/AnimatedModel.h"
#include "world/objects/KZObjectComponent.h"

#include <deque>

// Plays the moves that the server reports for somebody else. It waits until a few have come, and then goes
// from one to the next in straight lines, up to the one that is a stop: that is a procedure. Meanwhile it
// jumps, turns, and tells the model's animator.
class KZBufferedMoveController {
public:
    using Vector3 = OmbraEngine::Vector3;

    static constexpr float ExtraProcessDelay = 0.1f;
    static constexpr std::size_t mostQueued = 20; // one more, and these are dropped

    float JumpSpeed = 0, Gravity = 0;
    float TurnSpeed = 0, TurnAccelTime = 0.3f; // degrees a second, and how long it takes to slow down

    // What it moves. A bare node has no model, and its jumps have no arc.
    void SetAsKZObj(KZObjectComponent* obj);
    void SetAsSceneNode(OmbraEngine::SceneNode* obj);
    void OnAnimationModelChange();

    // To a local position in `usetime` milliseconds, with GP_MOVE_FLAGs and the codes of two directions.
    void OnMove(Vector3 dest, std::uint32_t flags, int movedir, int usetime, float speed, int facedir);
    void OnTurn(int /*dir*/) {}
    int GetUsetimeInQueue() const;
    bool IsJumping() const { return m_isJumping; }

    bool Tick(float tickTime); // true when a procedure has ended, and nothing waits
    void Release();            // ends everything, and completes the turn

private:
    struct MoveNotify {
        double notifytime;
        Vector3 dest;
        std::uint32_t flags;
        Vector3 movedir, facedir;
        int usetime;
        float speed;
    };
    struct ActiveMove : MoveNotify {
        Vector3 startPos;
        double startTime;
    };

    bool isDue(double time) const;
    void takeNext(double time);
    void start(const MoveNotify& move, double time);
    bool advance(float& left, double time); // true when the move is complete
    void finish(std::uint32_t flags);
    void setJumping(bool isJumping);
    void turn(float tickTime);
    void showMove(const MoveNotify& move);
    void showSpeed(float speed, bool isForward);
    void endProcedure();
    void logMove(std::string_view message) const;

    Weak<OmbraEngine::SceneNode> m_gameObj;
    Weak<KZObjectComponent> m_KZObj;
    AnimatedModel m_model;

    std::deque<MoveNotify> m_moveNotifyQueue;
    std::optional<ActiveMove> m_activeMove;
    std::optional<float> m_processDelay; // none until something has come
    double m_firstNotifyTime = 0;        // of the next procedure
    bool m_isInProcedure = false;

    bool m_isJumping = false;
    float m_verticalSpeed = 0, m_jumpHeight = 0;
    Vector3 m_destTurnDir;
};
