#include "client/base/files.h"
#include "client/data/player.h"
#include "client/store/internal.h"
#include "standin/picture/scene.h"
#include "standin/service/server.h"
#include "standin/window.h"
#include "tests/screen.h"
#include <cstdlib>
#include <set>

// A preview of one item of each of the store's categories, to be looked at like the widgets.
struct PreviewGallery : Screen {
    void open() {
        for (const char* file : {"data/store.txt", "data/store_obj.txt"}) folder::write(file, *server::file(file));
        resize_window(1280, 960);
        root = UIElement::make({.size = {WIN_W, WIN_H}, .bgColor = MV_MENU_DEFAULT_BG_COLOR, .uiColor = UICOLORWHITE});
        Store::GetItems();
        Store::GetModelsData();
        MV_MENU_PLAYER_INFO.items.colors = {.force = COLORS::NEPTUNE,
                                            .relax = COLORS::AQUA,
                                            .pgrad = COLORS::MARINE,
                                            .sgrad = COLORS::WHITE,
                                            .torso = COLORS::ORC};
    }
    void save(const std::string& name) {
        for (int i = 0; i < 40; ++i) {
            scene::begin();
            frame();
            scene::enter(scene::VIEWPORT);
            UIElement3D::drawViewport(MV_MENU_MAIN_GLOBALID);
            scene::enter(scene::NONE);
        }
        const char* folder = std::getenv("MORVANTA_PICTURES");
        EXPECT_TRUE(!folder || picture::save(std::filesystem::path(folder) / (name + ".png")));
    }
    void show(const StoreItem& item, int place, int level = 1) {
        constexpr double w = 240, h = 170;
        const Point at{20 + place % 5 * (w + 10), 30 + place / 5 * (h + 30.)};
        root->addChild({.pos = {at.x, at.y - 18}, .size = {w, 16}})
            ->addAdaptedText(item.itemname, {.font = FONTS::SMALL});
        auto holder =
            root->addChild({.pos = at, .size = {w, h}, .bgColor = MV_MENU_DEFAULT_DARKER_COLOR, .interactive = true});
        Store::showStoreAdvancedItemPreview(holder, item, {.noReload = true}, level);
    }
};

TEST_F(PreviewGallery, showsEveryCategory) {
    open();
    std::set<int> shown;
    for (const auto& [id, item] : Store::Items)
        if (item.colorid && shown.insert(item.catid).second) show(item, int(shown.size()) - 1);
    save("previews-colours");
}

TEST_F(PreviewGallery, showsModelsAndEffects) {
    open();
    int place = 0;
    for (const int id : {3001, 3002, 3003, 3004, 3005, 3006, 3007, 3301, 3302}) {
        const std::string file = "data/models/store/" + num(id) + ".obj";
        if (const auto model = server::file(file)) folder::write(file, *model);
        show(Store::getItemInfo(id), place++);
    }
    show(Store::getItemInfo(202), place++);
    for (int id = 3201; id <= 3205; ++id) show(Store::getItemInfo(id), place++);
    show(Store::getItemInfo(201), place++);
    save("previews-models");
}
