#pragma once

#include "util/object/TypeInfo.h"

namespace OmbraEngine {

// Something that goes on over several frames. Routines wait for it:
//
//     const Ref<AsyncOperation> load = scenes.LoadSceneAsync("town");
//     co_await finished(*load);
class AsyncOperation : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    bool isDone() const { return m_done; }
    virtual float progress() const { return m_done ? 1 : 0; }
    void finish() { m_done = true; } // for whoever carries it out

private:
    bool m_done = false;
};

} // namespace OmbraEngine
