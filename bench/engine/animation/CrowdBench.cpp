/*
 * Measures what a frame costs when 200 copies of a 60-bone skeleton play looping clips, with a
 * bare evaluation loop as the lower bound. Crowd builds the two clips and one skeleton,
 * instantiates the copies, starts them at different points of the loop and steps the engine a few
 * times. The first two benchmarks then step that engine, one of them changing the clip before each
 * step, while bareLoop only borrows the walk clip and never steps a frame itself.
 */
#include "engine/Engine.h"
#include "engine/animation/Animation.h"

#include <benchmark/benchmark.h>

#include <cmath>

using namespace OmbraEngine;

namespace {

constexpr int characters = 200, bones = 60;

// Moves and turns every bone, with twelve keys a second.
Ref<AnimationClip> clipOf(const std::vector<std::string>& paths, float pace) {
    const auto clip = make<AnimationClip>();
    clip->wrapMode = WrapMode::Loop;
    for (std::size_t bone = 0; bone < paths.size(); ++bone) {
        std::array<std::vector<Keyframe>, 7> keys;
        // Thirteen keys bound twelve intervals, so the first lies at 0 and the last at exactly 1
        // second. play and bareLoop count on that length.
        for (int key = 0; key <= 12; ++key) {
            const float time = float(key) / 12, wave = std::sin(pace * time + float(bone));
            const Quaternion turn = Quaternion::Euler(60 * wave, 40 * wave * wave, 20 * wave);
            // In the order of the property names below; bareLoop reads parts 3 to 6 as the
            // rotation again.
            const float values[]{wave, 1, -wave, turn.x, turn.y, turn.z, turn.w};
            for (std::size_t i = 0; i < keys.size(); ++i) keys[i].push_back({time, values[i]});
        }
        constexpr const char* properties[]{"localPosition.x", "localPosition.y", "localPosition.z",
                                           "localRotation.x", "localRotation.y", "localRotation.z",
                                           "localRotation.w"};
        for (std::size_t i = 0; i < keys.size(); ++i)
            clip->SetCurve(paths[bone], &Transform::Type, properties[i],
                           make<AnimationCurve>(std::move(keys[i])).get());
    }
    return clip;
}

struct Crowd {
    Crowd() {
        std::vector<SceneNode*> nodes{SceneNode::Create("bone 0")};
        std::vector<std::string> paths{""};
        for (std::size_t i = 1; i < bones; ++i) {
            // Integer division gives an earlier index, so the parent already exists: 1 hangs from
            // 0, 2 from 1, 3 and 4 from 2. The deepest way is 59, 39, 26, 17, 11, 7, 4, 2, 1, 0.
            const std::size_t above = i * 2 / 3; // up to nine joints from the root
            const std::string name = "bone " + std::to_string(i);
            nodes.push_back(SceneNode::Create(name, nodes[above]->transform()));
            // Paths leave out the root's name: bone 3 becomes "bone 1/bone 2/bone 3".
            paths.push_back(above ? paths[above] + "/" + name : name);
        }
        walk = clipOf(paths, 2);
        cast = clipOf(paths, 5);
        Animation& first = *nodes[0]->AddComponent<Animation>();
        // Added before the copies are made, because play looks the clips up by name on each copy.
        first.AddClip(walk.get(), "walk");
        first.AddClip(cast.get(), "cast");
        for (int i = 0; i < characters; ++i) {
            SceneNode* node = as<SceneNode>(EngineObject::Instantiate(nodes[0]));
            animations.push_back(node->GetComponent<Animation>());
        }
        play("walk");
        for (int i = 0; i < 3; ++i) frame();
    }
    void play(std::string_view name) {
        for (std::size_t i = 0; i < animations.size(); ++i) {
            animations[i]->Play(name);
            // Spreads the characters evenly over the one-second loop: number 50 starts at 0.25.
            // Set after Play, so that the start of the clip does not decide the time.
            animations[i]->State(name)->time = double(i) / characters;
        }
    }
    void frame() { engine.Step(1.0f / 60); }

    // Declared first, so it exists before the constructor makes nodes and is destroyed after the
    // clip references.
    Engine engine;
    Ref<AnimationClip> walk, cast;
    std::vector<Animation*> animations;
};

// 200 characters of 60 bones, each of which has seven curves.
void crowdFrame(benchmark::State& state) {
    Crowd crowd;
    for (auto _ : state) crowd.frame();
}

// All of them begin another clip in the same frame.
void crowdChangesClips(benchmark::State& state) {
    Crowd crowd;
    bool walks = true;
    for (auto _ : state) {
        // The crowd already walks, so the first pass flips to cast and each pass really changes
        // the clip.
        crowd.play((walks = !walks) ? "walk" : "cast");
        crowd.frame();
    }
}

// The least that such a frame could cost: to evaluate the same curves, and to normalise each rotation once.
void bareLoop(benchmark::State& state) {
    const Crowd crowd;
    float time = 0;
    for (auto _ : state) {
        time = std::fmod(time + 1.0f / 60, 1.0f);
        for (int i = 0; i < characters; ++i) {
            const std::vector<AnimationClip::Curve>& curves = crowd.walk->curves();
            // The same offset per character as in play, wrapped into the clip's single second.
            const float at = std::fmod(time + float(i) / characters, 1.0f);
            // Relies on clipOf having set seven curves for each bone, one bone after the other.
            for (std::size_t first = 0; first < curves.size(); first += 7) {
                std::array<float, 7> values;
                for (std::size_t part = 0; part < 7; ++part)
                    values[part] = curves[first + part].curve->Evaluate(at);
                const Quaternion turn = Quaternion{values[3], values[4], values[5], values[6]}.normalized();
                benchmark::DoNotOptimize(values);
                benchmark::DoNotOptimize(turn);
            }
        }
    }
}

BENCHMARK(crowdFrame)->Unit(benchmark::kMillisecond);
BENCHMARK(crowdChangesClips)->Unit(benchmark::kMillisecond);
BENCHMARK(bareLoop)->Unit(benchmark::kMillisecond);

} // namespace
