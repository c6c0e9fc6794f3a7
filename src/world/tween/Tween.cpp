/*
 * Moves, turns, scales and colours nodes over time. start() checks the options and puts a glide
 * into the node's one Tween component. Update() then advances the glides by number, and advance()
 * eases the time, places the node and sends the messages. Handlers may change the list or destroy
 * the component in the middle of this, so a glide is looked up again by its number after a
 * message. The numbers have to rise along the list.
 */
#include "world/tween/Tween.h"

#include "engine/Engine.h"
#include "engine/rendering/Renderer.h"
#include "ui/graphics/Graphic.h"
#include "util/object/Box.h"

#include <algorithm>
#include <bit>
#include <fmt/format.h>

using namespace OmbraEngine;

namespace {

using Kind = Tween::Kind;
using Value = Tween::Value;

// ---- What glides

Material* ownMaterialOf(const SceneNode& node) {
    // Asks for the shared material first, so that a renderer without one gives null here.
    Renderer* renderer = node.GetComponent<Renderer>();
    return renderer && !isNull(renderer->sharedMaterial()) ? renderer->material() : nullptr;
}

Color colorOf(const SceneNode& node) {
    if (const auto* graphic = node.GetComponent<UI::Graphic>()) return graphic->color();
    if (const Material* material = ownMaterialOf(node)) return material->color();
    throw InvalidOperationException(node.ToString() +
                                    " has no Graphic and no material, and so no colour to tween");
}

// Needs a node with a Graphic or a material. place() calls colorOf() first, which throws for
// others.
void paint(const SceneNode& node, Color color) {
    if (auto* graphic = node.GetComponent<UI::Graphic>()) return graphic->setColor(color);
    ownMaterialOf(node)->setColor(color);
}

// The type of the value given here is also the one that start() demands of the target. Rotate and
// Look share the default; start() doesn't ask for Value.
Value standing(const SceneNode& node, Kind kind) {
    switch (kind) {
    case Kind::Color:
        return colorOf(node);
    case Kind::Fade:
        return colorOf(node).a;
    case Kind::Move:
        return node.transform()->position();
    case Kind::Scale:
        return node.transform()->localScale();
    default:
        return node.transform()->eulerAngles();
    }
}

// A point at the node's own position gives no direction, so the node keeps its angles.
Vector3 anglesTowards(const Transform& eye, Vector3 point) {
    const Vector3 direction = point - eye.position();
    return dot(direction, direction) > 0 ? Quaternion::LookRotation(direction).eulerAngles()
                                         : eye.eulerAngles();
}

// The short way, and on beyond both ends for the curves that overshoot.
Quaternion turned(Quaternion from, Quaternion to, float share) {
    // Returns the target itself, so that no rounding is left at the end.
    if (share == 1) return to;
    const Quaternion turn = to * from.inverse();
    // A quaternion and its negative are the same rotation. Turning the axis round when w is
    // negative picks the one of at most 180 degrees.
    const Vector3 axis = Vector3{turn.x, turn.y, turn.z} * (turn.w < 0 ? -1.0f : 1.0f);
    // Nearly equal rotations have no usable axis. Written with a negation, so that a NaN length
    // ends here too.
    if (!(axis.length() > 1e-6f)) return from;
    return Quaternion::AngleAxis(Quaternion::Angle(from, to) * share, axis / axis.length()) * from;
}

// Puts the node that far along the way, and gives the value there.
Value place(const SceneNode& node, Kind kind, const Value& from, const Value& to, float share) {
    if (kind == Kind::Rotate || kind == Kind::Look) {
        // Goes through quaternions, as Euler angles taken one by one could go the long way: from
        // 350 to 10 degrees this turns by 20, not by 340.
        const Quaternion rotation =
            turned(Quaternion::Euler(get<Vector3>(from)), Quaternion::Euler(get<Vector3>(to)), share);
        node.transform()->setRotation(rotation);
        // Angles read back from a rotation may be written differently, 370 as 10, so the end gives
        // the target as it was set.
        return share == 1 ? to : rotation.eulerAngles();
    }
    // Both ends hold the same type, which start() has checked; otherwise get would throw.
    const Value value =
        std::visit([&]<class V>(V first) { return Value(lerpUnclamped(first, get<V>(to), share)); }, from);
    if (kind == Kind::Move) node.transform()->setPosition(get<Vector3>(value));
    if (kind == Kind::Scale) node.transform()->setLocalScale(get<Vector3>(value));
    if (kind == Kind::Color || kind == Kind::Fade) {
        // Read anew in each frame, so a fade keeps the red, green and blue that something else has
        // set meanwhile.
        const Color now = colorOf(node);
        paint(node, kind == Kind::Color ? get<Color>(value) : Color{now.r, now.g, now.b, get<float>(value)});
    }
    return value;
}

void checkValue(std::string_view option, const Value& value, const Value& example) {
    // In the order of the alternatives of Tween::Value, since its index picks the words.
    constexpr std::string_view types[]{"a number", "a Vector3", "a Vector4", "a Color"};
    if (value.index() != example.index())
        throw ArgumentException(fmt::format("the tween's '{}' must be {}", option, types[example.index()]));
    // Looks at a value as an array of floats, so one check serves a number, a vector and a colour:
    // a Vector3 becomes three.
    const auto isFinite = []<class V>(V floats) {
        return std::ranges::all_of(std::bit_cast<std::array<float, sizeof(V) / sizeof(float)>>(floats),
                                   [](float one) { return std::isfinite(one); });
    };
    if (!std::visit(isFinite, value))
        throw ArgumentException(fmt::format("the tween's '{}' is NaN or infinite", option));
}

template <class Act> void eachTween(Act act) {
    for (EngineObject* found : EngineObject::FindObjectsOfTypeAll(&Tween::Type))
        act(static_cast<Tween&>(*found));
}

} // namespace

