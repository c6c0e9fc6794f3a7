/*
 * Turns a marked-up source into text for the base class, and finds its links and pictures again in
 * the mesh that was built from it. A new source or enabling leads to a rebuild, which makes the
 * pictures and sets the text. Building the mesh then records the boxes of each link and the place
 * of each picture, guided by placeholder characters. The pointer's events look links up in those
 * boxes: down sets the pressed link, up hands it on as released, and click reads that. Links and
 * pictures are known by their index in the markup, so a rebuild clears what was recorded.
 */
#include "ui/text/HyperText.h"

#include "engine/SceneNode.h"
#include "engine/ui/RectTransformUtility.h"
#include "host/StopGameCleaner.h"
#include "ui/ExecuteEvents.h"
#include "ui/graphics/VertexHelper.h"
#include "util/math/Stored.h"
#include "util/text/LineBreaker.h"

#include <algorithm>
#include <cmath>

namespace OmbraEngine::UI {

using EventSystems::PointerEventData;

constinit TypeInfo HyperText::Type{describe<HyperText, Text>("OmbraEngine.UI.HyperText")};

std::span<const Field> HyperText::fields() {
    static constexpr Field all[]{
        stored<&HyperText::setHyperText>("m_HyperText"),
        stored<&HyperText::activeLinkColorCode>("m_ActiveLinkColorCode"),
        stored<&HyperText::activeImageColor>("m_ActiveImageColor"),
        stored<&HyperText::passNonLinkClick>("m_PassNonLinkClick"),
        stored<&HyperText::m_onClick>("m_OnClick"),
    };
    return all;
}

namespace {

PictureLoader loader;
Weak<SceneNode> rectTemplate;
const bool registered = StopGameCleaner::Register([] { loader = {}; });

// What a mesh shows: a character of the laid-out text for each of its quads.
class DrawnText {
public:
    DrawnText(std::u16string characters, VertexHelper& mesh)
        : m_characters(std::move(characters)), m_corners(mesh.GetPositions()) {
        for (std::size_t at = 0; at < m_characters.size(); ++at)
            if (m_characters[at] == DummyChar) m_placeholders.push_back(at);
    }

    // None when its end was cut off, or it never had one.
    std::vector<Rect> boxesOf(const HyperMarkup::Link& link) const {
        std::vector<Rect> boxes;
        if (!link.closing || *link.closing >= m_placeholders.size()) return boxes;
        // A link names placeholders and not characters. If its two placeholders are characters 5
        // and 12, the quads of 6 to 11 make up its boxes.
        for (std::size_t at = m_placeholders[link.opening]; at < m_placeholders[*link.closing]; ++at) {
            if (m_characters[at] == DummyChar) continue;
            const Vector2 a = corner(at, 0), b = corner(at, 2), low = minimum(a, b), high = maximum(a, b);
            // With y growing upwards, a quad whose top is more than 1 above the bottom of the last
            // box continues that box. After a box from 10 to 30, a quad with its top at 28 widens
            // it, and one with its top at 9 starts another.
            if (!boxes.empty() && high.y - 1 > boxes.back().y) // still on that line
                boxes.back() =
                    Rect::fromMinMax(minimum(low, boxes.back().min()), maximum(high, boxes.back().max()));
            else
                boxes.push_back(Rect::fromMinMax(low, high));
        }
        return boxes;
    }

    // The lower left corner of the picture's quad, if that is there. The quad itself shrinks to nothing.
    std::optional<Vector2> takeQuadOf(const HyperMarkup::Picture& picture) {
        if (picture.placeholder >= m_placeholders.size()) return std::nullopt;
        // A picture takes the quad of the '<' right behind its placeholder. If the text was cut
        // between the two, there is no such quad.
        const std::size_t at = m_placeholders[picture.placeholder] + 1;
        if (at == m_characters.size() || m_characters[at] != u'<') return std::nullopt;
        const Vector2 place = corner(at, 3);
        // Moving three corners onto the first leaves nothing to draw, yet keeps four vertices for
        // every character, so later indexes still fit.
        std::fill_n(&m_corners[4 * at + 1], 3, m_corners[4 * at]);
        return place;
    }

private:
    Vector2 corner(std::size_t at, std::size_t index) const {
        return {m_corners[4 * at + index].x, m_corners[4 * at + index].y};
    }

