/*
 * Lets scripts send HTTP requests and forms, upload, download and load textures. A script function
 * checks its arguments and fills a Call, start hands the request to the Http::Client, and the
 * answer travels in the shared Call to the main thread, where a finish function turns it into
 * arguments for the Lua callback. The bool a script gets back only says whether the request was
 * taken; the outcome comes later. LoadTexture2 stands apart: it reads and decodes the picture
 * before it returns.
 */
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/graphics/ImageConversion.h"
#include "files/download/DownloadData.h"
#include "gameutil/GameUtil.h"
#include "host/lua/ByHand.h"
#include "host/lua/Callback.h"
#include "host/tasks/MainThreadTask.h"
#include "native/File.h"
#include "net/Octets.h"
#include "util/Utf8.h"
#include "util/http/Client.h"

#include <fmt/format.h>

using LuaInterface::callBack;
using LuaInterface::eachPair;
using LuaInterface::LuaRegistryRef;
using LuaInterface::textAt;
using OmbraEngine::Log;
using OmbraEngine::Texture2D;

namespace GameUtil {

namespace {

// A request of a script, from its start until its callback has been told.
struct Call {
    std::string url;
    std::string label; // comes back unchanged: a file's name, or what the script knows the request by
    LuaRegistryRef callback;
    Http::Result result;

