#pragma once

#include "engine/ScriptBehaviour.h"
#include "util/object/OwnRef.h"

// Tells the scripts which further effects to hang where on a character. It does nothing itself.
class FxMultiParts final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    class HangToInfo final : public Object {
    public:
        static TypeInfo Type;
        TypeInfo& type() const override { return Type; }
        static std::span<const Field> fields();

        std::optional<std::string> m_GfxPath, hangPointName;
    };

    std::optional<std::vector<OwnRef<HangToInfo>>> hangToInfos;
};
