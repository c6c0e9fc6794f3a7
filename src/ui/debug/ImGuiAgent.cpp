/*
 * Shows an ImGui interface in the scene, with a node for each mesh of its draw data and a
 * transparent image over it that catches touches. Awake makes the roots, texture, material and
 * context. Update then fits the area to the camera, feeds the input, raises onRender within a GUI
 * frame and hands the result to showMeshes. The library works on one current context, so each
 * agent switches to its own for the frame and back afterwards.
 */
#include "ui/debug/ImGuiAgent.h"

#include "engine/Engine.h"
#include "engine/KeyCode.h"
#include "engine/rendering/MeshFilter.h"
#include "engine/rendering/MeshRenderer.h"
#include "engine/ui/Canvas.h"
#include "ui/graphics/GraphicRaycaster.h"
#include "ui/graphics/Image.h"
#include "util/math/Stored.h"

#include <fmt/format.h>

using namespace OmbraEngine;
using namespace OrvelMobile;

constinit TypeInfo ImGuiAgent::Type{describe<ImGuiAgent, ScriptBehaviour>("ImGuiAgent")};

std::span<const Field> ImGuiAgent::fields() {
    static constexpr Field all[]{
        stored<&ImGuiAgent::worldCamera>("worldCamera"),    stored<&ImGuiAgent::standardSize>("standardSize"),
        stored<&ImGuiAgent::_sortingOrder>("sortingOrder"), stored<&ImGuiAgent::_shader>("shader"),
        stored<&ImGuiAgent::onRender>("onRender"),
    };
    return all;
}

namespace {

constexpr Vector3 ROOT_STANDARD_SCALE{1, -1, -1}; // the GUI's y runs downwards

// In the order of the GUI's keys.
constexpr KeyCode MAPPED_KEYCODES[]{
    KeyCode::Tab,      KeyCode::Left,   KeyCode::Right,  KeyCode::Up,     KeyCode::Down,   KeyCode::PageUp,
    KeyCode::PageDown, KeyCode::Home,   KeyCode::End,    KeyCode::Insert, KeyCode::Delete, KeyCode::Backspace,
    KeyCode::Space,    KeyCode::Return, KeyCode::Escape, KeyCode::A,      KeyCode::C,      KeyCode::V,
    KeyCode::X,        KeyCode::Y,      KeyCode::Z,
};

// Makes a context the current one, and then the one before it again: an agent can be made in another's event.
class WithContext {
public:
    explicit WithContext(std::shared_ptr<GuiContext> context) : m_context(std::move(context)) {
        imgui_SetCurrentContext(m_context.get());
    }
    WithContext(const WithContext&) = delete;
    ~WithContext() { imgui_SetCurrentContext(m_before); }

private:
    std::shared_ptr<GuiContext> m_context; // it stays when its agent is destroyed meanwhile
    // Read before the constructor's body makes the switch, as members are initialized first. Read
    // later, it would be the agent's own context, and the former one would be lost.
    GuiContext* m_before = currentGuiContext();
};

void stretchOverParent(RectTransform& rectangle) {
    rectangle.setAnchorMin({0, 0});
    rectangle.setAnchorMax({1, 1});
    rectangle.setOffsetMin({0, 0});
    rectangle.setOffsetMax({1, 1});
    rectangle.setLocalScale(Vector3::one());
    rectangle.setLocalPosition({});
    rectangle.setLocalRotation(Quaternion::identity());
}

} // namespace

void ImGuiAgent::setSortingOrder(int order) {
    if (std::exchange(_sortingOrder, order) == order || !_eventMaskRoot) return;
    if (Canvas* canvas = _eventMaskRoot->GetComponent<Canvas>()) canvas->setSortingOrder(order);
}

void ImGuiAgent::setShader(Shader* shader) {
    _shader = shader;
    // A material that exists takes the shader at once. Before Awake only the field is set, and
    // Awake makes the material from it.
    if (m_state.material) m_state.material->shader = shader;
}

SceneNode* ImGuiAgent::addNode(std::string name, const SceneNode& parent) const {
    SceneNode* node = SceneNode::Create(std::move(name), parent.transform());
    node->setLayer(sceneNode()->layer());
    return node;
}

