#include "host/lua/LuaEnum.h"

using namespace LuaInterface;

namespace Bindings {

// Scripts may name these, but no member takes or gives one.
std::vector<EnumTable> withIdleEnums(std::vector<EnumTable> others) {
    static const EnumTable idle[]{
        {"OmbraEngine.AudioReverbPreset", "Off Room Hall"},
        {"OmbraEngine.AudioSpeakerMode", "Mono Stereo Surround"},
        {"OmbraEngine.AudioType", "Unknown Samples Compressed"},
        {"OmbraEngine.BusyIndicatorSize", "Small Large"},
        {"OmbraEngine.BusyIndicatorStyle", "None Light Dark"},
        {"OmbraEngine.CalendarIdentifier", "Gregorian"},
        {"OmbraEngine.CalendarUnit", "Year Month Day Hour Minute Second"},
        {"OmbraEngine.CollisionDetection", "Discrete Continuous"},
        {"OmbraEngine.CollisionDetection2D", "Discrete Continuous"},
        {"OmbraEngine.CollisionFlags", "None Side Top Bottom=4"},
        {"OmbraEngine.ConnectionError", "None Failed Refused"},
        {"OmbraEngine.ConnectionTesterStatus", "Unknown Reachable Unreachable"},
        {"OmbraEngine.DeviceGeneration", "Unknown"},
        {"OmbraEngine.DisconnectionKind", "Closed Lost"},
        {"OmbraEngine.EventModifiers", "None Shift Control Alt=4"},
        {"OmbraEngine.ForceMode", "Continuous Impulse"},
        {"OmbraEngine.ImagePosition", "Left Above Alone None"},
        {"OmbraEngine.JointMotion", "Fixed Limited Free"},
        {"OmbraEngine.JointProjection", "None Position"},
        {"OmbraEngine.LocationServiceStatus", "Stopped Starting Running Failed"},
        {"OmbraEngine.MasterServerEvent", "Registered Refused ListReceived"},
        {"OmbraEngine.MaterialCombineMode", "Average Minimum Maximum Product"},
        {"OmbraEngine.NavigationPathStatus", "Whole Partial None"},
        {"OmbraEngine.NetworkLogLevel", "None Some All"},
        {"OmbraEngine.NetworkPeerType", "None Server Client"},
        {"OmbraEngine.NotificationType", "None Text Sound"},
        {"OmbraEngine.ObstacleAvoidance", "None Low High"},
        {"OmbraEngine.OffMeshLinkType", "Placed Drop Jump"},
        {"OmbraEngine.ProceduralMaterialInput", "Number Color Texture"},
        {"OmbraEngine.ProceduralMaterialOutput", "Color Normal Height"},
        {"OmbraEngine.ProceduralMaterialQuality", "Low High"},
        {"OmbraEngine.ProceduralMaterialState", "Waiting Ready"},
        {"OmbraEngine.ProceduralMaterialUpdate", "OnLoad OnRequest"},
        {"OmbraEngine.RemoteCallMode", "Server Others All"},
        {"OmbraEngine.RigidBodyConstraints", "None Position Rotation"},
        {"OmbraEngine.RigidBodyInterpolation", "Off On"},
        {"OmbraEngine.RigidBodyInterpolation2D", "Off On"},
        {"OmbraEngine.RotationDrive", "PerAxis Spherical"},
        {"OmbraEngine.SleepMode2D", "Never Awake Asleep"},
        {"OmbraEngine.StateSynchronization", "None Reliable Unreliable"},
        {"OmbraEngine.TextClipping", "None Clip"},
    };
    for (const EnumTable& table : idle) others.push_back(table);
    return others;
}

} // namespace Bindings
