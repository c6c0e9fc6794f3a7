#pragma once

#include "util/object/OwnRef.h"
#include "util/object/StoredForm.h"

enum class LitAnimatorParameterType { Float = 1, Int = 3, Bool, Trigger = 9 };

// The name of a parameter, which keeps its hash. States and clips go by another one, the Animator's.
class LitParameterName {
public:
    static std::int32_t hashOf(std::string_view text);
    LitParameterName(std::string_view text = {}) : m_hash(hashOf(text)), m_text(text) {}

    const std::string& text() const { return m_text; }
    std::int32_t hash() const { return m_hash; }

private:
    std::int32_t m_hash;
    std::string m_text;
};

template <> struct StoredForm<LitParameterName> {
    static void read(LitParameterName& name, StoredValue& from) { name = from.text(); }
};

// A value that steers a LitAnimator.
class LitAnimatorParameter final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    LitAnimatorParameterType kind = LitAnimatorParameterType::Float; // "type" to bundles and scripts

    // They begin as authored, and then hold the present value. A trigger's is the truth value.
    bool defaultBool = false;
    float defaultFloat = 0;
    int defaultInt = 0;

    LitParameterName name;
    std::int32_t nameHash() const { return name.hash(); }
};

using LitAnimatorParameters = std::vector<OwnRef<LitAnimatorParameter>>; // an element may be null

// The first with that name; null when there is none.
LitAnimatorParameter* findParameter(const LitAnimatorParameters& parameters, std::int32_t nameHash);
LitAnimatorParameter* findParameter(const LitAnimatorParameters& parameters, std::string_view name);
