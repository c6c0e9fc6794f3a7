/*
 * Binds the object store client to Lua, with its settings as fields and its signing and query
 * calls as direct entries. Uploading is written by hand because it takes a script function and an
 * optional table at the end. The script's function is wrapped in a C++ handler that goes along
 * with the upload, and it runs at most once, when a reply comes.
 */
#include "bindings/services/storage/module.h"

#include "host/lua/ByHand.h"
#include "host/lua/Class.h"
#include "host/lua/LuaState.h"
#include "services/storage/QuvCloud.h"

using namespace LuaInterface;
using Nimbrel::QuvApi::Api::QuvCloud;

namespace Bindings {

namespace {

// An error in the scripts' function is dropped without a word.
QuvCloud::PostHandler quietHandler(LuaRegistryRef given) {
    // Copies of the handler share one reference, so a reply through one copy uses it up for the
    // others too.
    return [function = std::make_shared<LuaRegistryRef>(std::move(given))](const std::string& reply) {
        // A reference already spent or empty makes the reply a no-op.
        if (!function->hasValue()) return;
        // The state is fetched when the reply arrives, because the one the script called with may
        // belong to a coroutine that is gone by then.
        lua_State* L = wLua::L->L();
        const StackGuard stack(L);
        function->PushValue(L);
        // Releasing comes after the push, since the stack copy then keeps the function alive, and
        // before the call, so the reference is given up even if the call fails.
        function->Unref();
        pushText(L, reply);
        wLua::L->PCall(1, 0);
    };
}

int uploadWithSign(lua_State* L) {
    const auto cloud = argument<Required<QuvCloud>>(L, 1);
    if (!lua_isfunction(L, 6)) raiseBare(L, "UploadFile_WithSign: #6 param must be function");
    QuvCloud::Parameters parameters;
    // The parameter table is looked for at the last index. With seven arguments that is 7, while
    // with six it is the function itself, so the parameters stay empty.
    if (const int last = lua_gettop(L); lua_istable(L, last))
        eachPair(L, last, [&](std::string key) {
            // Pairs whose key is neither string nor number are skipped without an error.
            if (lua_isstring(L, -2)) parameters[key] = textAt(L, -1);
        });
    const auto text = [L](int index) { return std::string(textAt(L, index)); };
    cloud->UploadFile_WithSign(text(2), text(3), text(4), text(5),
                               quietHandler(argument<LuaRegistryRef>(L, 6)), parameters);
    // True tells the script that the request was handed over; the result itself goes to the
    // function as reply text.
    return pushAll(L, true);
}

ClassTable quvCloud() {
    // The upload is registered raw because its adapter reads the stack itself and returns its own
    // result count.
    return Class<QuvCloud>()
        .field<&QuvCloud::QUVAPI_CGI_URL>("QUVAPI_CGI_URL")
        .field<&QuvCloud::PICAPI_CGI_URL>("PICAPI_CGI_URL")
        .field<&QuvCloud::DETECTIONAPI_CGI_URL>("DETECTIONAPI_CGI_URL")
        .field<&QuvCloud::SLICE_UPLOAD_FILE_SIZE>("SLICE_UPLOAD_FILE_SIZE")
        .field<&QuvCloud::SIGN_EXPIRED_TIME>("SIGN_EXPIRED_TIME")
        .field<&QuvCloud::HTTP_TIMEOUT_TIME>("HTTP_TIMEOUT_TIME")
        .field<&QuvCloud::appId>("appId")
        .field<&QuvCloud::secretId>("secretId")
        .field<&QuvCloud::secretKey>("secretKey")
        .field<&QuvCloud::timeOut>("timeOut")
        .function<&QuvCloud::GetSignature>("GetSignature")
        .function<&QuvCloud::GetSignatureOnce>("GetSignatureOnce")
        .function<&QuvCloud::GetDetectionSignature>("GetDetectionSignature")
        .method<&QuvCloud::GetFolderStat_WithSign>("GetFolderStat_WithSign")
        .method<&QuvCloud::GetFileStat_WithSign>("GetFileStat_WithSign")
        .method<&QuvCloud::Detection_WithDetectSign>("Detection_WithDetectSign")
        .method<&QuvCloud::DetectionUrl_WithDetectSign>("DetectionUrl_WithDetectSign")
        .constructor<int, QuvCloud::Nullable, QuvCloud::Nullable, int>()
        .raw<&uploadWithSign>("UploadFile_WithSign");
}

} // namespace

const Module& servicesStorageModule() {
    static const Module module{.classes{quvCloud()}};
    return module;
}

} // namespace Bindings
