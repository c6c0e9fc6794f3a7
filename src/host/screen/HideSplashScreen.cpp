/*
 * Sends "InitFinish" to the Android activity, and does nothing where the application has no
 * callAndroid.
 */
#include "host/screen/HideSplashScreen.h"

#include "engine/Engine.h"

constinit TypeInfo HideSplashScreen::Type{
    describe<HideSplashScreen, OmbraEngine::ScriptBehaviour>("HideSplashScreen")};

void HideSplashScreen::Execute() {
    if (const auto& call = OmbraEngine::Engine::current().application.callAndroid)
        call({OmbraEngine::AndroidCall::activity, "InitFinish"});
}
