#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/data/downloader.h"
#include "client/data/player.h"
#include "client/store/customise.h"
#include "engine/files.h"
#include "engine/network.h"

// The player's own picture on an item: shown, uploaded, reset, and how a joint wears it.

namespace {

constexpr const char* noPicture = "../textures/store/inventory/noise.tga";

struct TexturePreview {
    InventoryItemRef item;
    ElementRef picture, loading;
};

// ---- The picture that is there

// The inventory's screen shares the texture: both let go of it first, so that the file is read again.
void reload(const TexturePreview& preview) {
    preview.picture->updateImage();
    Store::InventoryChanged.tell();
    Downloader::SafeCall([preview] { preview.picture->updateImage({preview.item->getIconPath(true), noPicture}); });
}

// The server makes it ready, and the engine brings it if it is newer.
void prepare(const TexturePreview& preview, bool forceReload) {
    const std::string id = num(preview.item->inventid);
    const auto show = [=](bool isNew) {
        preview.loading->kill();
        if (isNew || forceReload) reload(preview); // it may have been reset
    };
    const auto await = [=] {
        if (!forceReload && preview.item->getIconPath() == preview.item->getIconPath(true)) return show(false);
        Downloader::await("/store/inventory/" + id + ".tga", show, preview.picture);
    };
    const auto tellNone = [=] {
        show(false);
        preview.picture->addChild({.bgColor = {0, 0, 0, 0.5}})->addAdaptedText(tr("INVENTORYNOTEXTUREUPLOADED"));
    };
    Request::send({.call = [id] { download_server_file("customtexture&invid=" + id, 0); },
                   .name = "morvashop_inventory_" + id + "_texture_prepare",
                   .owner = preview.picture,
                   .success = await,
                   .refused = tellNone,
                   .failure =
                       [preview] {
                           preview.loading->kill();
                           MVMenu::showStatusMessage(tr("REQUESTUNKNOWNERROR"));
                       }});
}

// ---- What the server says of a change

// Its last number is 0 when all went well: "GATEWAY 0; success 0", "GATEWAY 0; 0 1", "GATEWAY 0; It is too large 1".
struct TextureAnswer : GatewayAnswer {
    bool hasFault;
    explicit TextureAnswer(const std::string& reply) : GatewayAnswer(reply), hasFault(reply.starts_with("ERROR")) {
        const size_t last = text.find_last_not_of("0123456789") + 1;
        if (!reply.starts_with("GATEWAY") || last == text.size() || (last && text[last - 1] != ' ')) return;
        hasFault = text.substr(last) != "0";
        text = trimmed(text.substr(0, last));
    }
};

// The word begins one: "unsuccessful" is none.
bool tellsSuccess(std::string_view text) {
    const size_t at = text.find("success");
    return at == 0 || (at != text.npos && !isLatinLetter(text[at - 1]));
}

// ---- Another one

void upload(const CustomizeWindow& window, const std::string& file) {
    const auto read = [window](const std::string& reply) -> std::optional<ActionOutcome> {
        if (reply.empty()) return {};
        const TextureAnswer answer(reply);
        if (!answer.hasFault && (answer.isDone == true || tellsSuccess(answer.text))) return window.changed();
        return ActionOutcome{answer.text.empty() ? tr("REQUESTUNKNOWNERROR") : answer.text};
    };
    Request::act({.call = [id = window.item->inventid, file] { upload_item_texture(id, file); },
                  .name = "upload_texture" + num(window.item->inventid),
                  .cover = window.cover(tr("INVENTORYUPLOADINGFILE")),
                  .owner = window.overlay,
                  .changes = Store::refreshInventory,
                  .outcome = read,
                  .done = [window] { customizeItemTexture(window, true); }});
}

std::string extensionOf(std::string_view file) {
    const size_t dot = file.rfind('.');
    return dot == file.npos ? "" : std::string(file.substr(dot + 1));
}
void offerUpload(const CustomizeWindow& window, const std::string& file) {
    const std::string name = file.substr(file.find_last_of("/\\") + 1);
    const std::string question =
        tr("INVENTORYUPLOADTEXTURECONFIRM1",
           {extensionOf(name).empty() ? file : name, tr("INVENTORYUPLOADTEXTURECONFIRM2"), window.item->name()}) +
        questionMark() + "\n" + tr("INVENTORYUPLOADTEXTUREOVERWRITENOTICE");
    MVMenu::showConfirmationWindow(question, [window, file] { upload(window, file); });
}

void browse(const CustomizeWindow& window) {
    if (!open_file_browser({"Image Files", "jpg;jpeg;png;tga;gif;bmp", "All Files", "*"})) return;
    listen(window.overlay->addChild({}), "filebrowser_select", [window](const std::string& file) {
        if (!file.empty()) offerUpload(window, file);
        return 1;
    });
}
int takeDrop(const CustomizeWindow& window, const std::string& file) {
    constexpr std::array<std::string_view, 6> accepted{"jpg", "jpeg", "png", "tga", "gif", "bmp"};
    if (!in_array(extensionOf(file), accepted)) return 0;
    offerUpload(window, file);
    return 1;
}

void reset(const CustomizeWindow& window) {
    window.request({.action = StoreInternal::InventoryActions::TextureReset,
                    .message = tr("INVENTORYTEXTURERESETCONFIRM"),
                    .data = num(window.item->inventid),
                    .name = "inventory_texreset"},
                   [](const CustomizeWindow& window) { customizeItemTexture(window, true); });
}

// ---- On joints

struct DisplayMode {
    int mode;
    std::string_view name;
};
using namespace TextureDisplayMode;
constexpr DisplayMode displayModes[] = {{DEFAULT, "INVENTORYTEXTUREMODEDEFAULT"_key},
                                        {TEXTURE_ALL, "INVENTORYTEXTUREMODE2"_key},
                                        {TEXTURE_RELAX, "INVENTORYTEXTUREMODE3"_key},
                                        {TEXTURE_FORCE, "INVENTORYTEXTUREMODE4"_key},
                                        {COLOR_RELAX, "INVENTORYTEXTUREMODE5"_key},
                                        {COLOR_FORCE, "INVENTORYTEXTUREMODE6"_key},
                                        {TEXTURE_RELAX_COLOR_FORCE, "INVENTORYTEXTUREMODE7"_key},
                                        {COLOR_RELAX_TEXTURE_FORCE, "INVENTORYTEXTUREMODE8"_key}};

// `box` is the dropdown's, which takes no other choice meanwhile.
void submitMode(const InventoryItemRef& item, const ElementRef& box, int mode) {
    box->deactivate();
    const auto changes = [](const ActionOutcome& outcome) {
        outcome.reply.empty() ? Store::refreshPossessions() : PlayerInfo::refreshBalances(); // its mode is known then
    };
    const auto read = [](const std::string& reply) -> std::optional<ActionOutcome> {
        const TextureAnswer answer(reply);
        if (!answer.isDone) return {};
        if (*answer.isDone && !answer.hasFault) return ActionOutcome{tr("INVENTORYTEXTUREMODECHANGED"), true};
        return ActionOutcome{inLines(tr("ERRORTRYAGAIN"), answer.text)};
    };
    const auto end = [=](const ActionOutcome& outcome) {
        box->activate();
        MVMenu::showStatusMessage(outcome.text);
        if (outcome.isDone) item->upgrade_level = mode;
    };
    Request::act({.call = [id = item->inventid, mode] { submit_texture_item_mode(id, mode); },
                  .name = "set_texture_mode" + num(item->inventid),
                  .cover = MVMenu::displayLoadingMark(box, {}, box->size.h / 3),
                  .owner = box,
                  .changes = changes,
                  .outcome = read,
                  .done = end,
                  .failed = end,
                  .cancelled = [box] { box->activate(); }});
}

void addModeChoice(FormRows& rows, const InventoryItemRef& item) {
    const Shared<ElementRef> box;
    std::vector<DropdownElement> modes;
    for (const auto& [mode, name] : displayModes)
        modes.push_back({.text = tr(name),
                         .action = [item, box, mode] { submitMode(item, *box, mode); },
                         .selected = mode == item->upgrade_level});
    *box = fillWithDropdown(rows.addLabelled(tr("INVENTORYTEXTUREDISPLAYMODE")), std::move(modes))->selectedElement;
}
}

void customizeItemTexture(const CustomizeWindow& window, bool forceReload) {
    const ElementRef& section = window.customizeSectionHolder;
    section->kill(true);
    FormRows rows(section, 6);
    if (Store::getItemInfo(window.item->itemid).catid == StoreCategory::JointTextures) addModeChoice(rows, window.item);

    const ElementRef frame = rows.add(rows.roomBefore(1));
    TexturePreview preview{window.item, {}, {}};
    preview.picture = addPart(frame, centred(frame, frame->size.h),
                              {.bgImage = ImagePath(window.item->getIconPath(true), noPicture)});
    preview.loading = preview.picture->addChild({.bgColor = {0, 0, 0, 0.5}});
    MVMenu::displayLoadingMark(preview.loading);
    prepare(preview, forceReload);

    const auto [uploadPlace, resetPlace] = rows.addHalves();
    fillWithButton(uploadPlace, tr("INVENTORYUPLOADNEWTEXTURE"), [window] { browse(window); });
    fillWithButton(resetPlace, tr("INVENTORYRESETTEXTURE"), [window] { reset(window); });
    listen(uploadPlace, "dropfile", [window](const std::string& file) { return takeDrop(window, file); });
}
