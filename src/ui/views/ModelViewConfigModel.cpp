/*
 * Draws a panel of buttons and sliders for a model view and writes what they give straight back to
 * it. Each OnGUI call runs the buttons first, then the panel's own settings, then the framing, so
 * the sliders already start from what a button has just changed. Offset, rotation and field of
 * view live in the view alone; the panel keeps only its layout and slider settings.
 */
#include "ui/views/ModelViewConfigModel.h"

#include "engine/Engine.h"
#include "engine/gui/GUI.h"
#include "host/scene/KZOmbraHelper.h"
#include "util/object/Field.h"

#include <fmt/format.h>

namespace OmbraEngine::UI {

constinit TypeInfo ModelViewConfigModel::Type{
    describe<ModelViewConfigModel, ScriptBehaviour>("OmbraEngine.UI.ModelViewConfigModel")};

std::span<const Field> ModelViewConfigModel::fields() {
    using C = ModelViewConfigModel;
    static constexpr Field all[]{
        // anchorX goes through its setter because the member is an optional, while the stored
        // value is a plain float.
        stored<&C::outter>("outter"),
        stored<&C::setAnchorX>("anchorX"),
        stored<&C::anchorY>("anchorY"),
        stored<&C::preview>("preview"),
        stored<&C::textureMuti>("textureMuti"),
        stored<&C::sensitivityMuti>("sensitivityMuti"),
        stored<&C::sliderValueMuti>("sliderValueMuti"),
    };
    return all;
}

namespace {

// Turns the model a little aside, and brings its head close.
void focusHead(ModelView& view) {
    // Without a model, a camera or a bone of that name the framing stays as it was.
    if (!view.modelObj() || !view.viewCamera()) return;
    const SceneNode* bone = KZOmbraHelper::FindChildSceneNodeRecursively(*view.modelObj(), "Bip01 Head");
    if (!bone) return;
    const Transform &model = *view.modelObj()->transform(), &eye = *view.viewCamera()->transform();

    // Measured in the model's own space, so that its present place and rotation don't affect the
    // proportions.
    const Vector3 head = model.InverseTransformPoint(bone->transform()->position());
    const float reach = std::max(head.x, head.z);
    // A head at (0.1, 1.6, 0.05) has a reach of 0.1, and 1.6 > 0.3 makes it upright: size is 0.32,
    // and the target lies 0.096 above and 0.08 before the head. A head at (0, 0.5, 1) is not
    // upright: size is 0.48, and the target lies 0.24 before it.
    const bool isUpright = head.y > 3 * reach;
    const float size = isUpright ? head.y * 0.2f : reach * 0.2f * 2.4f;
    const Vector3 target = head + (isUpright ? Vector3{0, 0.3f, 0.25f} : Vector3{0, 0, 0.5f}) * size;

    // Laying the model's direction (1, 0, -2) along the camera's view leaves its front about 27
    // degrees off facing the camera. The second rotation keeps that front but takes its upward
    // direction from the camera, which removes any roll.
    const Quaternion turn =
        Quaternion::FromToRotation(model.TransformDirection({1, 0, -2}).normalized(), eye.forward());
    const Quaternion look = Quaternion::LookRotation(turn * model.forward(), eye.up());
    view.setRotate(look.eulerAngles());
    view.setFOV(15);

    const Vector3 scale = model.lossyScale();
    // Uses the new rotation, not the transform's present one, to find where the target will be
    // once the model is turned.
    const Vector3 inWorld = Matrix4x4::TRS(model.position(), look, scale).MultiplyPoint3x4(target);
    // The distance at which a height of size fills the field of view: half the height over the
    // tangent of half the angle. With size 0.32, scale 1 and 15 degrees that is 0.16 / 0.1317,
    // about 1.2.
    const float distance =
        size * std::max({scale.x, scale.y, scale.z}) / 2 / std::tan(toRadians(view.FOV() / 2));
    const Vector3 offset = model.position() - inWorld + eye.forward() * distance + model.position();
    view.setOffset(KZOmbraHelper::ConvertToLocalPos(view.modelObj()->parent(), offset));
}

std::string framingAsText(const ModelView& view) {
    const Vector3 offset = view.offset(), rotate = view.rotate();
    return fmt::format(
        "[] = {{ offset = {{ x = {0}, y = {1}, z = {2} }}, rotate = {{ x = {3}, y = {4}, z = {5} }}, "
        "fov = {6} }},",
        toText(offset.x), toText(offset.y), toText(offset.z), toText(rotate.x), toText(rotate.y),
        toText(rotate.z), toText(view.FOV()));
}

} // namespace

Rect ModelViewConfigModel::place(float x, float y, float width, float height) const {
    // Worked out at each call, so an unset anchor follows the screen's width: 480 on a screen 1920
    // wide.
    return {anchorX.value_or(float(Engine::current().screen.width) / 4) + x, anchorY + y, width, height};
}

// With its value above it.
float ModelViewConfigModel::slider(float x, float y, float width, float value, float least,
                                   float most) const {
    GUI::Label(place(x, y), toText(value));
    return GUI::HorizontalSlider(place(x, y + 35, width), value, least, most);
}

void ModelViewConfigModel::OnGUI() {
    ModelView* view = outter.get();
    if (!view || !view->configModel()) return;
    // Puts the live picture back, whatever was shown before, so that the sliders' effect can be
    // seen.
    if (RawImage* image = view->rawImage()) image->setTexture(view->liveTexture());

    if (GUI::Button(place(0, 0), "AutoPos")) view->AutoPosition();
    if (GUI::Button(place(120, 0), "FocusHead")) focusHead(*view);
    if (GUI::Button(place(240, 0), "CopyValue"))
        Engine::current().application.clipboard = framingAsText(*view);
    drawSettings(*view);
    drawFraming(*view);
}

void ModelViewConfigModel::drawSettings(const ModelView& view) {
    GUI::Label(place(0, 50, 50), "Scale");
    textureMuti = slider(50, 50, 220, textureMuti, 0, 5);
    preview = GUI::Toggle(place(360, 0), preview, "Preview");
    // Starts at the screen's left edge, whatever anchorX is. A view of 200 x 300 at a scale of 1.5
    // is given 300 x 450.
    if (preview && view.rawImage() && view.rawImage()->texture())
        GUI::DrawTexture(Rect::fromSize({0, anchorY}, view.rectTransform()->sizeDelta() * textureMuti),
                         *view.rawImage()->texture(), ScaleMode::ScaleToFit);

    GUI::Label(place(480, 0, 30, 100), "滑杆灵敏度");
    sensitivityMuti = GUI::VerticalSlider(place(510, 0, 30, 100), sensitivityMuti, 1, 3);
    GUI::Label(place(550, 0, 30, 100), "滑杆边界值缩放");
    sliderValueMuti = GUI::VerticalSlider(place(580, 0, 30, 100), sliderValueMuti, 1, 100);
}

void ModelViewConfigModel::drawFraming(ModelView& view) const {
    // A longer slider covers the same range, so the same mouse movement changes the value less: at
    // 3 the wide ones are 660 long and three times as fine as at 1.
    const float wide = sensitivityMuti * 220, narrow = sensitivityMuti * 60;
    // The range is not symmetric: with a factor of 2, x goes from -10 to 10, y from -10 to 6 and z
    // from -6 to 10.
    const Vector3 least = Vector3{-5, -5, -3} * sliderValueMuti, most = Vector3{5, 3, 5} * sliderValueMuti;
    Vector3 offset = view.offset(), rotate = view.rotate();

    GUI::Label(place(0, 100, 50), "Offset");
    for (int axis = 0; axis < 3; ++axis)
        offset[axis] = slider(50, 100 + 50 * float(axis), wide, offset[axis], least[axis], most[axis]);
    view.setOffset(offset);

    GUI::Label(place(0, 250, 50), "Rotate");
    // The three sliders share a row, and their spacing grows with their length: they start at 50,
    // 130 and 210 when narrow is 60.
    for (int axis = 0; axis < 3; ++axis)
        rotate[axis] = slider(50 + (narrow + 20) * float(axis), 250, narrow, rotate[axis], 0, 360);
    view.setRotate(rotate);

    GUI::Label(place(0, 300, 50), "FOV");
    view.setFOV(slider(50, 300, wide, view.FOV(), 10, 90));
}

} // namespace OmbraEngine::UI
