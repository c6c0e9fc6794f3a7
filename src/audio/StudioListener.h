#pragma once

#include "engine/ScriptBehaviour.h"

namespace FMODOmbra {

// Makes its node one of the eight places from which sounds are heard.
class StudioListener final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    int ListenerNumber() const { return m_number; }
    void setListenerNumber(int number); // 0 to 7

    static bool isPresent(int number); // an enabled listener has taken it

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

private:
    int m_number = 0;
    int m_taken = 0; // the number that it had when it was enabled
};

} // namespace FMODOmbra
