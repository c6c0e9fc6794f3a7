/*
 * Reads the mall's XML file into items and catalogs, and looks items up by id or template.
 * readItem sends each child element through the itemFields table, whose functions convert the
 * attribute text and store it in the item; text that doesn't convert throws a FormatException.
 * LoadMallData fills a separate KZMall, links the catalog entries to the items after all is
 * parsed, and swaps the content in last. An exception on the way therefore leaves the present
 * content alone.
 */
#include "game/KZMall.h"

#include "engine/Log.h"
#include "files/AFileWrapper.h"
#include "util/ParseNumber.h"
#include "util/StringUtility.h"

#include <algorithm>
#include <fmt/format.h>
#include <pugixml.hpp>

constinit TypeInfo KZMallItem::Type{describe<KZMallItem, Object>("KZMallItem")};
constinit TypeInfo KZMallCatalogItem::Type{describe<KZMallCatalogItem, Object>("KZMallCatalogItem")};
constinit TypeInfo KZMallCatalog::Type{describe<KZMallCatalog, Object>("KZMallCatalog")};
constinit TypeInfo KZMall::Type{describe<KZMall, Object>("KZMall")};

namespace {

constexpr const char* mallFile = "Configs/malldata.xml";

// There is no fallback to 0 for bad text: one wrong number ends the whole load.
template <std::integral Integer> Integer number(std::string_view text, int base = 10) {
    if (const auto value = parseBareNumber<Integer>(text, base)) return *value;
    throw FormatException(fmt::format("\"{}\" is not a number", text));
}

// Case doesn't matter, so "True" passes, but "1" and an empty text throw.
bool truth(std::string_view text) {
    const std::string lower = StringUtility::BetterToLower(std::string(text));
    if (lower != "true" && lower != "false")
        throw FormatException(fmt::format("\"{}\" is not a truth value", text));
    return lower == "true";
}

// An attribute that isn't there reads as 0, false or null.
void read(pugi::xml_attribute attribute, std::int32_t& value) {
    value = attribute ? number<std::int32_t>(attribute.value()) : 0;
}
// Presence is tested first because a missing attribute reads as an empty text, which truth would
// reject.
void read(pugi::xml_attribute attribute, bool& value) { value = attribute && truth(attribute.value()); }
void read(pugi::xml_attribute attribute, std::optional<std::string>& value) {
    value = attribute ? std::optional<std::string>(attribute.value()) : std::nullopt;
}

// The child elements, of which there must be one.
std::vector<pugi::xml_node> elements(pugi::xml_node parent) {
    std::vector<pugi::xml_node> found;
    // Text between the tags is a node too, and doesn't count as a child here.
    for (const pugi::xml_node child : parent.children())
        if (child.type() == pugi::node_element) found.push_back(child);
    if (found.empty()) throw FormatException(fmt::format("the element \"{}\" is empty", parent.name()));
    return found;
}

// Stricter than read: a missing attribute throws, while one that is present but empty passes as an
// empty text.
std::string_view requiredValue(pugi::xml_node node) {
    const pugi::xml_attribute value = node.attribute("value");
    return value ? value.value() : throw FormatException(fmt::format("\"{}\" has no value", node.name()));
}

using Item = KZMallItem;

// Field is a pointer to a member, so each table row gets a function of its own, and the member's
// type picks the read overload.
template <auto Field> void plain(Item& item, pugi::xml_node node) {
    read(node.attribute("value"), item.*Field);
}
template <auto Field> void hexadecimal(Item& item, pugi::xml_node node) { // behind its 0x
    const std::string_view value = requiredValue(node);
    // The first two characters are dropped unseen: "0x1F" becomes "1F", which is 31. The min keeps
    // substr from throwing on a shorter text, which leaves an empty one for number.
    item.*Field = number<std::uint32_t>(value.substr(std::min<std::size_t>(2, value.size())), 16);
}

// Pairs each tag with the function that stores it. A new tag needs only a row here.
constexpr struct {
    std::string_view tag;
    void (*read)(Item& item, pugi::xml_node node);
} itemFields[] = {
    {"name", plain<&Item::Name>},
    {"templ_id", plain<&Item::TemplID>},
    {"count",
     [](Item& item, pugi::xml_node node) {
         const std::string_view value = requiredValue(node);
         // An empty value means 0 here, though a missing one throws.
         item.Count = value.empty() ? 0 : number<std::int32_t>(value);
     }},
    {"is_new", plain<&Item::IsNew>},
    {"is_promote", plain<&Item::IsPromote>},
    {"is_hot", plain<&Item::IsHot>},
    {"is_time_limit", plain<&Item::IsTimeLimit>},
    {"original_price", plain<&Item::OriginalPrice>},
    {"restrict_level_min", plain<&Item::RestrictLevelMin>},
    {"restrict_level_max", plain<&Item::RestrictLevelMax>},
    {"restrict_vip_level_min", plain<&Item::RestrictVIPLevel>},
    {"restrict_prof", hexadecimal<&Item::RestrictProf>},
    {"restrict_gender", hexadecimal<&Item::RestrictGender>},
    {"sell_begin_time", plain<&Item::SellBeginTime>},
    {"sell_end_time", plain<&Item::SellEndTime>},
    {"cmn_uselimit_to_buy", plain<&Item::cmn_uselimit_to_buy>},
    {"need_input_num",
     [](Item& item, pugi::xml_node node) {
         bool needsNumber;
         read(node.attribute("value"), needsNumber);
         // The bool becomes an integer: "true" gives 1, "false" or no attribute gives 0.
         item.BuyType = needsNumber;
     }},
    {"payments",
     [](Item& item, pugi::xml_node node) {
         // Only the first payment is used, and an empty payments element throws.
         const pugi::xml_node payment = elements(node).front();
         read(payment.attribute("type"), item.PaymentType);
         read(payment.attribute("price"), item.CurrentPrice);
     }},
};

Ref<Item> readItem(pugi::xml_node node) {
    const Ref<Item> item = make<Item>();
    read(node.attribute("id"), item->ID);
    // An item without child elements throws. Tags that aren't in the table are skipped, fields
    // without a tag keep their defaults, and a repeated tag overwrites what the earlier one
    // stored.
    for (const pugi::xml_node child : elements(node))
        for (const auto& field : itemFields)
            if (field.tag == child.name()) field.read(*item, child);
    return item;
}

Ref<KZMallCatalog> readCatalog(pugi::xml_node node) {
    const Ref<KZMallCatalog> catalog = make<KZMallCatalog>();
    read(node.attribute("name"), catalog->Name);
    // Walked directly and not through elements, so that a catalog may be empty.
    for (const pugi::xml_node child : node.children()) {
        if (child.type() != pugi::node_element) continue;
        const Ref<KZMallCatalogItem> entry = make<KZMallCatalogItem>();
        read(child.attribute("id"), entry->ID);
        read(child.attribute("showmodel"), entry->ShowModel);
        catalog->ItemList.push_back(entry);
    }
    return catalog;
}

} // namespace

