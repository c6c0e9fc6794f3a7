/*
 * Passes DramaEvent_Update on with the kept table; no countdown runs here.
 */
#include "world/drama/CGLuaEventTrigger.h"

#include "engine/Engine.h"

constinit TypeInfo CGLuaEventTrigger::Type{describe<CGLuaEventTrigger, CGLuaEvent>("CGLuaEventTrigger")};

void CGLuaEventTrigger::OnUpdate() {
    if (OmbraEngine::Engine::current().time.frameCount % 20 == 0) tellWithTable("DramaEvent_Update");
}
