/*
 * Lets scripts write protocols into a recording, read them back, carry them as Base64 text and
 * turn a whole recording into a readable report. writeProtocol and nextProtocol are the two halves
 * of one layout and must change together. The script brackets its work with a Begin and an End
 * function and writes or reads the tags in between, while ReportProtocolRecord walks through the
 * file on its own and so depends on those tags. The list of begun recordings is kept from call to
 * call.
 */
#include "engine/Log.h"
#include "gameutil/GameUtil.h"
#include "host/StartConfig.h"
#include "native/File.h"
#include "net/BinaryIO.h"
#include "net/Protocol.h"
#include "util/Base64.h"

#include <filesystem>

#include <fmt/format.h>

// Protocols in files and in texts. A recording has a header of an int32 and six floats, and then records that
// begin with a tag. The scripts write and read all of it but the protocols themselves.

using namespace LuaInterface;
using KORV::CommonData, KORV::Octets, KORV::OctetsStream;
using OmbraEngine::Log;

namespace GameUtil {

namespace {

// Throws for a protocol without a body, so callers can use the reference without a test. It refers
// to the protocol's own data and must not outlive it.
const OctetsStream& bodyOf(const CommonData& protocol) {
    if (!protocol.GetData()) throw NullReferenceException("the protocol was released, and has no body");
    return *protocol.GetData();
}

// A userdata outlives its object when a script has given that up.
bool logsThatItIsGone(lua_State* L, std::string_view line) {
    // An argument that is no userdata at all yields false and is left to the argument check that
    // follows in the caller.
    const bool isGone = lua_isuserdata(L, 1) && !LuaStatic::objectAt(L, 1);
    if (isGone) Log::error(std::string(line));
    return isGone;
}

// ---- Recording

void writeProtocol(BinaryWriter& writer, std::int32_t type, KORV::Bytes body) {
    // Type and length are little-endian whatever the machine. Type 502 with a body of 3 bytes
    // becomes F6 01 00 00, 03 00 00 00 and the 3 bytes, 11 in all.
    constexpr auto bytes = KORV::numberToBytes<std::endian::little, std::int32_t>;
    writer.WriteBytes({bytes(type), bytes(static_cast<std::int32_t>(body.size())), body});
}

// An earlier recording into that file is ended first: else what still waits in it would land in the new one,
// whenever its writer is collected.
Ref<BinaryWriter> RecordProtocolBegin(std::string_view path) {
    // The references are weak, so that this list doesn't keep a writer alive that the script has
    // dropped.
    static std::vector<std::pair<std::filesystem::path, Weak<BinaryWriter>>> begun;
    // An absolute path replaces AssetsPath here instead of being appended to it, as the path
    // operator defines.
    const auto file = std::filesystem::path(EntryPointParam::AssetsPath) / path;
    // Collected writers must go first, since the loop below calls Close without testing for null.
    std::erase_if(begun, [](const auto& recording) { return !recording.second; });
    // equivalent compares the files themselves, so two spellings of one path match. If a file
    // doesn't exist it reports an error code instead of throwing, and the answer is false. A
    // writer that the script has closed but still holds is closed once more here.
    for (const auto& [itsFile, earlier] : begun)
        if (std::error_code missing; std::filesystem::equivalent(file, itsFile, missing)) earlier->Close();

    const Ref<BinaryWriter> writer = make<BinaryWriter>(file.string());
    begun.emplace_back(file, writer);
    return writer;
}
void RecordProtocolEnd(Checked<BinaryWriter> writer) { writer->Close(); }

// The body is fetched before anything is written, so a released protocol throws and leaves the
// recording as it was.
void RecordProtocol(Checked<BinaryWriter> writer, Checked<CommonData> protocol) {
    writeProtocol(writer, protocol->getProtocolType(), bodyOf(protocol));
}
void RecordProtocolData(Checked<BinaryWriter> writer, std::int32_t type, Checked<ByteArray> data) {
    // Missing bytes are an error, but an empty array is not: it is written with length 0.
    writeProtocol(writer, type, data->bytes ? *data->bytes : throw ArgumentNullException("bytes"));
}
// Only the body is returned. To record it again through RecordProtocolData the script has to
// supply the type itself.
Ref<ByteArray> GetProtocolData(Checked<CommonData> protocol) {
    return make<ByteArray>(bodyOf(protocol).getBytes());
}

// ---- Replay

Ref<CommonData> nextProtocol(BinaryReader& reader) {
    // The type needs a statement of its own, as C++ doesn't fix the order in which the arguments
    // of one call are evaluated.
    const auto type = reader.Read<std::int32_t>();
    return make<CommonData>(type, make<OctetsStream>(reader.ReadBytes(reader.Read<std::int32_t>())));
}

Ref<BinaryReader> ReplayProtocolBegin(const std::string& path) { return BinaryReader::ofGameFile(path); }
void ReplayProtocolEnd(Checked<BinaryReader> reader) { reader->Close(); }

// The script must have read the tag already, for reading starts at the type. A reader that is gone
// yields no results instead of an error.
int ReadProtocol(lua_State* L) {
    if (logsThatItIsGone(L, "proto_br == null")) return 0;
    const Ref<CommonData> protocol = nextProtocol(argument<Checked<BinaryReader>>(L, 1));
    return pushAll(L, protocol->getProtocolType(), protocol);
}

double GetProtoRecvTime(Checked<KORV::Protocol> protocol) { return protocol->Syncinfo.RecvTime; }

// ---- As text

std::string decodedArgument(lua_State* L) { return Base64::decode(requiredBytes(L, 1, "s")); }

int GetBase64FromProto(lua_State* L) {
    if (logsThatItIsGone(L, "proto == null")) return 0;
    return pushAll(L, Base64::encode(KORV::textOf(bodyOf(argument<Checked<CommonData>>(L, 1)))));
}
Ref<CommonData> GetProtoFromBase64(lua_State* L) {
    // The text made by GetBase64FromProto holds the body alone, so the type is not known here and
    // is set to 0.
    return make<CommonData>(0, make<OctetsStream>(KORV::bytesOf(decodedArgument(L))));
}
std::string OctetsBase64Encode(lua_State* L) {
    return Base64::encode(KORV::textOf(boundArgument<Octets>(L)));
}
Ref<Octets> OctetsBase64Decode(lua_State* L) { return make<Octets>(KORV::bytesOf(decodedArgument(L))); }

// ---- The report

std::string reportedName(const CommonData& protocol) {
    constexpr std::int32_t deliveryProtocol = 502;
    // There is no test for null because the protocol comes straight from nextProtocol, which gives
    // each one a body.
    OctetsStream& body = *protocol.GetData();
    switch (protocol.getProtocolType()) {
    case KORV::PROTOCOL_GAMEDATASEND:
        // The command is the first number inside the octets that are nested in the body, not the
        // first in the body itself.
        return fmt::format("cmd = {}", BinaryReader(*body.unmarshal_Octets()).Read<std::uint16_t>());
    case deliveryProtocol:
        return fmt::format("ds = {}", body.unmarshal<std::uint16_t>());
    default:
        return fmt::format("pro = {}", protocol.getProtocolType());
    }
}

void ReportProtocolRecord() {
    // The values 0 to 3 are the tags as they stand in the file, so the order is part of the
    // format.
    enum Tag { End, Protocol, Frame, ThreeFloats };
    const Ref<BinaryReader> reader = BinaryReader::ofGameFile(EntryPointParam::AssetsPath + "/protocol.dat");
    // Skips the header, 4 + 6 * 4 = 28 bytes.
    reader->ReadAll(sizeof(std::int32_t) + 6 * sizeof(float));

    std::string report;
    // The time is stored behind the rest of a record. The argument is evaluated before this body
    // runs, so a protocol has been read to its end when the float is taken. Type 7 at 0.7 seconds
    // gives "pro = 7 time = 700".
    const auto addWithItsTime = [&](std::string_view what) {
        const float milliseconds = reader->Read<float>() * 1000; // in doubles 0.7 seconds would be 699
        report += fmt::format("{} time = {}\r\n", what, toInteger<std::int32_t>(milliseconds));
    };
    // Frames are numbered from 0 and only by Frame records. Tag 3 skips 12 bytes, and a tag above
    // 3 or below 0 skips 24, without a line in the report.
    for (std::int32_t tag, frames = 0; (tag = reader->Read<std::int32_t>()) != End;) {
        if (tag == Protocol)
            addWithItsTime("    " + reportedName(*nextProtocol(*reader)));
        else if (tag == Frame)
            addWithItsTime(fmt::format("frame {}", frames++));
        else
            reader->ReadAll((tag == ThreeFloats ? 3 : 6) * sizeof(float));
    }
    // Bytes behind the End tag show that the file was not laid out as expected. The report is
    // written all the same.
    if (reader->position() != reader->length()) Log::error("wrong proto file");
    OrvelMobile::replaceFile(EntryPointParam::AssetsPath + "/protolog.txt", report);
}

} // namespace

Family recordingFunctions() {
    // Functions that push their own results are listed through guarded, and their int is the
    // number of results. With entry the return value is itself the result.
    static constexpr Function all[]{
        entry<&RecordProtocolBegin>("RecordProtocolBegin"),
        entry<&RecordProtocolEnd>("RecordProtocolEnd"),
        entry<&RecordProtocol>("RecordProtocol"),
        entry<&RecordProtocolData>("RecordProtocolData"),
        entry<&GetProtocolData>("GetProtocolData"),
        entry<&ReplayProtocolBegin>("ReplayProtocolBegin"),
        entry<&ReplayProtocolEnd>("ReplayProtocolEnd"),
        {"ReadProtocol", LuaStatic::guarded<ReadProtocol>},
        entry<&GetProtoRecvTime>("GetProtoRecvTime"),
        {"GetBase64FromProto", LuaStatic::guarded<GetBase64FromProto>},
        entry<&GetProtoFromBase64>("GetProtoFromBase64"),
        entry<&OctetsBase64Encode>("OctetsBase64Encode"),
        entry<&OctetsBase64Decode>("OctetsBase64Decode"),
        entry<&ReportProtocolRecord>("ReportProtocolRecord"),
    };
    return all;
}

} // namespace GameUtil
