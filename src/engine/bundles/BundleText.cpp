/*
 * Parses the text of a bundle and finds the files that its assets name. The constructor accepts
 * only XML with the right root and a limited depth, which the recursive readers rely on.
 * contentsOf follows the stored fields of each class through records, lists, components and
 * children, without making an object, so that files can be packed or decoded beforehand. It has to
 * look where AssetMaker reads: a file it misses isn't packed.
 */
#include "engine/bundles/BundleText.h"

#include "engine/SceneNode.h"
#include "util/object/Field.h"

#include <fmt/format.h>

using namespace std::literals;

namespace OmbraEngine {

namespace {

// Whoever reads the elements calls itself for each level, and the stack has an end.
struct DepthCheck final : pugi::xml_tree_walker {
    static constexpr int most = 1000;
    // Returning false ends the walk, and traverse then returns false too. The depth counts from 0
    // at <bundle>.
    bool for_each(pugi::xml_node&) override { return depth() <= most; }
};

struct ContentSearch {
    const StoredClasses& classes;
    std::vector<BundleText::Content> found;

    void inObject(pugi::xml_node element) {
        const TypeInfo* type = BundleText::classOf(element, classes);
        // An unknown class has no known fields, so nothing in it can be recognised as a file.
        if (!type) return;
        inFields(element, [type](std::string_view name) { return type->field(name); });
        if (type != &SceneNode::Type) return;
        for (const pugi::xml_node part : element)
            if (BundleText::isPartOfNode(part)) inObject(part);
    }

    template <class Find> void inFields(pugi::xml_node element, Find find) {
        for (const pugi::xml_attribute attribute : element.attributes())
            if (const Field* field = find(attribute.name())) add(attribute, field->shape);
        for (const pugi::xml_node inner : element)
            if (const Field* field = find(inner.name())) inValue(inner, field->shape);
    }

    void inValue(pugi::xml_node element, StoredShape shape) {
        // Neither a file nor a record, so nothing below can name one.
        if (!shape.decode && !shape.field) return;
        add(element.attribute("value"), shape);
        if (shape.field) inFields(element, shape.field);
        // Items have the shape of their list: a list of files with two items adds the "value" of
        // each.
        for (const pugi::xml_node item : element.children("item")) inValue(item, shape);
    }

    // An element without a "value" gives an empty attribute, which is passed over here.
    void add(pugi::xml_attribute file, StoredShape shape) {
        if (file && shape.decode) found.push_back({file, shape.decode});
    }
};

} // namespace

BundleText::BundleText(std::string_view text) {
    // The document copies the text, so the caller's may go, but names and values taken from it
    // live only as long as the document.
    const auto result =
        m_document.load_buffer(text.data(), text.size(), pugi::parse_default, pugi::encoding_utf8);
    if (!result)
        throw FormatException(fmt::format("the text of a bundle is no XML: {} in line {}",
                                          result.description(),
                                          1 + std::ranges::count(text.substr(0, result.offset), '\n')));
    if (root().name() != "bundle"sv)
        throw FormatException(fmt::format("the root of a bundle is <bundle>, not <{:.80}>", root().name()));
    if (DepthCheck check; !m_document.traverse(check))
        throw FormatException(fmt::format("the text of a bundle is deeper than {} levels", DepthCheck::most));
}

std::vector<BundleText::Content> BundleText::contentsOf(pugi::xml_node element,
                                                        const StoredClasses& classes) {
    ContentSearch search{classes};
    search.inObject(element);
    return std::move(search.found);
}

TypeInfo* BundleText::classOf(pugi::xml_node element, const StoredClasses& classes) {
    // A <child> is a node by its tag and needs no "class".
    return element.name() == "child"sv ? &SceneNode::Type : classes.find(element.attribute("class").value());
}

// Such elements of a node are objects of their own and not fields; both the search here and
// AssetMaker go by this.
bool BundleText::isPartOfNode(pugi::xml_node element) {
    return element.name() == "component"sv || element.name() == "child"sv;
}

} // namespace OmbraEngine
