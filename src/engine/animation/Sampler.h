#pragma once

#include "engine/animation/AnimationClip.h"

#include <array>
#include <map>

namespace OmbraEngine {

// The nodes to which a clip is restricted. Without any it drives all.
struct MixingTransform {
    Weak<Transform> transform;
    bool withChildren;
};

// Mixes clips and writes the result into the components of a branch. Layers come from the lowest up:
//
//     sampler.add(node, walk); sampler.add(node, run); sampler.endLayer();
//     sampler.add(node, wave); sampler.endLayer();
//     sampler.write();
//
// The clips of a layer share their weights, and cover what lies below as far as these add up to 1. An
// additive one adds what differs from its first frame. A clip finds its components when it begins to play.
class Sampler {
public:
    struct Input {
        const AnimationClip& clip;
        float time; // within the clip
        float weight = 1;
        bool additive = false;
        std::span<const MixingTransform> only = {};
    };

    void add(const SceneNode& root, const Input& input);
    void endLayer(float weight = 1);
    void write();
    void forget(); // what it has found

private:
    using Floats = std::array<float, 4>;

    // One field of one component. Its floats are written together.
    struct Target {
        void blend(const Floats& sample, unsigned parts, float weight);
        void addDifference(const Floats& sample, const Floats& first, float weight);
        void endLayer(float weight);

        Weak<Component> owner;
        const Field* field;
        bool isRotation, listens;
        Floats rest{};                    // what it held before the animation began
        Floats value{};                   // after the layers so far
        Floats sum{}, weights{}, added{}; // of this layer
        Floats written{}, readBack{};     // the last time
        unsigned driven = 0, inLayer = 0; // a bit for each float
        bool wasDriven = false;
    };
    struct Track {
        Floats at(float time, Floats others) const;

        std::size_t target;
        std::array<Ref<AnimationCurve>, 4> curves;
        unsigned parts = 0;
    };
    struct Binding {
        std::int32_t clipId;
        std::uint32_t revision;
        std::vector<Track> tracks;
        bool used = false;
    };

    Binding& bindingOf(const SceneNode& root, const AnimationClip& clip);
    std::size_t targetOf(Component& owner, const Field& field);
    void write(std::size_t target, unsigned driven, bool goesOn);
    void forgetDestroyed();

    std::vector<Binding> m_bindings;
    std::vector<Target> m_targets;
    std::map<std::pair<std::int32_t, const Field*>, std::size_t> m_targetsByField;
    std::vector<std::string> m_faults; // to be logged once scripts, which hear the log, may do anything
    bool m_isWriting = false;
};

} // namespace OmbraEngine