constinit TypeInfo Tween::Type{describe<Tween, ScriptBehaviour, EndsWithEffect>("Tween")};

Kind Tween::kindNamed(std::string_view name) {
    constexpr std::array<std::string_view, 7> names{"Color", "Move", "Rotate", "Scale",
                                                    "Fade",  "Look", "Value"};
    const auto found = std::ranges::find(names, name);
    if (found == names.end()) throw ArgumentException(fmt::format("'{}' is no kind of tween", name));
    // The place in the list is the value of the enum, so both have to keep the same order.
    return Kind(found - names.begin());
}

// ---- Starting and stopping

void Tween::start(SceneNode* node, Kind kind, Options options) {
    if (isNull(node)) throw ArgumentNullException("node");
    // Such a tween would never end, as no elapsed time compares as greater than or equal to NaN.
    if (std::isnan(options.duration)) throw ArgumentException("the tween's 'duration' is NaN");
    if (kind == Kind::Value && !options.from) throw ArgumentException("a Value tween needs 'from'");
    // Serves twice: as the example for the types of the options, and as the start when `from`
    // isn't given. The component is added after the checks, so a start that throws leaves none
    // behind.
    const Value now = kind == Kind::Value ? *options.from : standing(*node, kind);
    checkValue("target", options.target, now);
    if (options.from) checkValue("from", *options.from, now);
    if (kind == Kind::Look) {
        // The point becomes angles once, at the start. If the node moves meanwhile, its aim isn't
        // corrected.
        options.target = anglesTowards(*node->transform(), get<Vector3>(options.target));
        if (options.from) options.from = anglesTowards(*node->transform(), get<Vector3>(*options.from));
    }
    options.from = options.from.value_or(now);

    Run& run = node->getOrAddComponent<Tween>()->m_run;
    // The old glide of this kind goes without a message. The new one is put at the end with the
    // highest number, which keeps the list sorted for Update().
    std::erase_if(run.glides, [&](const Glide& glide) { return glide.kind == kind; });
    run.glides.push_back({kind, std::move(options), 0, ++run.started});
}

void Tween::Stop() {
    eachTween([](Tween& tween) { tween.drop(std::nullopt); });
}

void Tween::Stop(Kind kind) {
    eachTween([&](Tween& tween) { tween.drop(kind); });
}

void Tween::Stop(SceneNode* node) {
    if (isNull(node)) return;
    for (Tween* tween : node->GetComponents<Tween>()) tween->drop(std::nullopt);
}

void Tween::drop(std::optional<Kind> kind) {
    // Without a kind, each glide is compared with its own kind, and so all go.
    std::erase_if(m_run.glides, [&](const Glide& glide) { return glide.kind == kind.value_or(glide.kind); });
    // This may destroy the component, so callers don't touch its members afterwards without asking
    // glideNumbered().
    if (m_run.glides.empty()) DestroyImmediate(this);
}

// ---- The frame

Tween::Glide* Tween::glideNumbered(std::uint64_t number) {
    // A number stays good when the vector moves or shrinks, which a pointer doesn't. A glide that
    // has been replaced isn't found, as its successor has another number.
    const auto found = std::ranges::find(m_run.glides, number, &Glide::number);
    return destroyed() || found == m_run.glides.end() ? nullptr : &*found;
}

// Those that a message starts wait for the next frame.
void Tween::Update() {
    const float seconds = Engine::current().time.deltaTime;
    // Holds no iterator over a message, just the last number done. With glides 3 and 5, one
    // started by 3's message gets 6, which is above `last` = 5 and ends the loop.
    for (std::uint64_t done = 0, last = m_run.started; isActiveAndEnabled();) {
        const auto next = std::ranges::upper_bound(m_run.glides, done, {}, &Glide::number);
        if (next == m_run.glides.end() || next->number > last) break;
        const Kind kind = next->kind;
        done = next->number;
        try {
            advance(done, seconds);
        } catch (const std::exception& failure) { // it would fail in every frame
            Log::exception(failure, "Tween");
            // The handler that threw may have stopped or replaced the glide already; its successor
            // of the same kind must not be dropped for it.
            if (glideNumbered(done)) drop(kind);
        }
    }
    if (m_run.glides.empty()) DestroyImmediate(this);
}

// Whoever hears of the new value may stop the tween, replace it, or destroy the node.
void Tween::advance(std::uint64_t number, float seconds) {
    Glide* glide = glideNumbered(number);
    SceneNode& node = *sceneNode();
    glide->elapsed += seconds;
    // Decided before the division below, so a duration of 0 never divides.
    const bool isOver = glide->elapsed >= glide->options.duration;
    const float share = ease(glide->options.ease, isOver ? 1 : glide->elapsed / glide->options.duration);
    const Value value = place(node, glide->kind, *glide->options.from, Value(glide->options.target), share);

    if ((glide = glideNumbered(number)) && !glide->options.onUpdate.empty()) {
        const Ref<Object> boxed =
            std::visit([]<class V>(V one) { return Ref<Object>(make<Box<V>>(one)); }, value);
        // Sends a copy of the name, since the handler may free the glide that holds it.
        node.SendMessage(std::string(glide->options.onUpdate), boxed.get());
    }
    if (!isOver || !(glide = glideNumbered(number))) return;
    // The name is taken out before drop() erases the glide. The drop comes before the message, so
    // that a handler can start the next tween of this kind without losing it. From there on only
    // the node is used, as the component may be gone.
    const std::string onFinish = std::move(glide->options.onFinish);
    drop(glide->kind);
    if (!onFinish.empty()) node.SendMessage(onFinish);
}
