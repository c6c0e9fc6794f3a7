/*
 * Builds the Lua class tables for the mall, its catalogues and its items. The mall object is the
 * way in: a script creates it, calls its methods to load and look up data, and reads the results
 * as plain fields. The item types carry no methods.
 */
#include "game/KZMall.h"
#include "host/lua/Class.h"

using namespace LuaInterface;

namespace Bindings {

// The constructor is published as Create, so a script makes its own KZMall and then calls the
// methods on that object.
ClassTable kzMall() {
    return Class<KZMall>()
        .method<&KZMall::GetItem>("GetItem")
        .method<&KZMall::FindItemByTid>("FindItemByTid")
        .method<&KZMall::GetCatalogList>("GetCatalogList")
        .method<&KZMall::LoadMallData>("LoadMallData")
        .method<&KZMall::Init>("Init")
        .constructor("Create");
}

// Both members are bound as bare fields, so a script that assigns ItemList replaces the
// catalogue's own member.
ClassTable kzMallCatalog() {
    return Class<KZMallCatalog>().field<&KZMallCatalog::Name>("Name").field<&KZMallCatalog::ItemList>(
        "ItemList");
}

// A small record, separate from KZMallItem: it has its own ID next to ItemTID.
ClassTable kzMallCatalogItem() {
    return Class<KZMallCatalogItem>()
        .field<&KZMallCatalogItem::ID>("ID")
        .field<&KZMallCatalogItem::ItemTID>("ItemTID")
        .field<&KZMallCatalogItem::ShowModel>("ShowModel");
}

// The fields are writable and unchecked here, so a script can alter a price or a level limit on
// this object without any code being run.
ClassTable kzMallItem() {
    return Class<KZMallItem>()
        .field<&KZMallItem::ID>("ID")
        .field<&KZMallItem::Name>("Name")
        .field<&KZMallItem::TemplID>("TemplID")
        .field<&KZMallItem::Count>("Count")
        .field<&KZMallItem::IsNew>("IsNew")
        .field<&KZMallItem::IsPromote>("IsPromote")
        .field<&KZMallItem::IsHot>("IsHot")
        .field<&KZMallItem::IsTimeLimit>("IsTimeLimit")
        .field<&KZMallItem::OriginalPrice>("OriginalPrice")
        .field<&KZMallItem::RestrictLevelMin>("RestrictLevelMin")
        .field<&KZMallItem::RestrictLevelMax>("RestrictLevelMax")
        .field<&KZMallItem::RestrictVIPLevel>("RestrictVIPLevel")
        .field<&KZMallItem::RestrictProf>("RestrictProf")
        .field<&KZMallItem::RestrictGender>("RestrictGender")
        .field<&KZMallItem::SellBeginTime>("SellBeginTime")
        .field<&KZMallItem::SellEndTime>("SellEndTime")
        .field<&KZMallItem::cmn_uselimit_to_buy>("cmn_uselimit_to_buy")
        .field<&KZMallItem::BuyType>("BuyType")
        .field<&KZMallItem::PaymentType>("PaymentType")
        .field<&KZMallItem::CurrentPrice>("CurrentPrice");
}

} // namespace Bindings