    std::u16string m_characters;
    // This refers to the mesh's own vertices, so a change here is a change to what is drawn, and
    // the mesh must outlive this object.
    std::vector<Vector3>& m_corners;
    std::vector<std::size_t> m_placeholders;
};

} // namespace

void HyperText::SetResourceLoader(ResourceLoadFunc* load, ResourceUnloadFunc* unload) {
    loader = {load, unload};
}

void HyperText::SetRectTemplate(SceneNode* node) { rectTemplate = node; }

// ---- From the source to the mesh

void HyperText::setHyperText(std::optional<std::string> source) {
    if (source == m_source) return;
    // Parsing may throw, so it comes before anything is changed.
    m_markup = HyperMarkup(source.value_or(""));
    m_source = std::move(source);
    rebuild();
}

void HyperText::OnEnable() {
    Text::OnEnable();
    rebuild();
}

void HyperText::OnDestroy() {
    m_pictures.release();
    Text::OnDestroy();
}

void HyperText::rebuild() {
    m_state.boxes.clear();
    m_state.pressed = m_state.released = std::nullopt;
    // While this is disabled only the state is cleared; OnEnable calls again for the rest.
    if (!isActiveAndEnabled()) return;
    // A hyper text in the template would have it cloned without end.
    const bool isUsable = rectTemplate && !rectTemplate->GetComponentInChildren<HyperText>(true);
    m_pictures.make(m_markup.pictures(), *this, loader, isUsable ? rectTemplate.get() : nullptr);
    // With the press cleared above, this sets the plain text and gives the pictures their own
    // colours.
    showPress();
    SetVerticesDirty(); // the text may be the same, with other targets or pictures
}

void HyperText::OnPopulateMesh(VertexHelper& mesh) {
    // The characters must match the quads one to one, as corners are looked up at four times a
    // character's index.
    DrawnText drawn(populateMesh(mesh), mesh);
    if (!font()) return;

    m_state.boxes.clear();
    for (const HyperMarkup::Link& link : m_markup.links()) m_state.boxes.push_back(drawn.boxesOf(link));

    // With a font size of 16 and the initial offsets this is 16 * -0.125 = -2, so a picture sits 2
    // units lower. Rounding keeps the shift to whole units.
    const Vector2 raise{0, std::nearbyint(ImageYOffsetFixed + float(fontSize()) * ImageYOffsetRatio)};
    for (std::size_t i = 0; i < m_markup.pictures().size(); ++i) {
        const std::optional<Vector2> place = drawn.takeQuadOf(m_markup.pictures()[i]);
        m_pictures.place(i, place ? std::optional(*place + raise) : std::nullopt, rectTransform()->pivot());
    }
    // The flag lets several meshes built within one frame share a single routine.
    if (!m_markup.pictures().empty() && !std::exchange(m_state.switchesPictures, true))
        StartRoutine(switchPicturesLater());
}

// The canvas is in the middle of its pass while a mesh is built.
Routine HyperText::switchPicturesLater() {
    co_await endOfFrame();
    // From here on, another mesh may start the routine again.
    m_state.switchesPictures = false;
    m_pictures.switchOnAndOff();
}

// ---- The pointer

HyperText::LinkClickedEvent* HyperText::onClick() {
    if (!m_onClick) m_onClick = make<LinkClickedEvent>();
    return m_onClick.get();
}

std::optional<std::size_t> HyperText::linkUnder(const PointerEventData& pointer) const {
    const std::optional<Vector2> point =
        RectTransformUtility::screenToLocal(*rectTransform(), pointer.position, pointer.pressCamera());
    // Without a point in the text's plane no box is tried. Edges count as inside, and where boxes
    // overlap the link that comes first wins.
    for (std::size_t link = 0; point && link < m_state.boxes.size(); ++link)
        for (const Rect& box : m_state.boxes[link])
            if (point->x >= box.x && point->x <= box.xMax() && point->y >= box.y && point->y <= box.yMax())
                return link;
    return std::nullopt;
}

void HyperText::press(std::optional<std::size_t> link) {
    // The new link is stored before showPress reads it, and an unchanged one costs no new text.
    // While this is disabled, only the state changes.
    if (std::exchange(m_state.pressed, link) != link && isActiveAndEnabled()) showPress();
}

void HyperText::showPress() {
    const std::optional<std::size_t> link = m_state.pressed;
    // White is the neutral factor, so pictures outside the pressed link show their own colour.
    for (std::size_t i = 0; i < m_markup.pictures().size(); ++i)
        m_pictures.tint(i, link && m_markup.pictures()[i].link == link ? activeImageColor : Color::white());
    setText(link ? m_markup.textWithColoredLink(*link, activeLinkColorCode.value_or("")) : m_markup.text());
}

void HyperText::OnPointerDown(PointerEventData& pointer) {
    // A link left from an earlier release must not answer the click that may follow this press.
    m_state.released.reset();
    press(linkUnder(pointer));
}

void HyperText::OnPointerUp(PointerEventData&) {
    // This has to be kept before press clears it, since the click comes after the release.
    m_state.released = m_state.pressed;
    press(std::nullopt);
}

void HyperText::OnPointerClick(PointerEventData& pointer) {
    using namespace EventSystems;
    if (m_state.released) {
        // The event is made when onClick is first asked for, so there may be none yet.
        if (m_onClick) m_onClick->Invoke(m_markup.links().at(*m_state.released).href);
    } else if (passNonLinkClick) {
        // Starting at the parent keeps the click from coming straight back to this handler.
        ExecuteEvents::ExecuteHierarchy(sceneNode()->parent(), &pointer, EventKind::PointerClick);
    }
}

} // namespace OmbraEngine::UI
