#pragma once

namespace OmbraEngine {

class RenderTexture;

// What a component hears of the camera on its own node, while it is active and enabled.
class CameraListener {
public:
    virtual void OnPreRender() {}
    virtual void OnPostRender() {} // also when the rendering was broken off, so that it can put things back

protected:
    ~CameraListener() = default;
};

// A component that changes the finished picture of the camera on its node. Each gets what the one before it
// has drawn.
class ImageEffect {
public:
    virtual void OnRenderImage(RenderTexture& source, RenderTexture* destination) = 0; // none: the screen

protected:
    ~ImageEffect() = default;
};

} // namespace OmbraEngine
