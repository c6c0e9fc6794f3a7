#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/animation/Animator.h"

#include <map>

namespace OmbraAssist {

// Shows what each layer of the Animator on its node plays. The names of the states come from an
// AnimatorStateRecover beside it; without them a state goes by its hash.
class AnimatorDebugger final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    struct showInfo {
        static TypeInfo Type;
        std::string LayerName, LayerWeight, StateName;
        float length = 0, normalizedTime = 0;
        std::vector<std::string> ClipNames;
    };

    bool EnableStateLog = false; // each change of a state is a line in the log
    const std::vector<showInfo>& showInfos() const { return m_run.showInfos; }

    void Start() override;
    void Update() override;

private:
    struct Run {
        Weak<OmbraEngine::Animator> animator;
        std::vector<showInfo> showInfos;
        std::map<std::int32_t, std::string> HashToStringDict;
    };

    showInfo describeLayer(int layer) const;

    NotCopied<Run> m_run;
};

} // namespace OmbraAssist
