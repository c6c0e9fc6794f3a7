#pragma once

#include "engine/rendering/RendererWatcher.h"
#include "environment/grass/GrassBuilder.h"

#include <unordered_map>

// A patch of grass whose blades bend when somebody passes. Its material does the bending: the patch writes
// how much, and since when, into the second texture coordinates of a blade's tips.
class InteractiveGrass final : public OmbraEngine::RendererWatcher {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();
    using Vector3 = OmbraEngine::Vector3;

    // Where its blades are, in the world and in the mesh. Odd rows lie half a cell to the left.
    int xCount = 10, zCount = 10;
    float size = 0.5f, sizeInput = 0.5f; // of a cell; only authoring tools read the second
    bool IsSparse = false;               // only the cells of the mask hold a blade
    GrassGrid::Mask grassesMask;
    std::vector<int> grassIdOffset; // the blades before each row
    int eachGrassVerticeCount = 8;
    std::vector<int> topGrassIDs{2, 3, 6, 7}; // the tips among those vertices
    void SetGrassParameters(int columns, int rows, float spacing, int verticesPerBlade,
                            std::vector<int> tips);
    void UpdateGrassLineInfos();

    // Blades by their place in the patch's space; -1 is none.
    bool IsLocalPosInRange(Vector3 localPos) const;
    int GetIDByCoord(int x, int z) const;
    int GetIDByLocalPos(Vector3 localPos) const;
    // Those in a square around it. One with more than 2^20 samples has none.
    std::vector<int> GetIDsByLocalPos(Vector3 localPos, float influencedSize) const;

    // Shakes reach the mesh at the end of the frame. A patch that is inactive or has gone out of sight takes
    // none.
    float shakeTimeMultiplier = 1;
    bool ShakeAt(Vector3 position, float amount, float influencedSize); // each blade at most once a second
    bool ShakeAt(Vector3 position, float amount);
    void ShakeAtLocal(Vector3 localPos, float amount);
    void Shake(int grassID, float amount);

    // For authoring: see GrassBuilder.
    float grassSize = 1.1f, heightMultiply = 1, sizeRandom = 0.5f, rotateRandom = 0.5f;
    GrassBuilder::UVlayout uvLayout = GrassBuilder::UVlayout::One;
    OmbraEngine::Vector4 uvWeights{0.4f, 0.3f, 0.2f, 0.1f};
    Ref<OmbraEngine::Mesh> Create(const OmbraEngine::Terrain* terrain);

    void Awake() override;
    void OnDestroy() override;
    void LateUpdate() override;
    void OnBecameVisible() override { m_shakes.disabled = false; }
    void OnBecameInvisible() override { m_shakes.disabled = true; }

private:
    GrassGrid grid() const { return {xCount, zCount, grassesMask}; }
    OmbraEngine::Mesh* ownMesh() const; // null when it has none
    bool takesShakes() const;
    bool IsIDJustShaked(int grassID) const;

    struct ShakedID {
        int grassID;
        float amount;
    };
    struct RecentShake {
        int grassID = -1;
        double time = -100;
    };
    struct Shakes {
        bool disabled = false;
        std::vector<ShakedID> queued;
        std::unordered_map<int, std::size_t> places; // in the queue, by blade
        std::array<RecentShake, 16> recent;          // a ring
        std::size_t nextRecent = 0;
    };
    NotCopied<Shakes> m_shakes;
};
