/*
 * Binds byte buffers, the marshalling stream and the binary reader and writer for Lua. Bytes cross
 * the border as Lua strings, which may hold any byte, zeros included. Fixed-size numbers go
 * through one template instance per type, as a Lua number doesn't tell which width is meant;
 * 64-bit ones travel as strings. Raw functions work on the Lua stack themselves where arguments
 * are loose or optional.
 */
#include "host/lua/Class.h"

#include "host/lua/LuaUInt64.h"
#include "net/BinaryIO.h"
#include "net/OctetsStream.h"

using namespace LuaInterface;
using KORV::Octets, KORV::OctetsStream, KORV::bytesOf, KORV::textOf;

namespace Bindings {

namespace {

using Text = std::optional<std::string_view>;

// Nil throws, but an empty string is valid text and passes. The result is a view, good for as long
// as the string it was made from.
std::string_view given(const Text& text) { return text ? *text : throw ArgumentNullException("text"); }

// Bytes as a string of Lua's. It lasts until it is pushed.
std::string_view getBytes(Octets& octets) { return textOf(octets); }

// Nil throws before the buffer is touched, so its old content survives a failed call.
Octets& replace(Octets& octets, const LuaInterface::Bytes& bytes) {
    return octets.replace(bytes ? *bytes : throw ArgumentNullException("bytes"));
}

// Taking the last argument lets the function be called with a dot or with a colon. The count is
// checked first because index -1 means nothing on an empty stack. Lua counts numbers as strings
// here, so 12 is taken as "12".
int fromString(lua_State* L) { // of the last argument
    if (lua_gettop(L) == 0 || !lua_isstring(L, -1)) throw ArgumentNullException("text");
    // The temporary reference keeps the new object alive until the push has returned.
    return LuaStatic::AddSceneNode2Lua(L, make<Octets>(bytesOf(textAt(L, -1))).get());
}

// 64-bit numbers are strings of 8 bytes, with the little end first.
void marshalLong(OctetsStream& stream, std::string_view value) {
    // A Lua number is a double and exact for integers up to 2^53, so a larger value could change
    // on its way. As a string, 1 is the byte 1 followed by seven zeros.
    stream.marshal(LuaUInt64::BytesToUInt64(value));
}
// The reverse of marshalLong: what one writes the other gives back byte for byte.
std::string unmarshalLong(OctetsStream& stream) {
    return LuaUInt64::UInt64ToBytes(stream.unmarshal<std::uint64_t>());
}

} // namespace

ClassTable octets() {
    // Text arguments pass through given, so nil is refused with an exception before the native
    // setter is called.
    return Class<Octets>()
        .method<&Octets::getStringUnicode>("getStringUnicode")
        .method<[](Octets& octets, Text text) { octets.setStringUnicode(given(text)); }>("setStringUnicode")
        .method<&Octets::size>("size")
        .constructor()
        .method<&getBytes>("getBytes")
        .method<&replace>("replace")
        .raw<&fromString>("fromString", true);
}

ClassTable octetsStream() {
    // The long and ulong keys share their functions, since the sign doesn't alter the 8 bytes: -1
    // and 2^64-1 are both eight times FF. OctetsStream2 stands in for a second constructor, one
    // that starts from the bytes of an existing buffer.
    return Class<OctetsStream>()
        .function<&OctetsStream::wrap>("wrap")
        .method<&OctetsStream::unmarshal<std::uint8_t>>("unmarshal_byte")
        .method<&OctetsStream::unmarshal<std::int8_t>>("unmarshal_sbyte")
        .method<&OctetsStream::unmarshal<bool>>("unmarshal_boolean")
        .method<&OctetsStream::unmarshal<std::int16_t>>("unmarshal_short")
        .method<&OctetsStream::unmarshal<std::uint16_t>>("unmarshal_ushort")
        .method<&OctetsStream::unmarshal<std::int32_t>>("unmarshal_int")
        .method<&OctetsStream::unmarshal<std::uint32_t>>("unmarshal_uint")
        .method<&OctetsStream::unmarshal<float>>("unmarshal_float")
        .method<&OctetsStream::unmarshal<double>>("unmarshal_double")
        .method<&OctetsStream::unmarshal_Octets>("unmarshal_Octets")
        .method<&OctetsStream::uncompact_uint32>("uncompact_uint32")
        .method<&OctetsStream::uncompact_sint32>("uncompact_sint32")
        .method<&OctetsStream::marshal<std::uint8_t>>("marshal_byte")
        .method<&OctetsStream::marshal<std::int8_t>>("marshal_sbyte")
        .method<&OctetsStream::marshal<bool>>("marshal_boolean")
        .method<&OctetsStream::marshal<std::int16_t>>("marshal_short")
        .method<&OctetsStream::marshal<std::uint16_t>>("marshal_ushort")
        .method<&OctetsStream::marshal<std::int32_t>>("marshal_int")
        .method<&OctetsStream::marshal<std::uint32_t>>("marshal_uint")
        .method<&OctetsStream::marshal<float>>("marshal_float")
        .method<&OctetsStream::marshal<double>>("marshal_double")
        .method<[](OctetsStream& stream, Octets& octets) { stream.marshal(octets); }>("marshal_Octets")
        .method<&OctetsStream::compact_uint32>("compact_uint32")
        .method<&OctetsStream::compact_sint32>("compact_sint32")
        .method<&OctetsStream::eos>("eos")
        .constructor()
        .function<[](Octets& octets) { return make<OctetsStream>(octets.bytes()); }>("OctetsStream2")
        .method<&marshalLong>("marshal_long")
        .method<&marshalLong>("marshal_ulong")
        .method<&unmarshalLong>("unmarshal_long")
        .method<&unmarshalLong>("unmarshal_ulong");
}

namespace {

// A count that is missing or no number is 0.
KORV::Bytes nextBytes(lua_State* L) {
    // The reader's type is checked before anything is read, so a wrong first argument leaves no
    // stream moved on.
    auto* reader = LuaStatic::CheckObj<BinaryReader>(L, 1);
    return reader->ReadBytes(static_cast<std::int32_t>(lua_tointeger(L, 2)));
}
// The bytes are a temporary that lives to the end of this statement, long enough for the view of
// them to be pushed.
int readBytes(lua_State* L) { return LuaValue<std::string_view>::push(L, textOf(nextBytes(L))); }
// The count is in bytes and not in characters: UTF-16 takes two per unit, so 6 reads three units.
int readUnicodeString(lua_State* L) {
    return LuaValue<std::string>::push(L, KORV::fromUtf16Bytes(nextBytes(L)));
}

int writeBytes(lua_State* L) { // what has no text has no bytes
    LuaStatic::CheckObj<BinaryWriter>(L, 1)->WriteBytes({bytesOf(textAt(L, 2))});
    return 0;
}

// The 8 bytes go out as they stand in the stream, without becoming a number in between; this is
// why signed and unsigned reads can share it.
std::string_view readLong(BinaryReader& reader) { return textOf(reader.ReadAll(8)); }
// Goes through a number, unlike readLong, since the writer's Write takes typed values.
void writeLong(BinaryWriter& writer, std::string_view value) {
    writer.Write(LuaUInt64::BytesToUInt64(value));
}

} // namespace

ClassTable binaryReader() {
    // A reader can start from a buffer or straight from a Lua string, where nil throws.
    // ReadAllBytes asks for length() bytes without setting the position first, so call it before
    // other reads. ReadBytes gives a Lua string, ReadOctets a new buffer object.
    return Class<BinaryReader>()
        .method<&BinaryReader::Read<bool>>("ReadBoolean")
        .method<&BinaryReader::Read<std::uint8_t>>("ReadByte")
        .method<&BinaryReader::Read<double>>("ReadDouble")
        .method<&BinaryReader::Read<std::int16_t>>("ReadInt16")
        .method<&BinaryReader::Read<std::int32_t>>("ReadInt32")
        .method<&BinaryReader::Read<std::int8_t>>("ReadSByte")
        .method<&BinaryReader::Read<float>>("ReadSingle")
        .method<&BinaryReader::Read<std::uint16_t>>("ReadUInt16")
        .method<&BinaryReader::Read<std::uint32_t>>("ReadUInt32")
        .method<&BinaryReader::ReadString>("ReadString")
        .function<[](Octets& octets) { return make<BinaryReader>(octets); }>("Create")
        .function<[](Text text) { return make<BinaryReader>(Octets(bytesOf(given(text)))); }>(
            "CreateFromLuaString")
        .raw<&readBytes>("ReadBytes")
        .method<[](BinaryReader& reader, std::int32_t count) {
            return make<Octets>(reader.ReadBytes(count));
        }>("ReadOctets")
        .method<[](BinaryReader& reader) { return textOf(reader.ReadBytes(reader.length())); }>(
            "ReadAllBytes")
        .method<&readLong>("ReadInt64")
        .method<&readLong>("ReadUInt64")
        .raw<&readUnicodeString>("ReadUnicodeString")
        .property<&BinaryReader::position>("position")
        .property<&BinaryReader::length>("length");
}

ClassTable binaryWriter() {
    // Reset empties the memory but keeps the writer, so one object can serve for many messages;
    // take the result with ToOctets before that. WriteString refuses nil with an exception,
    // whereas WriteBytes treats a missing text as no bytes.
    return Class<BinaryWriter>()
        .method<&BinaryWriter::Write<bool>>("WriteBoolean")
        .method<&BinaryWriter::Write<std::uint8_t>>("WriteByte")
        .method<&BinaryWriter::Write<double>>("WriteDouble")
        .method<&BinaryWriter::Write<float>>("WriteSingle")
        .method<&BinaryWriter::Write<std::int32_t>>("WriteInt32")
        .method<&BinaryWriter::Write<std::int8_t>>("WriteSByte")
        .method<&BinaryWriter::Write<std::int16_t>>("WriteInt16")
        .method<&BinaryWriter::Write<std::uint32_t>>("WriteUInt32")
        .method<&BinaryWriter::Write<std::uint16_t>>("WriteUInt16")
        .method<[](BinaryWriter& writer, Text text) { writer.WriteString(given(text)); }>("WriteString")
        .constructor("Create")
        .method<[](BinaryWriter& writer) { writer.memory().clear(); }>("Reset")
        .method<[](BinaryWriter& writer) { return make<Octets>(writer.memory()); }>("ToOctets")
        .raw<&writeBytes>("WriteBytes")
        .method<&writeLong>("WriteInt64")
        .method<&writeLong>("WriteUInt64")
        .method<[](BinaryWriter& writer, Octets& octets) { writer.WriteBytes({octets}); }>("WriteOctets");
}

} // namespace Bindings
