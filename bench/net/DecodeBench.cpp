/*
 * Times taking a byte stream apart into protocols, for several lengths of stream and sizes of
 * piece, against a plain copy of the same bytes. smallProtocols encodes the stream before the
 * clock starts; decode feeds it to a fresh ProtocolReader through one reused buffer and counts
 * what comes out.
 */
#include "net/ProtocolReader.h"

#include <benchmark/benchmark.h>

using namespace KORV;

namespace {

// Small protocols, as a game server sends them: 20 bytes each on the average.
OctetsStream smallProtocols(std::int64_t count) {
    // Payloads run from 0 to 36 bytes, about 18 on average; Encode adds the rest.
    OctetsStream stream;
    for (std::int64_t i = 0; i < count; ++i)
        CommonData(PROTOCOL_GAMEDATASEND, make<OctetsStream>(std::string(i % 37, 'x'))).Encode(stream);
    return stream;
}

void report(benchmark::State& state, std::int64_t count, const OctetsStream& stream) {
    state.SetItemsProcessed(state.iterations() * count);
    state.SetBytesProcessed(state.iterations() * stream.size());
}

// So many protocols, in pieces of so many bytes.
void decode(benchmark::State& state) {
    const OctetsStream stream = smallProtocols(state.range(0));
    const std::size_t piece = state.range(1);
    Octets received(65536);
    for (auto _ : state) {
        ProtocolReader reader;
        std::int64_t decoded = 0;
        // The last piece may be shorter, hence the minimum. A piece of 1 << 30 is larger than any
        // of these streams, so everything arrives at once.
        for (Bytes rest = stream; !rest.empty(); rest = rest.subspan(std::min(piece, rest.size()))) {
            received.replace(rest.first(std::min(piece, rest.size())));
            reader.add(received);
            while (reader.next()) ++decoded;
        }
        // Keeps a reader that drops protocols from passing as a fast one.
        if (decoded != state.range(0)) state.SkipWithError("protocols are missing");
    }
    report(state, state.range(0), stream);
}

// The yardstick: the same bytes, copied in one go.
void plainCopy(benchmark::State& state) {
    const OctetsStream stream = smallProtocols(state.range(0));
    Octets copy(stream.size());
    for (auto _ : state) {
        copy.replace(stream);
        benchmark::DoNotOptimize(copy.buffer().data());
        // Makes the compiler treat the copied bytes as read, so it cannot drop the copy.
        benchmark::ClobberMemory();
    }
    report(state, state.range(0), stream);
}

BENCHMARK(decode)
    ->ArgNames({"protocols", "piece"})
    ->ArgsProduct({{1000, 100000, 1000000}, {1, 100, 65536, 1 << 30}})
    ->Unit(benchmark::kMicrosecond);
BENCHMARK(plainCopy)
    ->ArgName("protocols")
    ->Arg(1000)
    ->Arg(100000)
    ->Arg(1000000)
    ->Unit(benchmark::kMicrosecond);

} // namespace
