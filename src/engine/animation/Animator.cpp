/*
 * Drives the state machines of a controller, one for each layer, and writes their poses to the
 * node. Questions and changes reach the parameters and machines in m_run through run(), which
 * first starts anew if the controller or the node's activity calls for it. step() does the work of
 * a frame: the machines advance, their callbacks and events go into the notices, and the poses are
 * written before any of these is delivered.
 */
#include "engine/animation/Animator.h"

#include "engine/Log.h"
#include "engine/Time.h"
#include "util/Numbers.h"
#include "util/object/Field.h"

#include <fmt/format.h>

namespace OmbraEngine {

constinit TypeInfo Animator::Type{describe<Animator, Behaviour>("OmbraEngine.Animator")};

std::span<const Field> Animator::fields() {
    static constexpr Field all[]{
        stored<&Animator::controller>("controller"),           stored<&Animator::speed>("speed"),
        stored<&Animator::updateMode>("updateMode"),           stored<&Animator::avatar>("avatar"),
        stored<&Animator::applyRootMotion>("applyRootMotion"), stored<&Animator::cullingMode>("cullingMode"),
    };
    return all;
}

// ---- Starting and ending

Animator::Run& Animator::run() {
    const AnimatorController* data = controller ? controller->machines() : nullptr;
    // The data is compared as well, in case the same controller gives other machines than before,
    // or none. A run that is over stays readable while the node is inactive, and is replaced only
    // once that is active again.
    if (m_run.controller != controller || m_run.data.get() != data || (m_run.isOver && loadedAndActive()))
        Rebind();
    return m_run;
}

// Works on the members directly and never through run(), which calls it. Without data it leaves no
// machines, so layerCount() is 0 and any layer asked for is missing.
void Animator::Rebind() {
    m_run.machines.clear();
    m_run.values = AnimatorValues();
    m_run.controller = controller;
    m_run.data = controller ? controller->machines() : nullptr;
    m_run.isOver = false;
    m_sampler.forget();
    if (!m_run.data) return;
    m_run.values = AnimatorValues(m_run.data->parameters);
    for (const AnimatorLayer& layer : m_run.data->layers) m_run.machines.emplace_back(layer, *controller);
}

bool Animator::isInitialized() const {
    return controller && controller->machines() && (m_run.wasActive || loadedAndActive());
}

void Animator::OnDisable() {
    AnimationPlayer::OnDisable();
    if (loadedAndActive()) return;
    // A run that is still over at this point belongs to the active time before this one. Without
    // the Rebind() the neighbours would read its old state in their OnDisable.
    if (m_run.isOver) Rebind(); // nobody asked while it was active
    m_run.isOver = true;
}

void Animator::letGo() {
    controller = nullptr;
    avatar = nullptr;
    // With the controller gone this empties the run too, which holds its own references to the
    // controller and its data.
    Rebind();
}

void Animator::warnOf(std::string_view missing) const {
    if (!logWarnings) return;
    // A destroyed controller tests as null while get() still gives its pointer; that tells the
    // last two cases apart.
    const char* reason = controller         ? ""
                         : controller.get() ? ": its controller was destroyed, as by the release of a bundle"
                                            : ": it has no controller";
    Log::warning(fmt::format("{} has no {}{}", ToString(), missing, reason));
}

// ---- Parameters

std::vector<AnimatorParameter> Animator::parameters() {
    return run().data ? m_run.data->parameters : std::vector<AnimatorParameter>();
}

AnimatorValues::Value* Animator::valueOf(Key name, Kind kind) {
    // Bools and triggers count as one kind, so SetBool() can set a trigger and GetBool() can read
    // it. Other mixtures are refused: GetFloat() on an Integer warns and reads 0.
    const auto alike = [](Kind one) { return one == Kind::Trigger ? Kind::Bool : one; };
    AnimatorValues::Value* value = run().values.find(name.hash);
    if (value && alike(value->parameter->kind) == alike(kind)) return value;
    warnOf("parameter " + name.ToString() + (value ? " of that type" : ""));
    return nullptr;
}

double Animator::numberOf(Key name, Kind kind) {
    const auto* value = valueOf(name, kind);
    return value ? value->number : 0;
}

void Animator::setNumber(Key name, Kind kind, double number) {
    // Assigns the whole value and not just its number, so the velocity that a damped SetFloat()
    // left behind doesn't carry over.
    if (auto* value = valueOf(name, kind)) *value = {value->parameter, number};
}

float Animator::GetFloat(Key name) { return float(numberOf(name, Kind::Float)); }
void Animator::SetFloat(Key name, float value) { setNumber(name, Kind::Float, value); }
int Animator::GetInteger(Key name) { return toInteger<int>(numberOf(name, Kind::Integer)); }
void Animator::SetInteger(Key name, int value) { setNumber(name, Kind::Integer, value); }
bool Animator::GetBool(Key name) { return numberOf(name, Kind::Bool) != 0; }
void Animator::SetBool(Key name, bool value) { setNumber(name, Kind::Bool, value); }
void Animator::SetTrigger(Key name) { setNumber(name, Kind::Trigger, 1); }
void Animator::ResetTrigger(Key name) { setNumber(name, Kind::Trigger, 0); }

void Animator::SetFloat(Key name, float target, float dampTime, float deltaTime) {
    if (!(dampTime > 0)) return SetFloat(name, target);
    // The velocity is kept in the value between the steps. With a deltaTime of 0 both stay as they
    // are.
    if (auto* value = valueOf(name, Kind::Float); value && deltaTime > 0)
        value->number = smoothDamp(float(value->number), target, value->velocity, dampTime, deltaTime);
}

Vector3 Animator::GetVector(Key name) {
    const auto* value = valueOf(name, Kind::Vector);
    return value ? value->vector : Vector3();
}

void Animator::SetVector(Key name, Vector3 vector) {
    if (auto* value = valueOf(name, Kind::Vector)) value->vector = vector;
}

Quaternion Animator::GetRotation(Key name) {
    const auto* value = valueOf(name, Kind::Rotation);
    return value ? value->rotation : Quaternion::identity();
}

void Animator::SetRotation(Key name, Quaternion rotation) {
    if (auto* value = valueOf(name, Kind::Rotation)) value->rotation = rotation;
}

// ---- Layers

StateMachine* Animator::machineOf(int layer) {
    if (layer >= 0 && layer < layerCount()) return &m_run.machines[std::size_t(layer)];
    warnOf(fmt::format("layer {}", layer));
    return nullptr;
}

std::optional<std::string> Animator::GetLayerName(int layer) {
    const StateMachine* machine = machineOf(layer);
    return machine ? std::optional(machine->layer().name.text()) : std::nullopt;
}

int Animator::GetLayerIndex(std::string_view name) {
    for (int layer = 0; layer < layerCount(); ++layer)
        if (machineOf(layer)->layer().name.text() == name) return layer;
    return -1;
}

float Animator::GetLayerWeight(int layer) {
    const StateMachine* machine = machineOf(layer);
    return machine ? machine->weight : 0;
}

void Animator::SetLayerWeight(int layer, float weight) {
    // The weight is the machine's and not the controller's, so a Rebind() loses it.
    if (StateMachine* machine = machineOf(layer)) machine->weight = clamp01(weight);
}

// ---- States

bool Animator::HasState(int layer, std::int32_t hash) {
    // Checks the range itself, so that asking for a layer that isn't there gives no warning.
    return layer >= 0 && layer < layerCount() && machineOf(layer)->layer().find(hash);
}

std::vector<Ref<AnimatorStateBehaviour>> Animator::GetStateBehaviours(std::int32_t hash, int layer) {
    if (!HasState(layer, hash)) return {};
    return machineOf(layer)->layer().find(hash)->behaviours;
}

bool Animator::IsInTransition(int layer) {
    const StateMachine* machine = machineOf(layer);
    return machine && machine->next().state;
}

AnimatorStateInfo Animator::GetCurrentAnimatorStateInfo(int layer) {
    const StateMachine* machine = machineOf(layer);
    return machine ? machine->infoOf(machine->current()) : AnimatorStateInfo();
}

AnimatorStateInfo Animator::GetNextAnimatorStateInfo(int layer) {
    const StateMachine* machine = machineOf(layer);
    return machine ? machine->infoOf(machine->next()) : AnimatorStateInfo();
}

AnimatorTransitionInfo Animator::GetAnimatorTransitionInfo(int layer) {
    const StateMachine* machine = machineOf(layer);
    return machine ? machine->transitionInfo() : AnimatorTransitionInfo();
}

std::vector<AnimatorClipInfo> Animator::GetCurrentAnimatorClipInfo(int layer) {
    const StateMachine* machine = machineOf(layer);
    return machine ? machine->clipsOf(machine->current()) : std::vector<AnimatorClipInfo>();
}

std::vector<AnimatorClipInfo> Animator::GetNextAnimatorClipInfo(int layer) {
    const StateMachine* machine = machineOf(layer);
    return machine ? machine->clipsOf(machine->next()) : std::vector<AnimatorClipInfo>();
}

// Brings both times into the units of crossFade(): the duration in seconds, the start in lengths
// of the new state. If the state that is left lasts 3 seconds and the new one 2, a CrossFade() of
// 0.1 takes 0.3 seconds, and an offset of 0.5 in CrossFadeInSeconds() becomes 0.25. An absent
// start stays absent.
void Animator::goTo(Key name, int layer, Unit unit, float duration, Moment time, float done) {
    for (int at = 0; at < layerCount(); ++at) {
        StateMachine& machine = *machineOf(at);
        const AnimatorState* state =
            layer == at || layer == anyLayer ? machine.layer().find(name.hash) : nullptr;
        if (!state) continue;
        const bool inSeconds = unit == Unit::Seconds;
        std::optional<double> start = time;
        if (start && inSeconds) *start /= machine.secondsOf(state);
        // Returns at the first layer that has the state, so anyLayer changes one layer at most.
        return machine.crossFade(
            *state, duration * (inSeconds ? 1 : machine.secondsOf(machine.current().state)), start, done);
    }
    warnOf("state " + name.ToString() + (layer == anyLayer ? "" : fmt::format(" in layer {}", layer)));
}

void Animator::Play(Key state, int layer, Moment time) { goTo(state, layer, Unit::Lengths, 0, time, 0); }
void Animator::PlayInSeconds(Key state, int layer, Moment time) {
    goTo(state, layer, Unit::Seconds, 0, time, 0);
}

void Animator::CrossFade(Key state, float duration, int layer, Moment offset, float done) {
    goTo(state, layer, Unit::Lengths, duration, offset, done);
}

void Animator::CrossFadeInSeconds(Key state, float duration, int layer, Moment offset, float done) {
    goTo(state, layer, Unit::Seconds, duration, offset, done);
}

void Animator::ForceStateNormalizedTime(float time) {
    StateMachine* machine = machineOf(0);
    if (machine && machine->current().state) machine->play(*machine->current().state, time);
}

// ---- The frame

void Animator::advance(const Time& time, Notices& notices) {
    step(updateMode == AnimatorUpdateMode::UnscaledTime ? time.unscaledDeltaTime : time.deltaTime, notices);
}

// Has its own notices and delivers them before it returns, so the callbacks run inside this call,
// after the values are written.
void Animator::Evaluate(float seconds) {
    Notices notices;
    step(seconds, notices);
    notices.deliver();
}

void Animator::step(float seconds, Notices& notices) {
    AnimationClip::Events passed;
    int layer = 0;
    for (StateMachine& machine : run().machines) {
        try {
            machine.advance(double(seconds) * speed, m_run.values, passed);
        } catch (const InvalidOperationException& failure) { // by a condition, which doesn't know whose it is
            throw InvalidOperationException(fmt::format("{} of {}", failure.message(), ToString()));
        }
        // Comes before the clips' events are added, so at delivery the behaviours hear of a state
        // first.
        tellBehaviours(machine, layer++, notices);
    }
    // With fireEvents off, what was passed is dropped and not saved for later. The null says that
    // no AnimationState fired them.
    if (fireEvents) notices.addEvents(*this, passed, nullptr);
    for (const StateMachine& machine : m_run.machines) machine.addPose(m_sampler, *sceneNode());
    m_sampler.write();
}

void Animator::tellBehaviours(StateMachine& machine, int layer, Notices& notices) {
    for (const StateMachine::Change& change : machine.takeChanges()) {
        const auto hear =
            change.enters ? &AnimatorStateBehaviour::OnStateEnter : &AnimatorStateBehaviour::OnStateExit;
        // The info is copied now, as the machine may have moved on by the time of delivery; the
        // behaviour is tested only then, as an earlier call may have destroyed it. The plain this
        // is enough because Notices drops the calls of a player that is gone.
        for (const Ref<AnimatorStateBehaviour>& behaviour : change.state->behaviours)
            notices.add(*this, [this, behaviour, hear, info = change.info, layer] {
                if (behaviour) ((*behaviour).*hear)(*this, info, layer);
            });
    }
}

} // namespace OmbraEngine