void ImGuiAgent::Awake() {
    const auto newRoot = [this](Weak<SceneNode>& root, const char* name) {
        // A root that is already there goes first, so that running this again leaves one of each.
        Destroy(root.get());
        root = addNode(name, *sceneNode());
        root->transform()->setLocalScale(ROOT_STANDARD_SCALE);
    };
    newRoot(_root, "root");
    newRoot(_eventMaskRoot, "event-masks");
    Canvas* canvas = _eventMaskRoot->AddComponent<Canvas>();
    canvas->setOverrideSorting(true);
    canvas->setSortingOrder(32767);
    _eventMaskRoot->AddComponent<UI::GraphicRaycaster>();

    // Has to exist before createContext, which fills it from the font atlas.
    m_state.texture = make<Texture2D>(0, 0, TextureFormat::RGBA32);
    m_state.material = make<Material>(_shader ? _shader.get() : Shader::Find("UI/ImGui"));
    createContext();
    fitViewport();
}

// Without it, its windows would go on stopping touches.
void ImGuiAgent::OnDestroy() {
    // Taken out first, so that a later Update finds no context and returns. The context itself
    // ends with this local, unless a WithContext still holds it because the agent is destroyed
    // during its own onRender.
    const State gone = std::exchange<State>(m_state, {});
    m_state.viewportSize = gone.viewportSize;
    for (const ImGuiBridge::ImDrawData::Meshes* meshes : {&gone.meshes, &gone.meshPool})
        for (const Ref<Mesh>& mesh : *meshes) Destroy(mesh.get());
    Destroy(gone.texture.get());
    Destroy(gone.material.get());
    Destroy(_root.get());
    Destroy(_eventMaskRoot.get());
}

void ImGuiAgent::createContext() {
    GuiContext* const before = currentGuiContext();
    m_state.context.reset(imgui_CreateContext(), imgui_DestroyContext);
    // Creating a context can make it the current one. The former is put back before WithContext
    // notes what to return to, or the new one would stay current after this method.
    imgui_SetCurrentContext(before);

    const WithContext current(m_state.context);
    // GUI key 0 becomes Tab, 1 becomes Left and so on, which is why the table's order matters.
    // feedInput reports the keys under the same KeyCode numbers.
    for (int key = 0; const KeyCode code : MAPPED_KEYCODES) imgui_IO_SetKeyMap(imgui_IO(), key++, int(code));
    ImGuiBridge::ImFontAtlas::FromPtr(imgui_IO_FontAtlas(imgui_IO())).Fill(*m_state.texture);
}

// The GUI's top left pixel comes to that corner of an area around the agent's node. False when there is none.
bool ImGuiAgent::fitViewport() {
    if (!worldCamera) return false;
    const float aspect = worldCamera->aspectRatio();
    const auto [width, height] = standardSize;
    // The area holds at least the standard size and grows along one side to the camera's shape. A
    // standard of 1280 by 720 becomes 1440 by 720 at an aspect of 2, and 1280 by 1280 at an aspect
    // of 1.
    const Vector2 size = m_state.viewportSize =
        aspect > width / height ? Vector2{height * aspect, height} : Vector2{width, width / aspect};
    // An aspect of 0 or one that isn't finite ends here, and Update skips the frame.
    if (!(isFinite(size) && size.x > 0 && size.y > 0)) return false;
    for (SceneNode* root : {&*_root, &*_eventMaskRoot}) {
        root->transform()->setLocalScale(ROOT_STANDARD_SCALE);
        // For an area of 1440 by 720 both roots go to (-720, 360), its top left corner.
        root->transform()->setLocalPosition({-size.x / 2, size.y / 2, 0});
    }
    return true;
}

// Where its ray meets the world's plane z = 0, before the camera or behind it.
Vector2 ImGuiAgent::mousePosition() const {
    const Ray ray = worldCamera->ScreenPointToRay(Engine::current().input.mousePosition().withZ(0));
    // From z = -10 with a direction z of 0.5 the plane is 20 along the ray. A ray parallel to the
    // plane never meets it, so its origin is taken instead of dividing by zero.
    const Vector3 hit = ray.GetPoint(ray.direction.z == 0 ? 0 : -ray.origin.z / ray.direction.z);
    const Vector3 local = transform()->InverseTransformPoint(hit) / ROOT_STANDARD_SCALE.x;
    // Undoes the roots' offset and turns y over: in an area of 1440 by 720 the local point (-720,
    // 360) becomes (0, 0).
    return Vector2{local.x, -local.y} + m_state.viewportSize / 2;
}