    void fail(const std::string& error) const { callBack(callback, false, url, label, error); }
    template <class Body> void succeed(const Body& body) const { callBack(callback, true, url, label, body); }
    // Moves the body out instead of copying it, so whoever needs the body otherwise must use it
    // first, as finishDownload does when it stores the file.
    Ref<ByteArray> takeBytes() { return make<ByteArray>(std::move(result.body)); }
};

// False when the request is malformed. Else `finish` runs on the main thread, unless that game has ended.
bool start(Call asked, Http::Request request, void (*finish)(Call&)) try {
    if (request.url.empty()) request.url = asked.url;
    // Shared, since both lambdas below outlive this function and work on the same Call.
    const auto call = std::make_shared<Call>(std::move(asked));
    OmbraEngine::enginePart<Http::Client>().start(std::move(request), [call, finish](Http::Result result) {
        // The result is in place before the task is queued, so finish finds it complete on the
        // main thread.
        call->result = std::move(result);
        MainThreadTask::RunAsync([call, finish] {
            if (call->callback.hasValue()) finish(*call);
        });
    });
    return true;
} catch (const HostException& refusal) {
    // A HostException thrown in the body ends here: the script gets false instead of an exception.
    Log::warning(refusal.message());
    return false;
}

// ---- What becomes of an answer

void finishHttp(Call& call) {
    // A value in error means failure. The callback gets the same four places either way: success,
    // URL, label, and then the bytes or the error text.
    if (!call.result.error) return call.succeed(call.takeBytes());
    Log::info(fmt::format("{}  http error:True  {}", Http::withoutLogin(call.url), *call.result.error));
    call.fail(*call.result.error);
}

void finishUpload(Call& call) {
    if (call.result.error) return call.fail(*call.result.error);
    // Here the script gets text and no ByteArray. The body may hold arbitrary bytes, so it passes
    // through utf8::sanitise first.
    call.succeed(utf8::sanitise(std::string(KORV::textOf(call.result.body))));
}

// The label is the file's name here, the second argument of downLoadUrl. The file is written
// before the callback runs, and an IOException while writing is told to the script just like a
// failed request.
void finishDownload(Call& call) {
    if (call.result.error) {
        Log::info(
            fmt::format("{}  download error:True  {}", Http::withoutLogin(call.url), *call.result.error));
        return call.fail(*call.result.error);
    }
    try {
        Downloader::DownloadData::storeWhole(call.label, KORV::textOf(call.result.body));
    } catch (const IOException& failure) {
        Log::info(fmt::format("download exception:{}", failure.what()));
        return call.fail(failure.what());
    }
    call.succeed(call.takeBytes());
}

// Tells the script three things, not the four of fail and succeed, because LoadTexture has no
// label. After an error the third is an empty reference; the error text goes to the log alone.
void finishTexture(Call& call) {
    const bool ok = !call.result.error;
    if (!ok) Log::info("download error:True  " + *call.result.error);
    callBack(call.callback, ok, call.url, ok ? call.takeBytes() : Ref<ByteArray>());
}

// ---- Arguments. Scripts know the complaints as they are, also where they name another function.

Call namedCall(lua_State* L, std::string_view function) {
    const auto text = [&](int index) {
        return std::string(
            testedText(L, index, fmt::format("{}: #{} param must be string", function, index)));
    };
    // Braced values are evaluated left to right, so of two bad arguments the first is complained
    // about. The callback stays empty here, and the caller fills it in.
    return {text(1), text(2)};
}

Call httpCall(lua_State* L) {
    const auto text = [&](int index) {
        return std::string(testedText(L, index, "HttpPost:#1 #2 must be a string"));
    };
    return {text(1), text(2)};
}

// Refers to the function through Lua's registry, because its place on the stack is gone long
// before an answer arrives.
LuaRegistryRef functionAt(lua_State* L, int index, std::string_view complaint) {
    if (!lua_isfunction(L, index)) raiseBare(L, complaint);
    return LuaInterface::LuaValue<LuaRegistryRef>::read(L, index);
}

// Gives nothing for a value that is no ByteArray, and also for a ByteArray without bytes. An array
// of length zero still gives an empty string, which callers accept as data. The bytes are copied,
// so the request doesn't depend on the Lua object.
std::optional<std::string> byteArrayAt(lua_State* L, int index) {
    const auto* array = as<ByteArray>(LuaInterface::LuaStatic::objectAt(L, index));
    if (!array || !array->bytes) return {};
    return std::string(KORV::textOf(*array->bytes));
}

// Expects the item on top of the stack, where eachPair has it during its visit. Text makes a plain
// field, while a ByteArray or Octets sets the third member too. Other userdata raises no complaint
// and gives a field with a name only.
Http::FormField fieldOnTop(lua_State* L, std::string name) {
    if (!lua_isuserdata(L, -1))
        return {name,
                std::string(testedText(L, -1, "HttpPost: #3 param's item must be ByteArray or string"))};
    if (auto bytes = byteArrayAt(L, -1)) return {name, std::move(*bytes), true};
    if (const auto* octets = as<KORV::Octets>(LuaInterface::LuaStatic::objectAt(L, -1)))
        return {name, std::string(KORV::textOf(octets->bytes())), true};
    return {name};
}

// ---- The functions

bool downLoadUrl(lua_State* L) {
    Call call = namedCall(L, "downLoadUrl");
    call.callback = functionAt(L, 3, "downLoadUrl: #3 param must be function");
    return start(std::move(call), {.wantsFile = true}, finishDownload);
}

bool httpGet(lua_State* L) {
    Call call = httpCall(L);
    call.callback = functionAt(L, 3, "httpPost: #3 param must be function");
    return start(std::move(call), {}, finishHttp);
}

bool httpPost(lua_State* L) {
    Call call = httpCall(L);
    // lua_isstring is true for numbers too, so they take the text branch. The body is optional so
    // that an empty one passes and only a value of the wrong type is refused below.
    Http::Request request{.body = lua_isstring(L, 3) ? std::string(textAt(L, 3)) : byteArrayAt(L, 3)};
    if (!request.body) raiseBare(L, "HttpPost: #3 param must be ByteArray");
    call.callback = functionAt(L, 4, "httpPost: #4 param must be function");
    // Anything but a table here, nil included, means no headers from the script.
    if (lua_istable(L, 5)) eachPair(L, 5, [&](std::string name) { request.headers[name] = textAt(L, -1); });
    return start(std::move(call), std::move(request), finishHttp);
}

bool httpPostForm(lua_State* L) {
    Call call = httpCall(L);
    if (!lua_istable(L, 3)) raiseBare(L, "HttpPostForm: #3 param must be table");
    std::vector<Http::FormField> form;
    eachPair(L, 3, [&](std::string name) { form.push_back(fieldOnTop(L, std::move(name))); });
    call.callback = functionAt(L, 4, "httpPost: #4 param must be function");
    return start(std::move(call), {.form = std::move(form)}, finishHttp);
}

bool upLoadFile(lua_State* L) {
    Call call = namedCall(L, "upLoadFile");
    auto data = byteArrayAt(L, 3);
    if (!data) raiseBare(L, "upLoadFile: #3 param must be ByteArray");
    call.callback = functionAt(L, 4, "upLoadFile: #4 param must be function");
    // The request has two fields: the fixed text "uploadfile" under "Name", and the data under
    // "post". The script's second argument isn't sent; it only comes back to the callback as the
    // label.
    std::vector<Http::FormField> form{{"Name", "uploadfile"}};
    form.push_back({"post", std::move(*data), true});
    return start(std::move(call), {.form = std::move(form)}, finishUpload);
}

bool LoadTexture(lua_State* L) {
    const std::string path(testedText(L, 1, "LoadTexture: #1 param must be string"));
    Call call{.url = "file://" + path,
              .callback = functionAt(L, 2, "LoadTexture: #3 param must be function")};
    return start(std::move(call), {.url = Http::fileUrl(path)}, finishTexture);
}

// At once. What is no image leaves a blank texture of the given size.
Ref<Texture2D> LoadTexture2(lua_State* L) {
    const std::string file = OrvelMobile::FileRange::wholeOf(std::string(requiredBytes(L, 1, "path"))).read();
    const auto texture =
        make<Texture2D>(toInteger<int>(lua_tonumber(L, 2)), toInteger<int>(lua_tonumber(L, 3)));
    OmbraEngine::ImageConversion::LoadImage(*texture, KORV::bytesOf(file));
    return texture;
}

// clang-format off
constexpr Function functions[] = {
    entry<&downLoadUrl>("downLoadUrl"),
    entry<&httpGet>("httpGet"),
    entry<&httpPost>("httpPost"),
    entry<&httpPostForm>("httpPostForm"),
    entry<&upLoadFile>("upLoadFile"),
    entry<&LoadTexture>("LoadTexture"),
    entry<&LoadTexture2>("LoadTexture2"),
};
// clang-format on

} // namespace

Family webFunctions() { return functions; }

} // namespace GameUtil
