#pragma once

#include "util/object/TypeInfo.h"

#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

struct KZMallItem : Object {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    std::int32_t ID = 0;
    std::optional<std::string> Name;
    std::int32_t TemplID = 0; // of the game item
    std::int32_t Count = 0;
    bool IsNew = false, IsPromote = false, IsHot = false, IsTimeLimit = false;
    std::int32_t OriginalPrice = 0;
    std::int32_t RestrictLevelMin = 0, RestrictLevelMax = 0, RestrictVIPLevel = 0;
    std::uint32_t RestrictProf = 0, RestrictGender = 0;
    std::int32_t SellBeginTime = 0, SellEndTime = 0;
    std::int32_t cmn_uselimit_to_buy = 0;
    std::int32_t BuyType = 0; // 1: the player enters a number
    std::int32_t PaymentType = 0;
    std::int32_t CurrentPrice = 0;
};

struct KZMallCatalogItem : Object {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    std::int32_t ID = 0;      // of the mall item
    std::int32_t ItemTID = 0; // its template, or 0 when there is no such item
    bool ShowModel = false;
};

struct KZMallCatalog : Object {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    std::optional<std::string> Name;
    std::vector<Ref<KZMallCatalogItem>> ItemList;
};

// The shop of the game: what is on sale, and the pages that list it.
class KZMall final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    bool Init() { return LoadMallData(); }
    bool LoadMallData(); // a file that can't be read is an error, and the mall stays as it was

    KZMallItem* GetItem(std::int32_t iID) const;       // null when there is none
    KZMallItem* FindItemByTid(std::int32_t tid) const; // the first in the file
    const std::vector<Ref<KZMallCatalog>>& GetCatalogList() const { return m_catalogs; }

    std::int32_t focusKind = 0; // belongs to the scripts

private:
    std::vector<Ref<KZMallItem>> m_items;
    std::unordered_map<std::int32_t, KZMallItem*> m_itemsById;
    std::vector<Ref<KZMallCatalog>> m_catalogs;
};
