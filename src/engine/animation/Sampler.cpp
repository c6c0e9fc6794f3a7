/*
 * Mixes the curves of clips into fields of the components below a root. For each layer, from the
 * lowest up, add() is called for each input and then endLayer(); write() comes once after the last
 * layer. add() binds a clip's curves to targets, one for each field of a component, and gathers
 * weighted sums there; endLayer() folds these into the target's value, and write() sets the
 * fields. Bindings know their targets by index, so whatever removes targets must also drop or
 * renumber the bindings and m_targetsByField.
 */
#include "engine/animation/Sampler.h"

#include "engine/Log.h"
#include "engine/UIListener.h"
#include "util/Restore.h"
#include "util/math/Stored.h"

#include <algorithm>
#include <fmt/format.h>

namespace OmbraEngine {

namespace {

using Floats = std::array<float, 4>;
// Both the neutral start for added turns and the mark by which endLayer() sees that there are
// none.
constexpr Floats noTurn{0, 0, 0, 1};
constexpr float greatestWeight = 1e6f; // keeps the sums finite

[[gnu::always_inline]] inline Quaternion rotationOf(const Floats& floats) {
    return std::bit_cast<Quaternion>(floats).normalized();
}
Floats floatsOf(Quaternion rotation) { return std::bit_cast<Floats>(rotation); }
bool has(unsigned parts, std::size_t part) { return parts >> part & 1; }

// A rotation and its negative are the same, but only one of them can be averaged with `other`.
float sideOf(const Floats& rotation, const Floats& other) {
    return dot(std::bit_cast<Quaternion>(rotation), std::bit_cast<Quaternion>(other)) < 0 ? -1 : 1;
}

// Lerp, with a short way for full cover: nothing is left of what lies below then but its side.
[[gnu::always_inline]] inline Quaternion covered(Quaternion below, Quaternion above, float cover) {
    if (cover < 1) return Quaternion::Lerp(below, above, cover);
    return (dot(below, above) < 0 ? Quaternion{-above.x, -above.y, -above.z, -above.w} : above).normalized();
}

Component* componentOf(const SceneNode& root, const AnimationClip::Curve& curve) {
    const Transform* at = root.transform()->Find(curve.path);
    if (!at) return nullptr;
    // Base types count as well, so a curve for a base type finds a component derived from it. The
    // first component that fits is taken.
    for (const Ref<Component>& component : at->sceneNode()->components())
        for (const TypeInfo* type = &component->type(); type; type = type->base)
            if (type->fullName == curve.type || type->shortName() == curve.type) return component.get();
    return nullptr;
}

std::string faultOf(const SceneNode& root, const AnimationClip& clip, const AnimationClip::Curve& curve,
                    const Component* owner) {
    // The path is looked up again here to tell a missing node from a missing component.
    const char* missing = owner ? "property" : root.transform()->Find(curve.path) ? "component" : "node";
    return fmt::format("{} has a curve for {}.{} at \"{}\", but {} has no such {}", clip.ToString(),
                       curve.type, curve.property, curve.path, root.ToString(), missing);
}

bool allows(std::span<const MixingTransform> only, const Component& component) {
    // An empty list allows everything. An entry without a transform allows nothing, so a list of
    // only such entries shuts out all components.
    return only.empty() ||
           std::ranges::any_of(only, [at = component.transform()](const MixingTransform& one) {
               return one.transform &&
                      (one.withChildren ? at->IsChildOf(one.transform.get()) : one.transform == at);
           });
}

} // namespace

// ---- From curves to fields

std::size_t Sampler::targetOf(Component& owner, const Field& field) {
    // The index is that of the target about to be pushed, and counts only if the key is new. Clips
    // that drive the same field share one target, which is how they come to mix.
    const auto [place, isNew] =
        m_targetsByField.try_emplace({owner.GetInstanceID(), &field}, m_targets.size());
    if (isNew)
        m_targets.push_back({.owner = &owner,
                             .field = &field,
                             .isRotation = field.floats.data() == StoredForm<Quaternion>::floats,
                             .listens = as<UIListener>(&owner) != nullptr});
    return place->second;
}

Sampler::Binding& Sampler::bindingOf(const SceneNode& root, const AnimationClip& clip) {
    // A clip with a new revision doesn't match its old binding and gets another; the old one goes
    // unused, and write() removes it.
    for (Binding& binding : m_bindings)
        if (binding.clipId == clip.GetInstanceID() && binding.revision == clip.revision()) return binding;
    std::map<std::size_t, Track> tracks;
    const AnimationClip::Curve* last = nullptr;
    Component* owner = nullptr;
    for (const AnimationClip::Curve& curve : clip.curves()) {
        if (curve.curve->keys().empty()) continue;
        // Mostly the curves of a component stand together, and it is looked up once.
        if (!last || curve.path != last->path || curve.type != last->type) owner = componentOf(root, curve);
        last = &curve;
        const auto found = owner ? FloatField::find(owner->type(), curve.property) : std::nullopt;
        if (!found) {
            // A clip reports one lost curve, not each of them. The message waits in m_faults until
            // write() logs it.
            if (!std::exchange(clip.hasToldOfLostCurve, true))
                m_faults.push_back(faultOf(root, clip, curve, owner));
            continue;
        }
        const std::size_t target = targetOf(*owner, *found->field);
        // Curves of one field gather in one track: those for floats 0 and 2 make parts 0b101.
        Track& track = tracks[target];
        track.target = target;
        track.curves[found->index] = curve.curve;
        track.parts |= 1u << found->index;
    }
    Binding& binding = m_bindings.emplace_back(Binding{clip.GetInstanceID(), clip.revision(), {}});
    for (auto& [target, track] : tracks) binding.tracks.push_back(std::move(track));
    return binding;
}

// The resting values go too, so the next add() reads the fields as they are by then.
void Sampler::forget() {
    m_bindings.clear();
    m_targets.clear();
    m_targetsByField.clear();
}

// ---- Mixing

Floats Sampler::Track::at(float time, Floats others) const {
    for (std::size_t part = 0; part < 4; ++part)
        if (has(parts, part)) others[part] = curves[part]->Evaluate(time);
    return others;
}

void Sampler::add(const SceneNode& root, const Input& input) {
    // Written this way round, the test turns away NaN as well.
    if (!(input.weight > 0)) return;
    const float weight = std::min(input.weight, greatestWeight);
    Binding& binding = bindingOf(root, input.clip);
    binding.used = true;
    for (const Track& track : binding.tracks) {
        Target& target = m_targets[track.target];
        Component* owner = target.owner.get();
        if (!owner || !allows(input.only, *owner)) continue;
        // The first use since the last write() starts from the resting value. That is read from
        // the field only if the last write() didn't drive it; otherwise the field holds the
        // animation's own result, which would pile up.
        if (!target.driven && !target.inLayer) {
            if (!target.wasDriven) target.field->getFloats(static_cast<Object*>(owner), target.rest.data());
            target.value = target.rest;
        }
        // The first input of a layer clears what an earlier layer or frame has left.
        if (!target.inLayer) {
            target.sum = target.weights = {};
            target.added = target.isRotation ? noTurn : Floats{};
        }
        // The four floats of a rotation mean something only together, so all of them count as
        // driven, and those without a curve come from the resting value.
        const unsigned parts = target.isRotation ? 0b1111 : track.parts;
        const Floats sample = track.at(input.time, target.rest);
        target.inLayer |= parts;
        if (input.additive)
            target.addDifference(sample, track.at(0, target.rest), weight);
        else
            target.blend(sample, parts, weight);
    }
}

// Samples of a rotation are brought to the side of the sum so far; otherwise a rotation and its
// negative would cancel out. The first meets a sum of zeros and keeps its side.
void Sampler::Target::blend(const Floats& sample, unsigned parts, float weight) {
    const Floats mixed = isRotation ? floatsOf(rotationOf(sample)) : sample;
    const float side = isRotation ? sideOf(mixed, sum) : 1;
    for (std::size_t part = 0; part < 4; ++part) {
        if (!has(parts, part)) continue;
        sum[part] += mixed[part] * side * weight;
        weights[part] += weight;
    }
}

void Sampler::Target::addDifference(const Floats& sample, const Floats& first, float weight) {
    if (isRotation) {
        // The turn from the clip's start to the sample, scaled by the weight and put after the
        // turns added before.
        const Quaternion turn = rotationOf(first).inverse() * rotationOf(sample);
        added = floatsOf(rotationOf(added) * Quaternion::Slerp(Quaternion::identity(), turn, weight));
        return;
    }
    // A float without a curve is the resting value in both, and adds 0.
    for (std::size_t part = 0; part < 4; ++part) added[part] += (sample[part] - first[part]) * weight;
}

void Sampler::endLayer(float weight) {
    for (Target& target : m_targets)
        if (target.inLayer) target.endLayer(clamp01(weight));
}

void Sampler::Target::endLayer(float weight) {
    // With a layer weight of 0.5 and clip weights that sum to 0.4, a part that lower layers drive
    // is covered by 0.2, but one that none drives by the full 0.5.
    const auto cover = [&](std::size_t part) { // with no clip below, there is nothing to leave room for
        if (weights[part] == 0) return 0.0f;
        return weight * (has(driven, part) ? std::min(weights[part], 1.0f) : 1);
    };
    if (isRotation) {
        // The sum needs no division by the weights, since rotationOf() brings it to length 1.
        Quaternion rotation = covered(rotationOf(value), rotationOf(sum), cover(0));
        if (added != noTurn)
            rotation = rotation * Quaternion::Slerp(Quaternion::identity(), rotationOf(added), weight);
        value = floatsOf(rotation);
    } else {
        for (std::size_t part = 0; part < 4; ++part) {
            // A value of 2 under a sum of 3 with weights of 0.5 goes towards 6; at a cover of 0.5
            // it becomes 4.
            if (weights[part] > 0)
                value[part] = lerpUnclamped(value[part], sum[part] / weights[part], cover(part));
            value[part] += added[part] * weight;
        }
    }
    // Only now do the parts count as driven, since cover() must see just the layers below.
    // Clearing inLayer lets the next layer start afresh.
    driven |= std::exchange(inLayer, 0);
}

// ---- Writing

// A setter may run scripts, which may do anything to the sampler: so no target is held across one, and only
// the outermost call closes gaps.
void Sampler::write() {
    // Drops the bindings that no add() has used since the last write, and clears the mark on the
    // others.
    std::erase_if(m_bindings, [](Binding& binding) { return !std::exchange(binding.used, false); });
    const bool plays = !m_bindings.empty(), isOutermost = !m_isWriting;
    const Restore writing(m_isWriting, true);
    std::vector<Component*> listeners;
    bool hasLostOwners = false;
    // The size is read anew at each step: a setter may lead to a nested write() that forgets all
    // targets.
    for (std::size_t i = 0; i < m_targets.size(); ++i) {
        Target& target = m_targets[i];
        // Cleared before any setter runs, so what a script adds meanwhile counts for the next
        // write.
        const unsigned driven = std::exchange(target.driven, 0);
        Component* owner = target.owner.get();
        hasLostOwners |= !owner;
        const bool goesOn = std::exchange(target.wasDriven, driven != 0);
        if (!driven || !owner) continue;
        // A component is listed once however many of its fields are driven, and told only after
        // the fields are written.
        if (target.listens && std::ranges::find(listeners, owner) == listeners.end())
            listeners.push_back(owner);
        write(i, driven, goesOn);
    }
    if (!plays)
        forget();
    else if (hasLostOwners && isOutermost)
        forgetDestroyed();
    for (Component* listener : listeners) UIListener::tell(*listener, &UIListener::onAnimated);
    for (const std::string& fault : std::exchange(m_faults, {})) Log::warning(fault);
}

// Their targets go, and so do the clips' bindings to them. The others keep what they know.
void Sampler::forgetDestroyed() {
    const auto isGone = [&](std::size_t target) { return !m_targets[target].owner; };
    // Entries and bindings must go before the targets do, as isGone() looks these up by their old
    // index. A clip that loses its binding is bound anew at its next add().
    std::erase_if(m_targetsByField, [&](const auto& entry) { return isGone(entry.second); });
    std::erase_if(m_bindings, [&](const Binding& binding) {
        return std::ranges::any_of(binding.tracks, isGone, &Track::target);
    });
    std::vector<std::size_t> places; // once the gaps are closed
    std::size_t next = 0;
    // If target 1 of four is gone, the places are 0, 1, 1, 2; nothing refers to the second of them
    // any more.
    for (std::size_t i = 0; i < m_targets.size(); ++i) places.push_back(isGone(i) ? next : next++);
    std::erase_if(m_targets, [](const Target& target) { return !target.owner; });
    for (auto& [field, target] : m_targetsByField) target = places[target];
    for (Binding& binding : m_bindings)
        for (Track& track : binding.tracks) track.target = places[track.target];
}

// The floats that no clip drives stay as they are. Euler angles don't read back as they were written: unless
// somebody else has changed the field, the others come from the last write.
void Sampler::write(std::size_t index, unsigned driven, bool goesOn) {
    Target& target = m_targets[index];
    const Field& field = *target.field;
    Object* owner = target.owner.get();
    Floats floats = target.value;
    // All floats are driven, such as 0b111 of three, so nothing has to be read. Rotations always
    // go this way.
    if (driven == (1u << field.floats.size()) - 1) return field.setFloats(owner, floats.data());

    Floats present{};
    field.getFloats(owner, present.data());
    // An x angle of 100 may read back as 80 with the other angles turned by 180. Mixing those into
    // the next write would make the undriven angles jump.
    if (goesOn && present == target.readBack) present = target.written;
    for (std::size_t part = 0; part < 4; ++part)
        if (!has(driven, part)) floats[part] = present[part];
    // Stored before the setter runs, since `target` may no longer be valid after it.
    target.written = floats;
    field.setFloats(owner, floats.data());
    // The target is looked up again by index, as the setter may have emptied the list or destroyed
    // the owner.
    if (index < m_targets.size() && !owner->destroyed())
        field.getFloats(owner, m_targets[index].readBack.data());
}

} // namespace OmbraEngine
