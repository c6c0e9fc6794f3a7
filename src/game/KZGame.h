#pragma once

#include "host/KZCounter.h"
#include "host/KZTimeManager.h"
#include "host/StartConfig.h"
#include "util/object/Ref.h"

#include <string>

class KZInputCtrl;
class MainCamera;

// The game's root: its clock, its input and its camera, and the packed files that it runs on. Each start
// makes a new one.
class KZGame {
public:
    static KZGame& Instance();
    static void ClearStaticState(); // closes all packages and drops the game

    KZGame();
    ~KZGame();
    KZGame(const KZGame&) = delete;

    const Ref<KZInputCtrl> InputCtrl;
    KZTimeManager TimeMgr;
    const Ref<::MainCamera> MainCamera;
    float AutoConnectTTL = 0; // seconds for which the session holds game commands back
    KZCounter AutoConnectChecker{2.f};

    bool Init(const StartConfig& config); // mounts the packed files; false when one is missing
    void Tick(float deltaTime);
    void LateTick(float deltaTime);

    void InitAutoConnect();   // starts the counter anew, looping
    void UpdateAutoConnect(); // counts both down by the time since the last call; the frame doesn't call it

    // Puts another layer of files behind all others.
    bool AppendFilePackageLayer(const std::string& dir, bool allowSepFile, bool readOnly);

    // Puts a layer before the packages, for plain copies of their compressed files. There is one at most.
    bool OpenUncompressCachePackageLayer(const std::string& dir, bool createNew);

    static void CreateDirectoryNoException(const std::string& dir); // a failure is logged

    static std::string GenerateDeviceInfo(); // what the scripts say of the device; sent at login

private:
    bool mountPackages(const StartConfig& config);

    double m_fLastRealtimeSinceStartup = 0;
    int m_firstPackedPackageLayer = -1; // of all layers, the first with packages
};
