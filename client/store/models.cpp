#include "client/base/files.h"
#include "client/data/request.h"
#include "client/store/preview.h"
#include "engine/draw.h"
#include "engine/network.h"
#include "engine/options.h"

// 3D objects on the player's figure. Their models aren't part of the game: they are downloaded when they are looked at.

namespace {

constexpr double viewScale = 2; // the figure is twice as large as a fighter

// Stones that take the place of the joint that relaxes under them, whatever their data say.
bool isRelaxStone(int itemid) { return itemid == 3140 || (itemid >= 3143 && itemid <= 3161); }

// As the server and the files name an item's model.
std::string modelName(int itemid, int level) {
    const auto model = Store::Models.find(itemid);
    const bool hasLevels = model != Store::Models.end() && model->second.upgradeable();
    return num(itemid) + (hasLevels && level > 1 ? "_" + num(level) : "");
}

const StorePlayerPreviewBody* placeOf(const StoreModel& model, const StorePlayerPreview& figure) {
    using namespace StoreInternal;
    if (model.bodyid < 0 || model.bodyid >= FirstFloorPlace) return nullptr;
    return model.bodyid < FirstJointPlace ? &figure.bodypart[size_t(model.bodyid)]
                                          : &figure.joint[size_t(model.bodyid - FirstJointPlace)];
}

Vector3Base sizeOf(const StoreModel& model, const StorePlayerPreviewBody* place) {
    const double scale = model.dynamic ? viewScale : 5 * viewScale;
    Vector3Base size{0.8, 0.8, 0.8};
    if (model.dynamic && place) size = place->element->size;
    if (size.y == 0) size.y = size.z = size.x; // a ball has just its radius
    return {size.x * scale, size.y * scale, size.z * scale};
}

// Brings what the model sits on to the middle of the view.
void lookAt(const PreviewScene& scene, const StorePlayerPreviewBody* place) {
    if (!place) return scene.turntable->moveTo(0, 7, 4);
    scene.turntable->resetRotation();
    const Vector3Base& pos = place->element->pos;
    scene.root->moveTo(-pos.x, -pos.y, 10 - pos.z);
}

bool drawObjItem(const StoreItem& item, const PreviewScene& scene, const StorePlayerPreview& figure, bool cameraMove,
                 int level) {
    const auto known = Store::Models.find(item.itemid);
    if (known == Store::Models.end()) {
        if (get_option("autoupdate")) Store::Download();
        return false;
    }
    const StoreModel* model = known->second.at(level);
    if (!model) return false;
    const StorePlayerPreviewBody* place = placeOf(*model, figure);
    const Vector3Base pos = place ? place->element->shift : Vector3Base{0, 0, -11}, size = sizeOf(*model, place);
    if (cameraMove) lookAt(scene, place);
    if (place && StoreInternal::replacesItsPlace(*model)) place->hide();

    Color color = StoreInternal::isItemColor(model->colorid) ? get_color_rgba(model->colorid) : UICOLORWHITE;
    color.a = model->alpha / 255;
    scene.root->addChild(
        {.pos = pos, .size = size, .objModel = "../models/store/" + modelName(item.itemid, level), .bgColor = color});
    return true;
}

// ---- Downloads, one after the other

struct ModelChain {
    std::vector<std::string> files;
    StoreItem shownFor;
    int level;
    ElementRef preview; // goes with what is shown until then
};
void showWhatCame(const std::shared_ptr<const ModelChain>& chain) {
    const ModelUpdate arrived{.noReload = true};
    if (chain->level == 1) return Store::showStoreItemInfo(chain->shownFor, arrived);
    const ElementRef holder = chain->preview->parent;
    holder->kill(true);
    Store::showStoreAdvancedItemPreview(holder, chain->shownFor, arrived, chain->level);
}
void fetch(const std::shared_ptr<const ModelChain>& chain, size_t i = 0) {
    if (i == chain->files.size()) return showWhatCame(chain);
    const auto goOn = [chain, i] { fetch(chain, i + 1); };
    Request::send({.call = [file = chain->files[i]] { download_server_file(file, 1); },
                   .name = "store_obj_downloader",
                   .owner = chain->preview,
                   .success = goOn,
                   .refused = goOn,
                   .failure = [chain] { showWhatCame(chain); }});
}
}

bool StoreInternal::replacesItsPlace(const StoreModel& model) { return model.partless || isRelaxStone(model.itemid); }

bool StoreInternal::isItemColor(int colorid) { return colorid > COLORS::NONE && colorid < COLORS::NUM_COLORS; }

bool Store::showObjPreview(const std::vector<StoreItem>& items, const PreviewScene& scene, double trans, int level,
                           const ModelUpdate& update) {
    const StorePlayerPreview figure = showPlayerBody(scene.root, trans);
    const bool isSet = items.size() > 1;
    if (isSet) scene.turntable->moveTo(0, 10, 4.5);
    ModelChain chain{{}, items.back(), level, scene.holder->addChild({})};
    bool isDrawn = false;
    for (const StoreItem& item : items) {
        chain.files.push_back(modelName(item.itemid, level));
        if (Files::Exists("../data/models/store/" + chain.files.back() + ".obj"))
            isDrawn = drawObjItem(item, scene, figure, !isSet, level) || isDrawn;
    }
    if (!update.noReload && (update.updateOverride || get_option("autoupdate") == 1))
        fetch(std::make_shared<const ModelChain>(std::move(chain)));
    return isDrawn;
}
