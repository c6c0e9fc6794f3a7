#include "app/Lists.h"

#include "bindings/assets/module.h"
#include "bindings/engine/animation/module.h"
#include "bindings/engine/audio/module.h"
#include "bindings/engine/graphics/module.h"
#include "bindings/engine/module.h"
#include "bindings/engine/physics/module.h"
#include "bindings/engine/rendering/module.h"
#include "bindings/engine/text/module.h"
#include "bindings/engine/ui/module.h"
#include "bindings/environment/posteffects/module.h"
#include "bindings/files/module.h"
#include "bindings/fixtures/module.h"
#include "bindings/host/input/module.h"
#include "bindings/host/module.h"
#include "bindings/net/module.h"
#include "bindings/ui/controls/module.h"
#include "bindings/ui/graphics/module.h"
#include "bindings/ui/layout/module.h"
#include "bindings/ui/module.h"
#include "bindings/ui/root/module.h"
#include "bindings/ui/text/module.h"
#include "bindings/util/math/module.h"
#include "bindings/world/module.h"
#include "engine/RectTransform.h"
#include "engine/SceneNode.h"
#include "engine/TextAsset.h"
#include "engine/animation/Animation.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorOverrideController.h"
#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioSource.h"
#include "engine/graphics/Cubemap.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/RenderTexture.h"
#include "engine/graphics/Shader.h"
#include "engine/graphics/ShaderVariantCollection.h"
#include "engine/graphics/Sprite.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/SphereCollider.h"
#include "engine/physics/Terrain.h"
#include "engine/physics/TerrainCollider.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Light.h"
#include "engine/rendering/LineRenderer.h"
#include "engine/rendering/MeshFilter.h"
#include "engine/rendering/MeshRenderer.h"
#include "engine/rendering/ParticleSystemRenderer.h"
#include "engine/rendering/Projector.h"
#include "engine/rendering/SkinnedMeshRenderer.h"
#include "engine/rendering/SpriteRenderer.h"
#include "engine/text/TextMesh.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/CanvasRenderer.h"
#include "environment/posteffects/BloomRenderer.h"
#include "environment/posteffects/CcPsRenderer.h"
#include "environment/posteffects/MainPostCamera.h"
#include "environment/posteffects/TevBloom.h"
#include "host/scene/AnimatorStateLogger.h"
#include "host/scene/SceneNodeCloner.h"
#include "ui/ColliderClickComponent.h"
#include "ui/EventTrigger.h"
#include "ui/StandaloneInputModule.h"
#include "ui/SubPanel.h"
#include "ui/Triggers.h"
#include "ui/controls/AutoResizeScrollText.h"
#include "ui/controls/Button.h"
#include "ui/controls/CenterOnChild.h"
#include "ui/controls/CoolDownComponet.h"
#include "ui/controls/CooldownButton.h"
#include "ui/controls/DropDown.h"
#include "ui/controls/Hold.h"
#include "ui/controls/InputField.h"
#include "ui/controls/KeyBinding.h"
#include "ui/controls/LongPress.h"
#include "ui/controls/OtherEventListenner.h"
#include "ui/controls/ScrollArrow.h"
#include "ui/controls/Selectable.h"
#include "ui/controls/Slider.h"
#include "ui/controls/Toggle.h"
#include "ui/controls/ToggleGroup.h"
#include "ui/controls/ToggledObjects.h"
#include "ui/controls/UninteractableClick.h"
#include "ui/controls/VirtualJoystick.h"
#include "ui/graphics/GraphicRaycaster.h"
#include "ui/graphics/Image.h"
#include "ui/graphics/ImageSpriteSelector.h"
#include "ui/graphics/Mask.h"
#include "ui/graphics/RawImage.h"
#include "ui/graphics/RectMask.h"
#include "ui/graphics/RendererView.h"
#include "ui/graphics/SpriteListAnimator.h"
#include "ui/graphics/UIVideoPlayer.h"
#include "ui/layout/AspectRatioFitter.h"
#include "ui/layout/CanvasScaler.h"
#include "ui/layout/ContentSizeFitter.h"
#include "ui/layout/EdgeAnchor.h"
#include "ui/layout/GridLayoutGroup.h"
#include "ui/layout/LayoutElement.h"
#include "ui/layout/LinearLayoutGroup.h"
#include "ui/layout/ReferLayoutElement.h"
#include "ui/layout/Snap.h"
#include "ui/layout/UIAdjustmentsByDevices.h"
#include "ui/layout/VariantTransform.h"
#include "ui/root/ScrollAnimation.h"
#include "ui/root/ScrollLayoutElement.h"
#include "ui/root/ScrollRectController.h"
#include "ui/text/DisableTextGeneratorExFontCache.h"
#include "ui/text/FadeText.h"
#include "ui/text/Gradient.h"
#include "ui/text/HyperText.h"
#include "ui/text/Shadow.h"
#include "ui/text/Text.h"
#include "ui/text/TextLineAlign.h"
#include "ui/text/TextTypesetting.h"

