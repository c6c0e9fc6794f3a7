#include "services/ToskelWrapper.h"
#include "tests/app/services/ServicesGame.h"

namespace {

TEST_F(ServicesGame, TheScreenRecorderAnswersOnceAndAfterInit) {
    EXPECT_EQ(run("D = DovraScreenSDK D.SetEnableLog(false) D.SetCheckSDKFeatureHandler(say) "
                  "D.CheckSDKFeature() return said()"),
              "");
    EXPECT_FALSE(logged("Quell DovraSDK is not init now!"));
    check({
        {"D.Init() D.CheckSDKFeature() D.CheckSDKFeature() return said()", "false false"},
        {"D.SetStopMomentsRecordingHandler(function(...) say(...) D.SetStopMomentsRecordingHandler(say) end) "
         "for _ = 1, 3 do D.StopMomentsRecording() end return said()",
         "0; 0"},
        {"D.SetCheckSDKPermissionHandler(nil)", "SetCheckSDKPermissionHandler: param#1 must be a function."},
        {"D.GenerateMomentsVideo({}, 'title')",
         "GenerateMomentsVideo need totally 3 parameters, but here has 2 parameter(s) now."},
        {"D.GenerateMomentsVideo(nil, 5, 7) D.GenerateMomentsVideo({1.9}, 12, {2, k = true})", ""},
        {"D.GenerateMomentsVideo({'x'}, true, nil)", "number expected", error},
        {"D.GenerateMomentsVideo({}, true, 7)", "GenerateMomentsVideo: param#2 must be a string."},
        {"D.GenerateMomentsVideo({}, '', {2, ['1'] = 3})", "twice", error},
        {"D.SetCheckSDKFeatureHandler(say) ToskelWrapper.ReportEvent('name') return "
         "ToskelEventItem.toskelEnter",
         "10"},
    });
    restart();
    EXPECT_EQ(run("DovraScreenSDK.RefreshVarnelTicket('id', 'secret', 1, 'secret') DovraScreenSDK.Init() "
                  "DovraScreenSDK.CheckSDKFeature() return said()"),
              "");
    EXPECT_TRUE(logged("Quell DovraSDK is not init now!"));
    EXPECT_FALSE(logged("secret"));
}

TEST_F(ServicesGame, TheStartReadsThePerformanceSettings) {
    const auto startWith = [&](const char* settings) {
        end();
        write("shipped/toskelconfig.xml", settings);
        begin();
        return application->step();
    };
    EXPECT_EQ(startWith("<toskel debug='TRUE' enable=' false '/>"), HostApplication::Step::Done);
    EXPECT_FALSE(ToskelWrapper::isEnabled());
    EXPECT_EQ(startWith("<toskel debug='True'/>"), HostApplication::Step::Services);
    EXPECT_TRUE(logged("enable of toskelconfig.xml must be True or False"));
}

} // namespace
