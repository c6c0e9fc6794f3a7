#pragma once

#include "engine/graphics/PropertyId.h"

// What the shaders of a scene call the values that they get from its sky.
namespace SkyNames {

using OmbraEngine::PropertyId;

// For all of them.
inline const PropertyId lightMapMultiply{"tevLightMapMultiply"}, lightMapContrast{"tevLightMapContrast"};
inline const PropertyId dayNight{"tevLightDayNight"}, fogTexture{"qx_FogTexture"};
inline const PropertyId altitudeFogColor{"tevAltitudeFogColor"}, altitudeFogParams{"tevAltitudeFogParams"};

// In the materials of the sky itself.
inline const PropertyId blend{"_Blend"}, sourceSky{"_MainTex"}, targetSky{"_MainTex2"};
inline const PropertyId sourceClouds{"_SourceCloudColor"}, targetClouds{"_TargetCloudColor"};
inline const PropertyId softness{"_Softness"}, altitudeOffset{"_AltitudeOffset"}, overrideY{"_OverrideY"};

} // namespace SkyNames