bool KZMall::LoadMallData() {
    const std::string text = AFileWrapper::af_ReadAllText(mallFile);
    pugi::xml_document document;
    const auto result =
        document.load_buffer(text.data(), text.size(), pugi::parse_default, pugi::encoding_utf8);
    if (!result) throw FormatException(fmt::format("{}: {}", mallFile, result.description()));

    const Ref<KZMall> loaded = make<KZMall>(); // takes the place of this one's content once it is whole
    for (const pugi::xml_node part : document.document_element().children()) {
        // The test for a child lets a bare item_list pass, which elements would reject.
        if (part.name() == std::string_view("item_list") && part.first_child()) {
            for (const pugi::xml_node node : elements(part)) {
                const Ref<Item> item = readItem(node);
                // The map holds plain pointers to items that m_items owns, so both must change
                // together. try_emplace keeps an existing entry: of two items with ID 7 the first
                // stays, and the second goes into neither container.
                if (loaded->m_itemsById.try_emplace(item->ID, item.get()).second)
                    loaded->m_items.push_back(item);
                else
                    OmbraEngine::Log::info(
                        fmt::format("Failed to add duplicate mall item, ID: {}", item->ID));
            }
        } else if (part.name() == std::string_view("mall_tree")) {
            // An empty mall_tree throws, unlike an empty item_list.
            for (const pugi::xml_node node : elements(part)) loaded->m_catalogs.push_back(readCatalog(node));
        }
    }
    // Waits until both parts are read, since mall_tree may come before item_list in the file. An
    // entry whose item is missing keeps an ItemTID of 0.
    for (const Ref<KZMallCatalog>& catalog : loaded->m_catalogs)
        for (const Ref<KZMallCatalogItem>& entry : catalog->ItemList)
            if (const Item* item = loaded->GetItem(entry->ID)) entry->ItemTID = item->TemplID;

    // The old content moves into loaded and is released on return, so a plain item pointer from
    // before the load stays valid only while a Ref elsewhere holds the item. focusKind isn't
    // touched.
    m_items.swap(loaded->m_items);
    m_itemsById.swap(loaded->m_itemsById);
    m_catalogs.swap(loaded->m_catalogs);
    return true;
}

KZMallItem* KZMall::GetItem(std::int32_t iID) const {
    const auto found = m_itemsById.find(iID);
    return found == m_itemsById.end() ? nullptr : found->second;
}

KZMallItem* KZMall::FindItemByTid(std::int32_t tid) const {
    // Goes through the items in file order, since several may share a template and the map knows
    // only ids.
    const auto found = std::ranges::find(m_items, tid, [](const Ref<Item>& item) { return item->TemplID; });
    return found == m_items.end() ? nullptr : found->get();
}