// An entry a line, by name.
// clang-format off

std::span<const LuaInterface::Module* const> Lists::modules() {
    using namespace Bindings;
    static const LuaInterface::Module* const all[]{
        &assetsModule(),
        &engineAnimationModule(),
        &engineAudioModule(),
        &engineGraphicsModule(),
        &engineModule(),
        &enginePhysicsModule(),
        &engineRenderingModule(),
        &engineTextModule(),
        &engineUiModule(),
        &environmentPostEffectsModule(),
        &filesModule(),
        &fixturesModule(),
        &hostInputModule(),
        &hostModule(),
        &netModule(),
        &uiControlsModule(),
        &uiGraphicsModule(),
        &uiLayoutModule(),
        &uiModule(),
        &uiRootModule(),
        &uiTextModule(),
        &utilMathModule(),
        &worldModule(),
    };
    return all;
}

std::span<TypeInfo* const> Lists::storedClasses() {
    using namespace OmbraEngine;
    static TypeInfo* const all[]{
        &Animation::Type,
        &AnimationClip::Type,
        &Animator::Type,
        &AnimatorController::Type,
        &AnimatorOverrideController::Type,
        &AnimatorStateLogger::Type,
        &AudioClip::Type,
        &AudioListener::Type,
        &AudioSource::Type,
        &Avatar::Type,
        &BoxCollider::Type,
        &Camera::Type,
        &Canvas::Type,
        &CanvasGroup::Type,
        &CanvasRenderer::Type,
        &CapsuleCollider::Type,
        &ColliderClickComponent::Type,
        &CoolDownComponet::Type,
        &Cubemap::Type,
        &EventSystems::BaseInput::Type,
        &EventSystems::BeginDragTrigger::Type,
        &EventSystems::CancelTrigger::Type,
        &EventSystems::DeselectTrigger::Type,
        &EventSystems::DragTrigger::Type,
        &EventSystems::DropTrigger::Type,
        &EventSystems::EndDragTrigger::Type,
        &EventSystems::EventSystem::Type,
        &EventSystems::EventTrigger::Type,
        &EventSystems::InitializePotentialDragTrigger::Type,
        &EventSystems::MoveTrigger::Type,
        &EventSystems::PointerClickTrigger::Type,
        &EventSystems::PointerDownTrigger::Type,
        &EventSystems::PointerEnterTrigger::Type,
        &EventSystems::PointerExitTrigger::Type,
        &EventSystems::PointerUpTrigger::Type,
        &EventSystems::ScrollTrigger::Type,
        &EventSystems::SelectTrigger::Type,
        &EventSystems::StandaloneInputModule::Type,
        &EventSystems::SubmitTrigger::Type,
        &EventSystems::UpdateSelectedTrigger::Type,
        &Flare::Type,
        &FlareLayer::Type,
        &Font::Type,
        &Hold2::Type,
        &Hold::Type,
        &LensFlare::Type,
        &Light::Type,
        &LineRenderer::Type,
        &LongPress::Type,
        &MainPostCamera::Type,
        &Material::Type,
        &Mesh::Type,
        &MeshCollider::Type,
        &MeshFilter::Type,
        &MeshRenderer::Type,
        &OmbraEngineEx::DisableTextGeneratorExFontCache::Type,
        &OmbraEngineEx::TextLineAlign::Type,
        &OmbraEngineEx::TextTypesetting::Type,
        &OmbraStandardAssets::CinematicEffects::BloomRenderer::Type,
        &OmbraStandardAssets::CinematicEffects::CcPsRenderer::Type,
        &OmbraStandardAssets::CinematicEffects::TevBloom::Type,
        &OtherEventListenner::Type,
        &ParticleSystemRenderer::Type,
        &PhysicsMaterial::Type,
        &Projector::Type,
        &RectTransform::Type,
        &RenderTexture::Type,
        &RigidBody::Type,
        &SceneNode::Type,
        &SceneNodeCloner::Type,
        &ScrollAnimation::Type,
        &ScrollRectController::Type,
        &Shader::Type,
        &ShaderVariantCollection::Type,
        &SkinnedMeshRenderer::Type,
        &SphereCollider::Type,
        &Sprite::Type,
        &SpriteList::Type,
        &SpriteListAnimator::Type,
        &SpriteRenderer::Type,
        &Terrain::Type,
        &TerrainCollider::Type,
        &TerrainData::Type,
        &TextAsset::Type,
        &TextMesh::Type,
        &Texture2D::Type,
        &Transform::Type,
        &UI::AspectRatioFitter::Type,
        &UI::AutoResizeScrollText::Type,
        &UI::Button::Type,
        &UI::CanvasScaler::Type,
        &UI::CanvasScalerRotator::Type,
        &UI::CenterOnChild::Type,
        &UI::ContentSizeFitter::Type,
        &UI::CooldownButton::Type,
        &UI::DropDown::Type,
        &UI::EdgeAnchor::Type,
        &UI::FadeText::Type,
        &UI::Gradient::Type,
        &UI::GraphicRaycaster::Type,
        &UI::GridLayoutGroup::Type,
        &UI::HorizontalLayoutGroup::Type,
        &UI::HyperText::Type,
        &UI::Image::Type,
        &UI::ImageSpriteSelector::Type,
        &UI::InputField::Type,
        &UI::KeyBinding::Type,
        &UI::LayoutElement::Type,
        &UI::LegacyTextGenerator::Type,
        &UI::LinearLayoutGroup::Type,
        &UI::Mask::Type,
        &UI::OrientationTransform::Type,
        &UI::Outline::Type,
        &UI::RawImage::Type,
        &UI::RectContent::Type,
        &UI::RectMask::Type,
        &UI::ReferLayoutElement::Type,
        &UI::RendererView::Type,
        &UI::ResizedSnap::Type,
        &UI::ScaledSnap::Type,
        &UI::ScrollArrow::Type,
        &UI::ScrollBar::Type,
        &UI::ScrollLayoutElement::Type,
        &UI::ScrollRect::Type,
        &UI::Selectable::Type,
        &UI::Shadow::Type,
        &UI::Slider::Type,
        &UI::SubPanel::Type,
        &UI::Text::Type,
        &UI::Toggle::Type,
        &UI::ToggledObjects::Type,
        &UI::ToggleGroup::Type,
        &UI::UIVideoPlayer::Type,
        &UI::VersionTransform::Type,
        &UI::VerticalLayoutGroup::Type,
        &UI::VirtualJoystick::Type,
        &UIAdjustmentsByDevices::Type,
        &UIAdjustmentsByLocale::Type,
        &UninteractableClick::Type,
    };
    return all;
}
