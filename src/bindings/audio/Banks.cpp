#include "audio/FMODResourceManager.h"
#include "host/lua/Class.h"

using namespace FMODHelper;
using namespace LuaInterface;

namespace Bindings {

namespace {

Ref<FMODResourceInfo> loadInfoFromXml(std::optional<std::string_view> xmlContent) {
    if (!xmlContent) throw ArgumentNullException("xmlContent");
    return FMODResourceInfo::LoadFromXml(*xmlContent);
}

} // namespace

ClassTable fmodResourceInfo() {
    return Class<FMODResourceInfo>()
        .field<&FMODResourceInfo::bankInfoList>("bankInfoList")
        .field<&FMODResourceInfo::masterBankPath>("masterBankPath")
        .function<&loadInfoFromXml>("LoadFromXml");
}

ClassTable fmodResourceManager() {
    using Manager = FMODResourceManager;
    return Class<Manager>()
        .staticProperty<&Manager::isInitFailed>("isInitFailed")
        .staticField<&Manager::isSuppressLog>("isSuppressLog")
        .staticProperty<&Manager::VariantName>("VariantName")
        .function<&Manager::ClearStaticState>("ClearStaticState")
        .function<&Manager::Init>("Init")
        .function<&Manager::ChangeVariantName>("ChangeVariantName")
        .function<&Manager::InitByInfoFilePath>("InitByInfoFilePath")
        .function<&Manager::InitByInfoFilePathAsync>("InitByInfoFilePathAsync")
        .function<&Manager::LoadEvent>("LoadEvent")
        .function<&Manager::IncreaseBankReferenceCount>("IncreaseBankReferenceCount")
        .function<&Manager::DecreaseBankReferenceCount>("DecreaseBankReferenceCount")
        .function<&Manager::UnloadUnusedBanks>("UnloadUnusedBanks")
        .function<&Manager::GetPlayingEventList>("GetPlayingEventList")
        .function<&Manager::IsEventPathValid>("IsEventPathValid");
}

} // namespace Bindings
