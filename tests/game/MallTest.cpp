/*
 * Checks how a mall turns its XML file into items and catalogue pages, and what it does when that
 * file is absent or broken. The fixture mounts a folder of its own as a package layer, the tests
 * write the file there, and the mall reads it through that layer.
 */
#include "game/KZMall.h"
#include "native/PackFs.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

namespace {

class MallTest : public testing::Test {
protected:
    MallTest() {
        std::filesystem::create_directories(folder + "/configs");
        OrvelMobile::PackFs::shared().initLayer(0, folder, true);
    }
    // The layer list is shared by the whole process, so the layer goes before the folder it points
    // at.
    ~MallTest() override {
        OrvelMobile::PackFs::shared().removeLayers();
        std::filesystem::remove_all(folder);
    }
    void write(std::string_view text) { std::ofstream(folder + "/configs/malldata.xml") << text; }

    // The process ID keeps test processes that run side by side out of one another's files.
    const std::string folder = testing::TempDir() + "mall" + std::to_string(getpid());
    const Ref<KZMall> mall = make<KZMall>();
};

// Old tools declare an encoding that the file doesn't have.
constexpr std::string_view smallMall = R"(<?xml version="1.0" encoding="ISO-8859-1"?>
<mall>
    <item_list>
        <item id="7"><name value="Épée"/><templ_id value="70"/><count value=""/><is_hot value="TRUE"/>
            <restrict_prof value="0x1F"/><need_input_num value="true"/>
            <payments><!-- gold --><gold type="2" price="99"/><silver type="3" price="1"/></payments></item>
        <item id="8"><templ_id value="70"/><original_price/></item>
        <item id="7"><templ_id value="71"/></item>
    </item_list>
    <news/>
    <mall_tree>
        <page name="Arms"><entry id="7" showmodel="true"/><entry id="99"/></page>
        <page name="Empty"/>
    </mall_tree>
</mall>)";

TEST_F(MallTest, ReadsItemsAndPages) {
    EXPECT_EQ(mall->GetCatalogList().size(), 0u);
    write(smallMall);
    EXPECT_TRUE(mall->Init());
    EXPECT_TRUE(mall->LoadMallData()); // the second takes the place of the first

    const KZMallItem* item = mall->FindItemByTid(70);
    ASSERT_TRUE(item);
    // Items 7 and 8 both have template 70; the earlier one in the file is found.
    EXPECT_EQ(item, mall->GetItem(7));
    EXPECT_EQ(item->Name, "Épée");
    // An empty value reads as 0, while the next test shows that a count with no value attribute
    // throws.
    EXPECT_EQ(item->Count, 0);
    EXPECT_TRUE(item->IsHot && !item->IsNew);
    EXPECT_EQ(item->RestrictProf, 31u);
    EXPECT_EQ(item->BuyType, 1);
    // The first payment wins, and the XML comment before it is skipped.
    EXPECT_EQ(item->PaymentType, 2);
    EXPECT_EQ(item->CurrentPrice, 99);
    EXPECT_EQ(mall->GetItem(99), nullptr);
    // The second item with ID 7 is dropped, so its template 71 can't be found.
    EXPECT_EQ(mall->FindItemByTid(71), nullptr);

    ASSERT_EQ(mall->GetCatalogList().size(), 2u);
    const KZMallCatalog& arms = *mall->GetCatalogList().front();
    EXPECT_EQ(arms.Name, "Arms");
    ASSERT_EQ(arms.ItemList.size(), 2u);
    EXPECT_EQ(arms.ItemList[0]->ItemTID, 70);
    EXPECT_TRUE(arms.ItemList[0]->ShowModel);
    // Entry 99 names no item but keeps its place on the page, with a template of 0.
    EXPECT_EQ(arms.ItemList[1]->ItemTID, 0);
}

TEST_F(MallTest, ABadFileLeavesTheOldCatalogue) {
    EXPECT_THROW(mall->Init(), IOException);
    write(smallMall);
    mall->Init();
    for (const char* item :
         {"", "<templ_id value='x'/>", "<templ_id value='99999999999'/>", "<is_new value='1'/>", "<count/>",
          "<restrict_prof/>", "<restrict_prof value='0'/>", "<payments/>", "<name"}) {
        write("<mall><item_list><item id='1'>" + std::string(item) + "</item></item_list></mall>");
        EXPECT_THROW(mall->Init(), FormatException) << item;
        // The broken files hold item 1 alone, so finding item 7 proves that the earlier catalogue
        // survived.
        EXPECT_TRUE(mall->GetItem(7)) << item;
    }
}

} // namespace
