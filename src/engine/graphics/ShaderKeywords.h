#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace OmbraEngine {

// The keywords that are on, which choose among the variants of shaders: for one material, or for all.
class ShaderKeywords {
public:
    void EnableKeyword(std::string_view keyword); // an empty one is none
    void DisableKeyword(std::string_view keyword);
    bool IsKeywordEnabled(std::string_view keyword) const;

    std::vector<std::string> shaderKeywords() const { return m_keywords; } // as they were switched on
    void setShaderKeywords(std::vector<std::string> keywords);

private:
    std::vector<std::string> m_keywords;
};

} // namespace OmbraEngine
