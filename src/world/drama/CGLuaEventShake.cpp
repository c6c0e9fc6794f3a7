/*
 * Swings a node's local position towards random targets around its origin. Shake just notes the
 * node and the time; the first update calls begin, which finds the origin, and the updates then
 * move the node until the time is up. When the event is cut short, putBack restores the origin if
 * holdsNode agrees.
 */
#include "world/drama/CGLuaEventShake.h"

#include "engine/Engine.h"
#include "engine/Random.h"
#include "world/drama/WDrama.h"

using namespace OmbraEngine;

// clang-format off
constexpr EventKind shakeKind{"CGLuaEventShake", {
    {"id", "", "m_id"},
    {"intensity", 0.0f},
    {"frequency", 0.0f},
    {"time", 0.0f, "m_time"},
}};
// clang-format on

constinit TypeInfo CGLuaEventShake::Type{describe<CGLuaEventShake, CGLuaEvent>(shakeKind.name)};

std::span<const Field> CGLuaEventShake::fields() {
    static constexpr Field own[]{
        stored<&CGLuaEventShake::m_IntencityCurve>("m_IntencityCurve"),
        stored<&CGLuaEventShake::m_FrequencyCurve>("m_FrequencyCurve"),
    };
    static const std::vector<Field> all = fieldsOf(shakeKind, own);
    return all;
}

CGLuaEventShake::CGLuaEventShake() : CGLuaEvent(shakeKind) {}

void CGLuaEventShake::Shake(SceneNode* go, float, float, float time) {
    // While m_shaking still knows the former node and its origin.
    putBack();
    m_shaking = Shaking{.node = go, .time = time};
}

void CGLuaEventShake::Reset() {
    CGLuaEvent::Reset();
    putBack();
    m_shaking = Shaking();
}

void CGLuaEventShake::ReleaseResource() {
    putBack();
    CGLuaEvent::ReleaseResource();
}

bool CGLuaEventShake::holdsNode() const {
    return isRunning() && m_shaking.hasBegun && m_shaking.node &&
           m_shaking.node->transform()->localPosition() == m_shaking.place;
}

void CGLuaEventShake::putBack() {
    if (holdsNode()) m_shaking.node->transform()->setLocalPosition(m_shaking.origin);
}

// Another quake of the drama may be shaking the node already.
Vector3 CGLuaEventShake::placeAtRest() const {
    // This event may be among those found, but it doesn't hold the node yet: begin sets hasBegun
    // after this.
    if (drama())
        for (const auto* other : drama()->sceneNode()->GetComponentsInChildren<CGLuaEventShake>())
            if (other->m_shaking.node == m_shaking.node && other->holdsNode()) return other->m_shaking.origin;
    return m_shaking.node->transform()->localPosition();
}

void CGLuaEventShake::begin() {
    // The time given to Shake goes before the stored one.
    m_shaking.time = m_shaking.time.value_or(value<float>("time"));
    if (m_shaking.node) {
        m_shaking.origin = m_shaking.target = placeAtRest();
        refreshTarget();
    }
    m_shaking.hasBegun = true;
    if (*m_shaking.time < 0) Log::error("Shake time is not set");
}

void CGLuaEventShake::refreshTarget() {
    const float done = inverseLerp(0, *m_shaking.time, m_shaking.elapsed);
    const float intensity = m_IntencityCurve ? m_IntencityCurve->Evaluate(done) : 0;
    // At least 0.1, because the interval is divided by it.
    const float frequency = std::fmax(0.1f, m_FrequencyCurve ? m_FrequencyCurve->Evaluate(done) : 0);
    const Vector3 last =
        std::exchange(m_shaking.target, m_shaking.origin + Random::insideUnitSphere() * intensity);
    // The farther the target, the longer the swing: a distance of 0.2, a random value of 0.5 and a
    // frequency of 2 give 0.2 * 1 / 2 = 0.1 seconds.
    m_shaking.refreshInterval = (m_shaking.target - last).length() * (Random::value() + 0.5f) / frequency;
    m_shaking.nextRefreshTime += m_shaking.refreshInterval;
}

void CGLuaEventShake::OnUpdate() {
    if (!m_shaking.hasBegun) begin();
    if (!m_shaking.node) return Finish();
    Transform& shaken = *m_shaking.node->transform();
    const float seconds = Engine::current().time.deltaTime;
    m_shaking.elapsed += seconds;
    // Written as a negation so that a time that is not a number ends it as well.
    if (!(m_shaking.elapsed <= m_shaking.time)) {
        // The damped movement need not have come back by now.
        shaken.setLocalPosition(m_shaking.origin);
        return Finish();
    }
    shaken.setLocalPosition(smoothDamp(shaken.localPosition(), m_shaking.target, m_shaking.velocity,
                                       m_shaking.refreshInterval, seconds));
    // Read back from the node, since holdsNode compares it exactly.
    m_shaking.place = shaken.localPosition();
    if (m_shaking.elapsed > m_shaking.nextRefreshTime) refreshTarget();
}
