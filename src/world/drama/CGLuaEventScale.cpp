/*
 * Brings a node's local scale to a target in step with the countdown that begins at the time key.
 * The scripts hand the node over through Scale, which notes the scale it starts from.
 */
#include "world/drama/CGLuaEventScale.h"

using namespace OmbraEngine;

// clang-format off
constexpr EventKind scaleKind{.name = "CGLuaEventScale", .keys = {
    {"id", ""},
    {"time", 1.0f},
    {"scale", 1.0f},
}, .ends = EventKind::Ends::OnTime, .timeKey = "time"};
// clang-format on

constinit TypeInfo CGLuaEventScale::Type{describe<CGLuaEventScale, CGLuaEvent>(scaleKind.name)};

std::span<const Field> CGLuaEventScale::fields() {
    static const std::vector<Field> all = fieldsOf(scaleKind);
    return all;
}

CGLuaEventScale::CGLuaEventScale() : CGLuaEvent(scaleKind) {}

void CGLuaEventScale::PushDataToLua(lua_State* L) {
    // Thrown while the table is being filled, before the script function is called.
    if (value<std::string>("id").empty())
        throw InvalidOperationException("not set EventScale id," + name().value_or(""));
    CGLuaEvent::PushDataToLua(L);
}

void CGLuaEventScale::Scale(SceneNode* go, float scale, float) {
    if (!isNull(go)) m_scaling = Scaling{go, go->transform()->localScale(), {scale, scale, scale}};
}

void CGLuaEventScale::Reset() {
    CGLuaEvent::Reset();
    m_scaling = Scaling();
}

void CGLuaEventScale::OnUpdate() {
    const bool isOver = countDown();
    // With a time of 2 and 0.5 seconds left, done is 1.5 / 2 = 0.75. The last update takes exactly
    // 1, so a time of 0 is never divided by.
    const float time = value<float>("time"), done = isOver ? 1 : (time - secondsLeft()) / time;
    if (m_scaling.node) m_scaling.node->transform()->setLocalScale(lerp(m_scaling.from, m_scaling.to, done));
    if (isOver) Finish();
}
