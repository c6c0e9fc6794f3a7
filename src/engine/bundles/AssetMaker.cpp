/*
 * Turns the XML elements of a bundle into engine objects. For each asset, make creates the object,
 * with all components and children if it is a node, and lists them in m_made. Then fill gives out
 * the words, reads the fields of all listed objects and calls their OnLoaded, in that order, so a
 * reference can find any object of the bundle. Value is the view of one attribute or element that
 * a field reads itself from; it nests for records and lists. A bad field is logged and skipped,
 * but an IOException ends the whole load.
 */
#include "engine/bundles/AssetMaker.h"

#include "engine/Log.h"
#include "engine/SceneNode.h"
#include "engine/bundles/AssetBundle.h"
#include "util/object/Field.h"

#include <fmt/format.h>

using namespace std::literals;

namespace OmbraEngine {

namespace {

// The fields of a class and its bases, or of a plain record.
struct KnownFields {
    const TypeInfo* type = nullptr;
    std::span<const Field> plain;

    const Field* find(std::string_view name) const {
        return type ? type->field(name) : findField(plain, name);
    }

    // Lists the names for a warning, from the class up to its last base. A name that a base
    // repeats appears once.
    std::string listed() const {
        std::vector<std::string_view> names;
        const auto add = [&](std::span<const Field> fields) {
            for (const Field& field : fields)
                if (std::ranges::find(names, field.name) == names.end()) names.push_back(field.name);
        };
        add(plain);
        for (const TypeInfo* each = type; each; each = each->base)
            if (each->storedFields) add(each->storedFields());
        return names.empty() ? "it has none" : fmt::format("there are {}", fmt::join(names, ", "));
    }
};

} // namespace

// An attribute, or an element: a record, a list, or a plain value in its attribute "value".
class AssetMaker::Value final : public StoredValue {
public:
    Value(AssetMaker& maker, const Made& owner) : m_maker(maker), m_owner(owner), m_element(owner.element) {}

    std::string_view text() override {
        return m_plain ? m_plain.value() : throw FormatException("a plain value is expected");
    }

    std::any content(ContentDecoder decode) override {
        // Extracting moves the decoded content out without a copy. If the worker failed on it or
        // never had it, the file is read and decoded here, and an error surfaces where it can be
        // reported with its field.
        if (auto decoded = m_maker.m_contents.extract(m_plain)) return std::move(decoded.mapped());
        try {
            return decode(m_maker.m_data.readFile(text()));
        } catch (const FormatException& failure) { // a decoder sees only the bytes
            throw FormatException(fmt::format("{} (\"{:.80}\")", failure.message(), text()));
        }
    }

    Object* reference(const TypeInfo& expected, bool owns) override {
        // An empty text is a deliberate null and gives no warning. The other failures below warn
        // and also give null, so loading goes on.
        if (text().empty()) return nullptr;
        EngineObject* found = m_maker.m_bundle.find(text());
        if (!found)
            warn(fmt::format("\"{:.80}\" leads nowhere", text()));
        else if (!found->type().is(expected))
            warn(fmt::format("\"{:.80}\" is a {}, not a {}", text(), found->type().fullName,
                             expected.fullName));
        else if (owns &&
                 assetOf(*found) == m_owner.asset) // it would never be freed, and clones would point back
            warn(fmt::format("\"{:.80}\" is a part of the same asset, which the field can't own", text()));
        else
            return found;
        return nullptr;
    }

    bool isRecord() override {
        // A lone "value" makes a plain value: <size value="3"/> is none, but <size x="1"/> is a
        // record, and so is one that has a child or a second attribute besides its value.
        return m_element && (!m_plain || m_element.first_child() ||
                             m_element.first_attribute() != m_element.last_attribute());
    }

    void fill(Object& record) override { fillFrom(&record, {.type = &record.type()}); }
    void fill(void* record, std::span<const Field> fields) override { fillFrom(record, {.plain = fields}); }

    void eachItem(const std::function<void(StoredValue&)>& visit) override {
        if (!m_element) throw FormatException("a list is an element, not an attribute");
        for (const pugi::xml_node element : m_element) {
            if (element.name() != "item"sv) throw FormatException("a list holds nothing but <item>");
            // An item keeps the field name of its list, so that a log line names the field and not
            // "item".
            Value item(*this, element, element.attribute("value"), m_field);
            visit(item);
        }
    }

private:
    Value(const Value& outer, pugi::xml_node element, pugi::xml_attribute plain, std::string_view field)
        : m_maker(outer.m_maker),
          m_owner(outer.m_owner),
          m_element(element),
          m_plain(plain),
          m_field(field) {}

    // For a node or component this is the topmost node, which is also what makeParts hands down as
    // the asset of each part. Any other object is its own asset.
    static const EngineObject* assetOf(EngineObject& object) {
        const Component* component = as<Component>(&object);
        const SceneNode* node = component ? component->sceneNode() : as<SceneNode>(&object);
        return node ? node->transform()->root()->sceneNode() : &object;
    }

    void fillFrom(void* record, KnownFields fields) {
        if (!m_element) throw FormatException("a record is an element, not an attribute");
        // Only on the element of the object itself are "class" and "as" meant for the maker; in a
        // nested record they are fields like others. Likewise, the components and children of a
        // node were handled by makeParts.
        const bool isObject = m_element == m_owner.element;
        const bool isNode = isObject && as<SceneNode>(m_owner.object.get());
        for (const pugi::xml_attribute attribute : m_element.attributes()) {
            const std::string_view name = attribute.name();
            if (!isObject || (name != "class" && name != "as"))
                Value(*this, {}, attribute, name).readInto(record, fields);
        }
        for (const pugi::xml_node inner : m_element)
            if (!isNode || !BundleText::isPartOfNode(inner))
                Value(*this, inner, inner.attribute("value"), inner.name()).readInto(record, fields);
    }

