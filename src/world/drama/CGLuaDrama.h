#pragma once

#include "world/drama/WDrama.h"

// A drama that ends by itself when all its queues have finished, and that scripts can stop.
class CGLuaDrama final : public WDE::WDrama {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    void Stop();
    void DelayStop(); // as soon as it waits for the player
    void Restart() { RestartDrama(); }

protected:
    void OnUpdate() override;
};
