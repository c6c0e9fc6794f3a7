/*
 * Keeps the enabled keywords as a list without empty or repeated entries, in the order of their
 * enabling, and searches it by text.
 */
#include "engine/graphics/ShaderKeywords.h"

#include <algorithm>

namespace OmbraEngine {

void ShaderKeywords::EnableKeyword(std::string_view keyword) {
    if (!keyword.empty() && !IsKeywordEnabled(keyword)) m_keywords.emplace_back(keyword);
}

void ShaderKeywords::DisableKeyword(std::string_view keyword) { std::erase(m_keywords, keyword); }

bool ShaderKeywords::IsKeywordEnabled(std::string_view keyword) const {
    return std::ranges::find(m_keywords, keyword) != m_keywords.end();
}

void ShaderKeywords::setShaderKeywords(std::vector<std::string> keywords) {
    m_keywords.clear();
    // EnableKeyword does the filtering: A, A, B leaves A, B.
    for (const std::string& keyword : keywords) EnableKeyword(keyword);
}

} // namespace OmbraEngine
