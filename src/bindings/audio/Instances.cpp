#include "audio/FMODSoundInstanceManager.h"
#include "audio/StudioListener.h"
#include "host/lua/Class.h"

using namespace FMODHelper;
using namespace LuaInterface;

namespace Bindings {

ClassTable fmodSoundInstance() {
    using Sound = FMODSoundInstance;
    return Class<Sound>()
        .function<&Sound::Create>("Create")
        .method<&Sound::GetEventDescription>("GetEventDescription")
        .method<&Sound::GetEventInstance>("GetEventInstance")
        .method<&Sound::GetSerialNumber>("GetSerialNumber")
        .method<&Sound::ToString>("ToString")
        .method<&Sound::Start>("Start")
        .method<&Sound::Stop>("Stop")
        .method<&Sound::StopInner>("StopInner")
        .method<&Sound::IsStopped>("IsStopped")
        .method<&Sound::IsPaused>("IsPaused")
        .method<&Sound::SetPaused>("SetPaused")
        .function<&Sound::PlayOneshot>("PlayOneshot")
        .method<&Sound::SetPos>("SetPos")
        .method<&Sound::AttachToSceneNode>("AttachToSceneNode")
        .method<&Sound::IsValid>("IsValid")
        .method<&Sound::IsOneshot>("IsOneshot")
        .method<&Sound::GetTimelinePosition>("GetTimelinePosition")
        .method<&Sound::GetLength>("GetLength")
        .method<&Sound::Is3D>("Is3D")
        .method<&Sound::SetParameterValue>("SetParameterValue")
        .method<&Sound::GetParameterValue>("GetParameterValue")
        .method<&Sound::SetFinishCallback>("SetFinishCallback");
}

ClassTable fmodSoundInstanceManager() {
    return Class<FMODSoundInstanceManager>().staticField<&FMODSoundInstanceManager::UpdateInterval>(
        "UpdateInterval");
}

ClassTable studioListener() {
    using FMODOmbra::StudioListener;
    return Class<StudioListener>()
        .property<&StudioListener::ListenerNumber, &StudioListener::setListenerNumber>("ListenerNumber");
}

} // namespace Bindings
