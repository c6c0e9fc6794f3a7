#pragma once

#include "effects/EndsWithEffect.h"
#include "engine/ScriptBehaviour.h"
#include "world/tween/EaseType.h"

#include <variant>

// Lets something of its node glide to a target, in game time. It comes with the node's first tween, and goes
// with the last. A node has one tween of each kind: one that is replaced or stopped stays where it is, and
// sends nothing.
class Tween final : public OmbraEngine::ScriptBehaviour, public EndsWithEffect {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    using SceneNode = OmbraEngine::SceneNode;

    enum class Kind {
        Color,  // of the node's Graphic, else of its renderer's own material
        Move,   // in the world
        Rotate, // to Euler angles in the world, the short way
        Scale,
        Fade, // the alpha of that colour
        Look, // at a point
        Value // changes nothing: it is there for its messages
    };
    static Kind kindNamed(std::string_view name); // throws when there is none

    using Value = std::variant<float, OmbraEngine::Vector3, OmbraEngine::Vector4, OmbraEngine::Color>;
    struct Options {
        Value target;
        float duration = 0;             // with 0 or less it ends in the next update
        std::optional<Value> from = {}; // else where it stands
        EaseType ease = EaseType::linear;
        std::string onUpdate = {}, onFinish = {}; // messages for the node; the first carries the value
    };

    // What doesn't suit the kind or the node is an exception, and changes nothing.
    static void start(SceneNode* node, Kind kind, Options options);

    static void Stop();
    static void Stop(Kind kind);
    static void Stop(SceneNode* node); // null changes nothing

    void Update() override;
    void endWithEffect() override { drop(std::nullopt); }

private:
    struct Glide {
        Kind kind;
        Options options; // with `from`; of a turn, both ends are Euler angles
        float elapsed = 0;
        std::uint64_t number = 0;
    };
    struct Run {
        std::vector<Glide> glides;
        std::uint64_t started = 0;
    };

    Glide* glideNumbered(std::uint64_t number);
    void advance(std::uint64_t number, float seconds);
    void drop(std::optional<Kind> kind); // none: all

    NotCopied<Run> m_run;
};