// Needs the agent's context to be current, as imgui_IO gives the data of the current one. It has
// to come before imgui_NewFrame, which works from this input.
void ImGuiAgent::feedInput() const {
    ImGuiIO* io = imgui_IO();
    imgui_IO_SetDisplaySize(io, ImGuiBridge::toNative(m_state.viewportSize));
    // The library's time can't stand still.
    imgui_IO_SetDeltaTime(io, std::fmax(Engine::current().time.deltaTime, 1e-6f));

    const Input& input = Engine::current().input;
    imgui_IO_SetMousePos(io, ImGuiBridge::toNative(mousePosition()));
    for (const int button : {0, 1}) imgui_IO_SetMouseDown(io, button, input.GetMouseButton(button));
    imgui_IO_SetMouseWheel(io, input.mouseScrollDelta().y, input.mouseScrollDelta().x);

    for (const KeyCode code : MAPPED_KEYCODES) imgui_IO_SetKeyDown(io, int(code), input.GetKey(code));
    const auto either = [&](KeyCode left, KeyCode right) {
        return input.GetKey(left) || input.GetKey(right);
    };
    imgui_IO_SetKeyboardModifier(io, either(KeyCode::LeftCtrl, KeyCode::RightCtrl),
                                 either(KeyCode::LeftShift, KeyCode::RightShift),
                                 either(KeyCode::LeftAlt, KeyCode::RightAlt), false);
    ImGuiBridge::IO_AddInputChars(io, input.inputString());
}

void ImGuiAgent::Update() {
    if (!worldCamera || !m_state.context) return;
    // Done once, in the first Update that has a camera and a context. It comes before fitViewport,
    // because stretching resets the scale and position that fitViewport gives the masks' root.
    if (!std::exchange(m_state.isStretched, true)) {
        stretchOverParent(*rectTransform());
        stretchOverParent(*_eventMaskRoot->GetComponent<RectTransform>());
    }
    if (!fitViewport()) return;
    // The new context gets its key map and font texture in there too, so the frame can go on with
    // it.
    if (isBroken(*m_state.context)) createContext();

    const WithContext current(m_state.context);
    feedInput();
    imgui_NewFrame();
    // An exception from a listener is only logged, so that the frame begun above is still ended.
    // Otherwise the next imgui_NewFrame would come in the middle of this one.
    try {
        onRender->Invoke(this);
    } catch (const HostException& failure) {
        Log::warning(fmt::format("An error occurred while rendering ImGui: {}", failure.message()));
    } catch (const std::exception& failure) {
        Log::warning(fmt::format("An error occurred while rendering ImGui: {}", failure.what()));
    }
    imgui_EndFrame();
    imgui_Render();
    // A listener may have destroyed the agent. The GUI frame is still finished, on the context
    // that WithContext holds, but nothing is shown.
    if (!hasLeft()) showMeshes();
}

void ImGuiAgent::showMeshes() {
    ImGuiBridge::ImDrawData::Fill(m_state.meshes, m_state.meshPool);
    // Never shrinks: when 3 meshes follow 5, the nodes of slots 3 and 4 are only made inactive and
    // serve again later.
    m_state.shown.resize(std::max(m_state.shown.size(), m_state.meshes.size()));
    for (std::size_t i = 0; i < m_state.shown.size(); ++i) {
        auto& [child, eventMask] = m_state.shown[i];
        if (!child) {
            child = addNode(fmt::format("imgui_render_child ({0})", i), *_root);
            MeshRenderer* renderer = child->AddComponent<MeshRenderer>();
            renderer->propertyBlock.SetTexture("_MainTex", m_state.texture.get());
            renderer->sortingOrder = 32760;
        }
        if (!eventMask) {
            eventMask = addNode(fmt::format("imgui_render_eventmask ({0})", i), *_eventMaskRoot);
            // Nobody sees this image. It is there for the raycaster on the masks' root to hit, so
            // that touches on the GUI stop at it.
            eventMask->AddComponent<UI::Image>()->setColor(Color::transparent());
        }
        const bool isUsed = i < m_state.meshes.size();
        if (isUsed) {
            child->getOrAddComponent<MeshFilter>()->sharedMesh = m_state.meshes[i];
            child->getOrAddComponent<MeshRenderer>()->setSharedMaterial(m_state.material.get());
            const Bounds bounds = m_state.meshes[i]->bounds();
            // fitViewport places both roots alike, so the mesh's own coordinates serve for the
            // mask. Bounds from (100, 50) to (300, 150) give it a size of 200 by 100.
            RectTransform& blocker = *eventMask->transform()->asRect();
            blocker.setSizeDelta(bounds.size().xy());
            blocker.setAnchoredPosition(bounds.center.xy());
        }
        for (SceneNode* node : {child.get(), eventMask.get()}) node->SetActive(isUsed);
    }
}
