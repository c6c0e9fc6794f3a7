#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/rendering/Camera.h"

// Fills a camera's view with the MovieTexture on its node: it hangs the node below that camera and gives it a
// quad, which is cut off rather than squeezed. Without a movie or its material it destroys the node.
class UIMovieBackground final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    // Each change builds the quad anew.
    void setCam(OmbraEngine::Camera* camera); // null: the main one
    float Dist2Came() const { return dist2Cam; }
    void setDist2Came(float distance); // one that is too near goes half a unit beyond the near plane
    float Aspect() const { return aspect; }
    void setAspect(float widthByHeight);

    void GenerateScreenMesh();

    void Start() override;
    void Update() override;

private:
    float dist2Cam = 0.3f;
    float aspect = 1.777778f;
    Weak<OmbraEngine::Camera> m_cam;

    struct Built {
        float camAspect = 0, camFieldOfView = 0;
        bool inited = false;
    };
    NotCopied<Built> m_built;
};
