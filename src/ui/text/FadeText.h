#pragma once

#include "ui/text/Text.h"

namespace OmbraEngine::UI {

// Shows the part of a text between two ratios of its length. The rest is laid out too, but transparent, so
// nothing moves while the part grows.
class FadeText final : public Text {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    std::string originText() const;
    void setOriginText(std::string_view text);
    float startRatio() const { return m_startRatio; }
    void setStartRatio(float ratio);
    float endRatio() const { return m_endRatio; }
    void setEndRatio(float ratio);

    void Update() override; // follows ratios that an animation has written

private:
    using Window = std::pair<std::size_t, std::size_t>;
    Window window(float rounding) const;
    void show(Window window);
    void loadOriginText(std::string_view text);

    std::u16string m_originText;
    float m_startRatio = 0, m_endRatio = 1;
    BeginsAnew<std::optional<Window>> m_lastChecked;
};

} // namespace OmbraEngine::UI
