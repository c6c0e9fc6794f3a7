/*
 * Loads sound banks described by an info file and checks when they are kept, freed, replaced or
 * refused, mostly by the memory they take and by whether an event can be started.
 * FMODResourceManager is reached both from Lua, as Banks, and directly from C++. An init reads the
 * info and the master banks; other banks come in with the first event that needs them, unless all
 * are asked for. The asynchronous init reads files on a thread, and its result takes effect on the
 * main thread, either in a wait or in the sound pass. Log texts are compared as well, since bad
 * input is mostly reported there.
 */
#include "tests/app/sound/SoundGame.h"

#include "audio/FMODResourceManager.h"
#include "host/log/KZDebug.h"

#include <fmt/format.h>

using FMODHelper::FMODResourceManager;

namespace {

using SoundBanks = SoundGame;

// The variant's click lasts 500 ms and the normal one 250, so the length tells which file an event
// came from.
TEST_F(SoundBanks, ABankIsLoadedKeptUnloadedAndComesBackFromAVariant) {
    write("assets/sound/low/UI.bank", "<bank><event path='event:/UI/Click' length='500'/></bank>");
    write("assets/sound/low/Master.strings.bank", "<bank strings='1'></bank>");
    // The masters take 56 and the UI bank 57 more. A reference count doesn't load a bank, it only
    // keeps one that is loaded, and so does a sound that still plays. The last decrease, given
    // false, frees the bank with no call of UnloadUnusedBanks(). Once a sound has ended and its
    // bank is gone, it answers with a length of -1. After init(true) nothing counts as unused, so
    // the memory stays the same.
    story({
        {0,
         "init() masters = memory() ui = 'bank:/UI' "
         "function stays() Banks.UnloadUnusedBanks() return memory() > masters end return masters",
         "56"},
        {0, "return Banks.LoadEvent(click) == Banks.LoadEvent(click:lower()), memory() - masters, stays()",
         "true, 57, false"},
        {0, "Banks.IncreaseBankReferenceCount(ui) Banks.IncreaseBankReferenceCount(ui) return stays()",
         "false"},
        {0, "Banks.LoadEvent(click) Banks.DecreaseBankReferenceCount(ui, true) return stays()", "true"},
        {0, "Banks.DecreaseBankReferenceCount(ui, false) return memory() - masters", "0"},
        {0, "c = started(click) return stays()", "true"},
        {3, "return stays(), c:GetLength(), c:IsOneshot()", "false, -1, false"},
        {0, "return select(2, Debug.GetMemoryAlloc()) >= masters + 57", "true"},

        // The variant has no music, so that plays on. The strings bank is replaced at once.
        {0,
         "c, t = started(click), started(town) Banks.IncreaseBankReferenceCount(ui) "
         "Banks.ChangeVariantName('low') "
         "return c:IsValid(), t:IsValid(), Banks.get_VariantName()",
         "false, true, low"},
        {0, "Banks.UnloadUnusedBanks() return started(click):GetLength()", "0.5"},
        {5, "Banks.DecreaseBankReferenceCount(ui) Banks.UnloadUnusedBanks()"},
        {0,
         "Banks.IncreaseBankReferenceCount(ui) Banks.ChangeVariantName(nil) return "
         "started(click):GetLength()",
         "0.25"},
        {0, "init(true) local all = memory() return stays(), memory() == all", "true, true"},
    });
    // Two increases and two decreases cancel out early on, so the complaint comes from the
    // decrease after the change to "low": the change has dropped the count taken just before it.
    EXPECT_EQ(takeLog(), "can not decrease reference count when count is zero: bank:/UI");
}

TEST_F(SoundBanks, APathIsFoundInTheBankLoadedLast) {
    // The path differs from that of the UI bank only in case, so both name the same event. The
    // unknown element and attribute must not make the bank invalid.
    write("assets/sound/Extra.bank",
          "<bank><other/><event path='EVENT:/ui/click' length='750' x='y'/></bank>");
    run("init(true)");
    const Ref<Studio::Bank> extra =
        FMODResourceManager::Instance()->LoadBankNoCache("sound/Extra.bank", false);
    EXPECT_EQ(run("return started(click):GetLength(), playing()"), "0.75, EVENT:/ui/click=1, 1, 1");
    // Unloading the later bank uncovers the event of the UI bank again, with its 0.25 seconds.
    extra->unload();
    EXPECT_EQ(run("return started(click):GetLength(), playing()"), "0.25, event:/UI/Click=1, 1, 1");
}

TEST_F(SoundBanks, TheScriptsCanPickTheBanksOfAnInfo) {
    // The long brackets let the XML stand in the Lua chunk with its quotes as they are.
    run(fmt::format("info = FMODResourceInfo.LoadFromXml([[{}]])", info));
    // The list has to be assigned back after table.remove() to take effect. Without its last bank
    // the music event is unknown. IsEventPathValid() wants the path in lower case, while
    // LoadEvent() takes either.
    check({
        {"return Banks.LoadEvent(click), Banks.IsEventPathValid(click)", "nil, false"},
        {"Banks.UnloadUnusedBanks()", "NullReferenceException", error},
        {"banks = info.bankInfoList return #banks, info.masterBankPath", "4, bank:/Master"},
        {"info.bankInfoList = {banks[1], nil, banks[3]}", "expected, got nil", error},
        {"table.remove(banks) info.bankInfoList = banks Banks.Init(info, false)", ""},
        {"return Banks.IsEventPathValid(click:lower()), Banks.IsEventPathValid(click), Banks.LoadEvent(town)",
         "true, false, nil"},
        {"FMODResourceInfo.LoadFromXml(nil)", "ArgumentNullException", error},
        {"Banks.Init(nil)", "ArgumentNullException", error},
    });
    EXPECT_EQ(takeLog(), "load event before init: event:/UI/Click\nload event before init: event:/UI/Click\n"
                         "invalid event path: event:/Music/Town");
    // With the log suppressed, a LoadEvent() that finds nothing gives nil without leaving a line.
    KZDebug::Instance()->SetSuppressLog(true);
    EXPECT_EQ(run("return Banks.LoadEvent(click)"), "nil");
    EXPECT_EQ(takeLog(), "");
}

TEST_F(SoundBanks, BadFilesAreToldAndTheGameGoesOn) {
    const char* badBank =
        "failed to load bank: sound/UI.bank (BadFormat)\nfailed to load bank for event: event:/UI/Click";
    // A bank that can't be parsed is reported twice, once for the file and once for the event that
    // needed it.
    const struct {
        const char *file, *text, *told;
        // True where the click can still be played after the failed init: a broken info file
        // leaves the banks of the init before it in place.
        bool clickIsFound = false;
    } cases[]{
        {"info.xml", nullptr, "FMODResourceManager failed to load info file from: sound/info.xml: ", true},
        {"info.xml", "<sounds", "FMODResourceInfo failed to load xml: ", true},
        {"info.xml", "<s><bankInfo><eventInfoList><eventInfo/></eventInfoList></bankInfo></s>",
         "has no eventPath", true},
        {"info.xml", "<s masterBankPath='m'/>",
         "invalid bank path: m.strings\nfailed to load master string bank\ninvalid bank path: m\nfailed to "
         "load master bank"},
        {"Master.bank", nullptr,
         "failed to load bank: sound/Master.bank (FileNotFound)\nfailed to load master bank", true},
        {"Master.strings.bank", "<bank/>",
         "failed to GetEventDescription: event:/UI/Click, since no strings bank is loaded"},
        {"UI.bank", "<bank/>", "failed to GetEventDescription: event:/UI/Click, which bank:/UI lacks"},
        {"UI.bank", "", badBank},
        {"UI.bank", "<bundle/>", badBank},
        {"UI.bank", "<bank><event/></bank>", badBank},
        {"UI.bank", "<bank><vca/></bank>", badBank},
        {"UI.bank", "<bank><event path='a'/><event path='A'/></bank>", badBank},
        {"UI.bank", "<bank><event path='a' length='1.5'/></bank>", badBank},
        {"UI.bank", "<bank><event path='a' fadeOut='-1'/></bank>", badBank},
        {"UI.bank", "<bank><event path='a' loop='yes'/></bank>", badBank},
        {"UI.bank", "<bank><event path='a'><parameter/></event></bank>", badBank},
        {"UI.bank", "<bank><event path='a'><parameter name='p' min='2'/></event></bank>", badBank},
        {"UI.bank", "<bank><event path='a'><parameter name='p' default='nan'/></event></bank>", badBank},
    };
    for (const auto& [name, text, told, clickIsFound] : cases) {
        SCOPED_TRACE(text ? text : name);
        // Each case starts from a good init, so that what survives the bad one can be seen.
        run("init()");
        const std::string file = std::string("assets/sound/") + name;
        // The good file is only moved aside. A null text then leaves no file at all, while an
        // empty one leaves a file without content.
        std::filesystem::rename(folder / file, folder / "good");
        if (text) write(file, text);
        // pcall() turns an exception from init into a log line, so thrown and logged failures are
        // checked in the same way.
        EXPECT_EQ(run("local ok, failure = pcall(init) if not ok then print(failure) end return "
                      "Sound.Create(click) ~= nil"),
                  clickIsFound ? "true" : "false");
        frame();
        const std::string all = takeLog();
        EXPECT_NE(all.find(told), all.npos) << all;
        // The rename also overwrites the bad file, so the next case finds the folder as it was.
        std::filesystem::rename(folder / "good", folder / file);
    }
}

using SoundLoadThreads = SoundGame;

TEST_F(SoundLoadThreads, TheJobReadsAllAndTheMainThreadPutsItInPlace) {
    ASSERT_EQ(run("done = Banks.InitByInfoFilePathAsync('sound/info.xml', true) return done:WaitOne()"),
              "true");
    // With the folder out of the way, the music can only start if the job has read its bank
    // beforehand.
    std::filesystem::rename(folder / "assets/sound", folder / "away");
    // The first wait has used up the signal, so a second one with no time to wait gives false.
    EXPECT_EQ(run("t = started(town) return done:WaitOne_2(0), t:IsStopped()"), "false, false");
    std::filesystem::rename(folder / "away", folder / "assets/sound");

    // Without a call, the sound pass does it.
    const Ref<Studio::EventDescription> old = FMODResourceManager::LoadEvent("event:/ui/click");
    run("done = Banks.InitByInfoFilePathAsync('sound/info.xml')");
    playUntil("done:WaitOne_2(0)");
    // The signal may come after the sound pass of its frame, so one more frame makes sure that the
    // new banks are in place.
    frame();
    EXPECT_FALSE(old->isValid());
    // memory() is read before the click is started, because starting it would load the UI bank on
    // top of the 56.
    EXPECT_EQ(run("return t:IsValid(), memory(), started(click):IsValid()"), "false, 56, true");
    EXPECT_EQ(takeLog(), "");
}

TEST_F(SoundLoadThreads, AJobThatFailsOrIsVoidedStillSignals) {
    write("assets/sound/empty.xml", "<sounds/>");
    write("assets/sound/bad.xml", "<s><bankInfo><eventInfoList><eventInfo/></eventInfoList></bankInfo></s>");
    // Each handle signals, whatever becomes of its job. Of two jobs the later one counts, so the
    // empty info doesn't replace the full one, and a direct init() or ClearStaticState() voids a
    // job that is still under way.
    check({
        {"function later(name) return Banks.InitByInfoFilePathAsync('sound/' .. name .. '.xml') end "
         "function known() return Banks.IsEventPathValid('event:/ui/click') end",
         ""},
        {"return later('missing'):WaitOne(), later('bad'):WaitOne(), Banks.get_isInitFailed(), known()",
         "true, true, false, false"},
        {"local a, b = later('empty'), later('info') return a:WaitOne(), b:WaitOne(), known()",
         "true, true, true"},
        {"local a = later('empty') init() return a:WaitOne(), known()", "true, true"},
        {"local a = later('info') Banks.ClearStaticState() return a:WaitOne(), known()", "true, false"},
    });
    frame();
    EXPECT_TRUE(logged("failed to load info file from: sound/missing.xml"));
    EXPECT_TRUE(logged("has no eventPath"));

    // More jobs than threads, so that the stop may also drop some that haven't begun.
    application->RestartGame();
    std::vector<Ref<WaitHandle>> jobs;
    for (int i = 0; i < 40; ++i)
        jobs.push_back(FMODResourceManager::InitByInfoFilePathAsync("sound/info.xml", true));
    playUntilStarted();
    // The timeout turns a job that was dropped without a signal into a failed check instead of a
    // test that hangs.
    for (const Ref<WaitHandle>& job : jobs) EXPECT_TRUE(job->WaitOne(30000));
    // None of the forty results may reach the restarted game, though each job asked for all banks.
    EXPECT_EQ(FMODResourceManager::Instance(), nullptr);
    EXPECT_EQ(
        run("return Banks.InitByInfoFilePathAsync('sound/info.xml'):WaitOne(), started(click):IsValid()"),
        "true, true");
}

} // namespace