    void readInto(void* record, KnownFields fields) {
        const Field* field = fields.find(m_field);
        if (!field) return warn("there is no such field; " + fields.listed());
        try {
            field->read(record, *this);
        } catch (const IOException&) {
            // A file that can't be read must not be taken for a bad field: this passes through
            // fill to makeMissing, which discards all that was newly made.
            throw;
        } catch (const std::exception& failure) {
            Log::error(line(failure.what()));
        }
    }

    std::string line(std::string_view what) const {
        return fmt::format("{}, field \"{:.80}\": {}",
                           m_maker.about(m_owner.element, m_owner.object->type().fullName), m_field, what);
    }
    void warn(std::string_view what) const { Log::warning(line(what)); }

    AssetMaker& m_maker;
    const Made& m_owner;
    pugi::xml_node m_element;
    pugi::xml_attribute m_plain;
    std::string_view m_field;
};

// The bundle and its data are held by reference and must outlive the maker.
AssetMaker::AssetMaker(AssetBundle& bundle, const BundleData& data, StoredClasses classes,
                       DecodedContents contents)
    : m_bundle(bundle), m_data(data), m_classes(std::move(classes)), m_contents(std::move(contents)) {}

Ref<EngineObject> AssetMaker::make(pugi::xml_node element) {
    const TypeInfo* type = BundleText::classOf(element, m_classes);
    if (type == &SceneNode::Type) {
        const Ref<SceneNode> node = SceneNode::CreateTemplate();
        makeParts(*node, element, *node);
        return node;
    }
    // A component can't stand alone as an asset, it needs a node. The check against EngineObject
    // also makes the cast below valid.
    if (!type || !type->is(EngineObject::Type) || type->is(Component::Type) || !type->create) {
        refuseClass(element, type);
        return nullptr;
    }
    const Ref<EngineObject> asset = static_cast<EngineObject*>(type->create().get());
    m_made.push_back({asset, element, asset.get()});
    return asset;
}

// Lists the node, then its components, then each child with all of its own. It calls itself for
// each level, which the depth limit of BundleText keeps bounded.
void AssetMaker::makeParts(SceneNode& node, pugi::xml_node element, const EngineObject& asset) {
    m_made.push_back({&node, element, &asset});
    // A component may exchange the node's transform for a rectangle: only then is it known which one stays.
    std::vector<std::pair<Component*, pugi::xml_node>> components;
    for (const pugi::xml_node part : element.children("component")) {
        TypeInfo* type = BundleText::classOf(part, m_classes);
        if (!type || !type->is(Component::Type) || !type->create) {
            refuseClass(part, type);
        } else if (type->is(Transform::Type)) {
            // A node has a transform from the start, so one is added only if the element asks for
            // another type. The null stands for whichever transform the node has in the end.
            if (!node.transform()->type().is(*type)) node.AddComponent(*type);
            components.emplace_back(nullptr, part);
        } else {
            components.emplace_back(node.AddComponent(*type), part);
        }
    }
    for (const auto& [component, part] : components)
        m_made.push_back({component ? component : node.transform(), part, &asset});

    for (const pugi::xml_node part : element.children("child")) {
        const Ref<SceneNode> child = SceneNode::CreateTemplate();
        // The parent's components are done by now, so this is the transform that stays.
        child->transform()->SetParent(node.transform(), false);
        makeParts(*child, part, asset);
    }
}

void AssetMaker::giveWords() {
    // An object has at most one word, so this is room enough for the first load.
    if (m_bundle.m_words.empty()) m_bundle.m_words.reserve(m_made.size());
    for (const auto& [object, element, asset] : m_made) {
        const std::string_view word = element.attribute("as").value();
        if (!word.empty() && !m_bundle.giveWord(word, *object))
            Log::warning(fmt::format("{}: the word \"{:.80}\" is taken",
                                     about(element, object->type().fullName), word));
    }
}

void AssetMaker::fill() {
    giveWords();
    // Each Value refers to its entry in m_made, so nothing may be added to the list during this
    // loop.
    for (const Made& made : m_made) Value(*this, made).fill(*made.object);
    // A loop of its own, so that OnLoaded finds the fields of other objects read as well.
    for (const Made& made : m_made) {
        try {
            made.object->OnLoaded();
        } catch (const std::exception& failure) {
            Log::error(
                fmt::format("{}: {}", about(made.element, made.object->type().fullName), failure.what()));
        }
    }
}

void AssetMaker::refuseClass(pugi::xml_node element, const TypeInfo* type) const {
    Log::error(
        about(element, element.attribute("class").value()) +
        (type ? fmt::format(": it can't be made as <{}>", element.name()) : ": there is no such class"));
}

std::string AssetMaker::about(pugi::xml_node object, std::string_view className) const {
    std::string path; // of the node, or the asset
    // Goes up from the object and puts each name in front: a child "leaf" of the asset "tree"
    // gives "/tree/leaf". A component's own name is left out, and the walk ends before the name of
    // the bundle.
    for (; object != m_data.root(); object = object.parent())
        if (const auto name = object.attribute("name"); name && object.name() != "component"sv)
            path.insert(0, "/"s + name.value());
    return fmt::format("bundle \"{}\", class {:.80}{}", m_bundle.m_title, className,
                       path.empty() ? "" : " at " + path);
}

} // namespace OmbraEngine
