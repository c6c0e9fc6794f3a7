/*
 * Rewrites matched text through captors that write to a sink. Root hands the sink from
 * ProcessCapture to the captors inside; a rewriting captor announces its part with BeginAppend,
 * closes it with EndAppend, and returns the sink that the captors within it will find. RemainSink
 * uses these announcements to copy the text between parts, so they must come in the order of the
 * text. SetArray works apart from this and stores captures in a vector.
 */
#include "util/peg/PegUtility.h"

namespace PegUtility {
namespace ReplaceCaptor {
namespace {

struct StringSink : IStringSink {
    explicit StringSink(std::u16string& out) : out(out) {}
    void Append(std::u16string_view text) override { out += text; }
    std::u16string& out;
};

// For what lies inside a part that has been written already.
struct NoSink : IStringSink {
    void Append(std::u16string_view) override {}
};

struct CleanSink : IStringSink {
    // Begin and end of inner parts are not passed on: CustomCaptor has already announced the whole
    // part to base, and a RemainSink there would copy text for them.
    explicit CleanSink(SinkRef base) : base(std::move(base)) {}
    void Append(std::u16string_view text) override { base->Append(text); }
    const SinkRef base;
};

// Copies the text between the parts that the captors write.
struct RemainSink : CleanSink {
    RemainSink(SinkRef base, int position) : CleanSink(std::move(base)), position(position) {}
    void BeginAppend(const Substring& capture, const std::any&) override {
        // For a1b22c, the part at 1 copies 0 to 1, the a, and its end moves position to 2; the
        // part at 3 copies 2 to 3, the b, and its end moves it to 5. The closing empty part at 6
        // copies the c.
        base->Append(Substring(capture.WholeString(), position, capture.Begin() - position));
        position = capture.Begin();
    }
    void EndAppend(const Substring& capture) override { position = capture.End(); }
    int position;
};

const SinkRef& sinkOf(const CaptorState& state) {
    // Finds only an any that holds exactly a SinkRef, not a shared_ptr to a derived sink.
    const auto* sink = std::any_cast<SinkRef>(&state.Environment());
    if (!sink || !*sink)
        throw Peg::PatternException("a rewriting captor has no sink: put Root around the grammar, "
                                    "and hand a SinkRef to ProcessCapture");
    return *sink;
}

template <class Text> Captor write(Text text, std::any id) {
    return [text = std::move(text), id = std::move(id)](CaptorState& state) -> std::any {
        const SinkRef& sink = sinkOf(state);
        // Computed before BeginAppend, so that a delegate that throws leaves the sink as it was.
        const auto replacement = text(state);
        sink->BeginAppend(state.Capture(), id);
        sink->Append(replacement);
        sink->EndAppend(state.Capture());
        static const SinkRef none = std::make_shared<NoSink>();
        return none;
    };
}

} // namespace

SinkRef Sink(std::u16string& out) { return std::make_shared<StringSink>(out); }
Captor Root() { return Peg::ForwardProcessParamCaptor(); }

Captor Replace(std::u16string replacement, std::any id) {
    return write([text = std::move(replacement)](CaptorState&) -> std::u16string_view { return text; },
                 std::move(id));
}
Captor Replace(ReplaceDelegate replacement, std::any id) {
    return write([text = std::move(replacement)](
                     CaptorState& state) { return text(state.Capture(), state.ProcessParam()); },
                 std::move(id));
}
// Adds no text, but a RemainSink around it still hears of the part and so skips what it matched.
Captor Remove(std::any id) { return Replace(std::u16string(), std::move(id)); }
Captor Remain(std::any id) {
    return write([](CaptorState& state) { return state.Capture().Value(); }, std::move(id));
}

Captor RemainByDefault(std::any id) {
    return CustomCaptor(
        [](const SinkRef& sink, CaptorState& state) -> SinkRef {
            // Begins at the capture, as the text before it is left to the sink around.
            return std::make_shared<RemainSink>(sink, state.Capture().Begin());
        },
        [](const SinkRef&, CaptorState& state, const std::any& inner) {
            // Beginning an empty part at the end copies the rest.
            const Substring& capture = state.Capture();
            // The cast relies on the SinkRef return type above: with a shared_ptr to RemainSink in
            // the any it would throw.
            std::any_cast<SinkRef>(inner)->BeginAppend({capture.WholeString(), capture.End(), 0}, {});
        },
        std::move(id));
}
Captor CleanByDefault(std::any id) {
    return CustomCaptor(
        [](const SinkRef& sink, CaptorState&) -> SinkRef { return std::make_shared<CleanSink>(sink); },
        nullptr, std::move(id));
}

Captor CustomCaptor(OnPreProcess onPreProcess, OnPostProcess onPostProcess, std::any id) {
    return Captor(
        [=](CaptorState& state) -> std::any {
            const SinkRef& sink = sinkOf(state);
            sink->BeginAppend(state.Capture(), id);
            return onPreProcess ? onPreProcess(sink, state) : sink;
        },
        [=](CaptorState& state, const std::any& childEnvironment) {
            const SinkRef& sink = sinkOf(state);
            if (onPostProcess) onPostProcess(sink, state, childEnvironment);
            sink->EndAppend(state.Capture());
        });
}

} // namespace ReplaceCaptor

Captor SimpleSink::SetArray(int index) {
    return [index](CaptorState& state) {
        const auto* slices = std::any_cast<std::vector<Substring>*>(&state.Environment());
        if (!slices || !*slices)
            throw Peg::PatternException("SetArray has no array: put Root around the grammar, "
                                        "and hand a std::vector<Substring>* to ProcessCapture");
        // Checked only now, as the array's size is not known when the grammar is built. A later
        // capture with the same index overwrites the earlier one.
        if (index < 0 || index >= std::ssize(**slices))
            throw ArgumentOutOfRangeException("index", "outside of the array");
        (**slices)[index] = state.Capture();
    };
}

} // namespace PegUtility
