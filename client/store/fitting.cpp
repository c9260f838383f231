#include "client/base/files.h"
#include "client/base/lines.h"
#include "client/data/request.h"
#include "client/store/preview.h"
#include "engine/appearance.h"
#include "engine/draw.h"
#include "engine/hooks.h"
#include "engine/network.h"

// How items look on the fighter in the game: colours, hair and 3D objects.

namespace {

using namespace StoreCategory;
constexpr const char* fittingSet = Store::HookNameVanilla;
using HairStyle = std::vector<HairSettings>;
std::map<int, HairStyle> HairCache; // by item; one without hairs is none

std::shared_ptr<MVMenuStatusMessage> showLoading() {
    MVMenu::showStatusMessage(tr("STORELOADING"), 10000);
    return MVMenu::StatusMessage;
}

// ---- Colours

void holdGrip(const Color& color, const Vector3Base& shift) {
    add_hook("draw3d", fittingSet, [color, shift] {
        set_grip_info(tori, BODYPARTS::R_HAND, 1);
        const Vector3Base hand = get_body_info(tori, BODYPARTS::R_HAND).pos;
        setColor(color, 0.7);
        draw_sphere({hand.x + shift.x, hand.y + shift.y, hand.z + shift.z}, 0.08);
    });
}

void drawRing(int color) {
    set_ground_impact_color(tori, color);
    draw_ground_impact(tori);
}

void emote(const StoreItem& item) {
    std::string name = item.itemname;
    std::erase_if(name, isControl);
    const std::string code = (item.colorid > 99 ? "%" : item.colorid > 9 ? "^" : "^0") + num(item.colorid);
    runCmd("em " + code + name);
}

constexpr int trails[] = {BodyTrail::RIGHT_HAND, BodyTrail::LEFT_HAND, BodyTrail::RIGHT_LEG, BodyTrail::LEFT_LEG};

void wearPack(const StoreItem& item) {
    const int c = item.colorid;
    const Color color = get_color_rgba(c);
    set_blood_color(tori, c);
    set_joint_relax_color(tori, c);
    set_torso_color(tori, c);
    set_ghost_color(tori, c);
    drawRing(c);
    set_gradient_color(tori, c, c);
    set_joint_force_color(tori, c);
    Store::VanillaHud = {color, color};
    for (const int trail : trails) set_separate_trail_color(tori, trail, c);
    holdGrip(color, {0.12, 0.07, 0.02});
    emote(item);
}

void wearColor(const StoreItem& item) {
    const int c = item.colorid;
    if (!StoreInternal::isItemColor(c)) return;
    switch (item.catid) {
    case BloodColors:
        return set_blood_color(tori, c);
    case RelaxColors:
        return set_joint_relax_color(tori, c);
    case TorsoColors:
        return set_torso_color(tori, c);
    case GhostColors:
        return set_ghost_color(tori, c);
    case DQRings:
        return drawRing(c);
    case PrimaryGradients:
        return set_gradient_primary_color(tori, c);
    case SecondaryGradients:
        return set_gradient_secondary_color(tori, c);
    case ForceColors:
        return set_joint_force_color(tori, c);
    case Timers:
        Store::VanillaHud.timer = get_color_rgba(c);
        return;
    case RightHandMotionTrail:
    case LeftHandMotionTrail:
    case RightLegMotionTrail:
    case LeftLegMotionTrail:
        return set_separate_trail_color(tori, trails[item.catid - RightHandMotionTrail], c);
    case UserTextColour:
        Store::VanillaHud.texts = get_color_rgba(c);
        return;
    case GripColors:
        return holdGrip(get_color_rgba(c), {-0.12, -0.07, 0.02});
    case EmoteColors:
        return emote(item);
    case ColorPacks:
        return wearPack(item);
    case HairColor:
        return set_hair_color(tori, c);
    }
}

// ---- Hair

constexpr int hairSlots = 16;

void wearHair(const HairStyle& style) {
    for (int slot = 0; slot < hairSlots; ++slot)
        set_hair_settings(tori, slot < int(style.size()) ? style[size_t(slot)] : HairSettings{slot});
    reset_hair(tori);
    set_hair_color(tori, 0);
}

std::optional<HairSettings> hairFrom(std::string_view line) {
    HairSettings hair{};
    const std::vector<std::string_view> values = valuesOf(line);
    if (values.size() < hair.size()) return {};
    for (size_t i = 0; i < hair.size(); ++i) {
        const auto value = parseWhole(values[i]);
        if (!value) return {};
        hair[i] = *value;
    }
    return hair[0] >= 0 && hair[0] < hairSlots ? std::optional(hair) : std::nullopt;
}

void previewHairVanilla(const StoreItem& item) {
    static int lastStyle = 0; // that was chosen: others that come late aren't put on
    lastStyle = item.itemid;
    if (const auto known = HairCache.find(item.itemid); known != HairCache.end()) return wearHair(known->second);
    const auto loading = showLoading();
    Request::send({.call = [id = item.itemid] { download_server_info("get_hair&itemid=" + num(id)); },
                   .name = "storevanillahair" + num(item.itemid),
                   .success =
                       [loading, id = item.itemid](const std::string& reply) {
                           loading->endTime = UIElement::clock;
                           HairStyle& style = HairCache[id] = {}; // it may have been asked for twice
                           for (const std::string_view line : linesOf(reply))
                               if (const auto hair = hairFrom(line)) style.push_back(*hair);
                           if (STORE_VANILLA_PREVIEW && id == lastStyle) wearHair(style);
                       },
                   .refused =
                       [loading, id = item.itemid] {
                           loading->endTime = UIElement::clock;
                           HairCache[id] = {};
                           MVMenu::showStatusMessage(tr("STOREREQUESTNOTHAIRSTYLE"));
                       },
                   .failure =
                       [loading](const std::string& error) {
                           loading->endTime = UIElement::clock;
                           MVMenu::showStatusMessage(tr("REQUESTCONNECTIONERROR") + ": " + error);
                       }});
}

// ---- 3D objects

// They are shown at their first level.
const StoreModel* modelOf(int itemid) {
    const auto known = Store::Models.find(itemid);
    return known == Store::Models.end() ? nullptr : known->second.at(1);
}

std::string commandFor(const StoreModel& model) {
    const std::string file = " load data/models/store/" + num(model.itemid) + ".obj 0 ";
    using namespace StoreInternal;
    if (model.bodyid >= FirstFloorPlace) return "objfloor" + file + num(model.bodyid - FirstFloorPlace);
    const bool onJoint = model.bodyid >= FirstJointPlace;
    std::string command =
        (onJoint ? "objjoint" : "obj") + file + num(onJoint ? model.bodyid - FirstJointPlace : model.bodyid);
    for (const double value : {double(model.colorid), model.alpha, double(model.textured), double(model.dynamic),
                               double(replacesItsPlace(model))})
        command += " " + num(value);
    return command;
}

bool wearModel(int itemid) {
    const StoreModel* model = modelOf(itemid);
    if (!model) return true; // nothing to wait for
    const std::string file = "../data/models/store/" + num(itemid);
    if (!Files::Exists(file + ".obj") || (model->textured && !Files::Exists(file + "_obj.tga"))) return false;
    runCmd(commandFor(*model), false, CMD_ECHO_FORCE_DISABLED);
    return true;
}

// Those that aren't there are downloaded, one after the other. One that doesn't come is asked for again, once.
void wearModels(std::vector<int> items, int asked = 0) {
    static int lastChoice = 0; // takes the place of what is still on its way for an earlier one
    const size_t missing = items.size();
    std::erase_if(items, wearModel);
    if (items.empty()) return;
    const int choice = ++lastChoice;
    if (items.size() < missing) asked = 0;
    if (asked == 2) return MVMenu::showStatusMessage(tr("STOREMODELNOTFOUND"));
    const auto loading = showLoading();
    const auto goOn = [loading, items, asked, choice] {
        loading->endTime = UIElement::clock;
        if (STORE_VANILLA_PREVIEW && choice == lastChoice) wearModels(items, asked + 1);
    };
    Request::send({.call = [file = num(items[0])] { download_server_file(file, 1); },
                   .name = "store_obj_downloader",
                   .success = goOn,
                   .failure = goOn});
}

void previewModel(const StoreItem& item) {
    if (modelOf(item.itemid)) return wearModels({item.itemid});
    MVMenu::showStatusMessage(tr("STORELOADING"));
    Store::Download();
}
}

void Store::doItemPreviewVanilla(const StoreItem& item) {
    switch (item.catid) {
    case HairStyles:
        return previewHairVanilla(item);
    case Objects3D:
        return previewModel(item);
    case FullToris:
        return wearModels(item.contents);
    default:
        wearColor(item);
    }
    // A pack may have no colour of its own.
    if (item.catid == ColorPacks && !item.colorid)
        for (const int id : item.contents) wearColor(Store::getItemInfo(id));
}
