#include "client/base/files.h"
#include "client/base/helpers.h"
#include "client/scripts/internal.h"
#include "engine/camera.h"
#include "engine/console.h"
#include "engine/world.h"
#include <map>
#include <numbers>

// Writes the moment on the screen as two scenes for a RenderMan renderer: shadow.rib, which gives the light's shadow
// map, and main.rib, the picture, which reads that map.

namespace {

constexpr const char *rib = "renderman/main.rib", *shadow_rib = "renderman/shadow.rib";
constexpr double frame_len = 0.01; // seconds that the shutter is open
constexpr int fov = 49;

// ---- Lines of a scene

std::string written(double value) {
    char text[32];
    std::snprintf(text, sizeof text, "%.14g", value); // "-0" too
    return text;
}
std::string written(std::string_view value) { return std::string(value); }
std::string written(const Vector3Base& v) { return written(v.x) + " " + written(v.y) + " " + written(v.z); }

struct Scene {
    std::string text;

    // A line of values with blanks between them.
    template <class... Values>
    void add(const Values&... values) {
        ((text += written(values) + ' '), ...);
        text.back() = '\n';
    }
    void addAll(std::initializer_list<const char*> lines) {
        for (const char* line : lines) add(line);
    }
};

struct Cam {
    Vector3Base pos, lookat;
};

double degrees(double angle) { return angle * 180 / std::numbers::pi; }

void placecam(const Cam& cam, Scene& file) {
    const Vector3Base d = {cam.lookat.x - cam.pos.x, cam.lookat.y - cam.pos.y, cam.lookat.z - cam.pos.z};
    const double angle1 = degrees(std::atan2(d.x, d.y)), angle2 = degrees(std::atan2(std::hypot(d.x, d.y), d.z));
    file.add("Scale 1 -1 1");
    file.add("Translate 0 0", std::hypot(d.x, d.y, d.z));
    file.add("Rotate", angle2, "1 0 0");
    file.add("Rotate", angle1, "0 0 1");
    file.add("Translate", Vector3Base{-cam.lookat.x, -cam.lookat.y, -cam.lookat.z});
}

// ---- What moves: where it was when the shutter opened, and where it is

int get_body_from_joint(std::string_view joint) {
    using namespace BODYPARTS;
    static const std::map<std::string, int, std::less<>> bodies = {{"neck", HEAD},
                                                                   {"chest", BREAST},
                                                                   {"lumbar", CHEST},
                                                                   {"abs", STOMACH},
                                                                   {"right pecs", R_PECS},
                                                                   {"right shoulder", R_BICEPS},
                                                                   {"right elbow", R_TRICEPS},
                                                                   {"left pecs", L_PECS},
                                                                   {"left shoulder", L_BICEPS},
                                                                   {"left elbow", L_TRICEPS},
                                                                   {"right wrist", R_HAND},
                                                                   {"left wrist", L_HAND},
                                                                   {"right glute", R_BUTT},
                                                                   {"left glute", L_BUTT},
                                                                   {"right hip", R_THIGH},
                                                                   {"left hip", L_THIGH},
                                                                   {"right knee", R_THIGH},
                                                                   {"left knee", L_THIGH},
                                                                   {"right ankle", R_LEG},
                                                                   {"left ankle", L_LEG}};
    const auto body = bodies.find(lower(joint));
    return body == bodies.end() ? -1 : body->second;
}

Vector3Base earlier(const Vector3Base& pos, const Vector3Base& velocity) {
    return {pos.x - velocity.x * frame_len, pos.y - velocity.y * frame_len, pos.z - velocity.z * frame_len};
}
void addMotion(Scene& file, const Vector3Base& pos, const Vector3Base& velocity) {
    file.add("MotionBegin [0 1]");
    file.add("Translate", earlier(pos, velocity));
    file.add("Translate", pos);
    file.add("MotionEnd");
}

void addPlace(Scene& file, const char* word, const MatrixMV& rot, const Vector3Base& pos) {
    file.add(word, "[");
    file.add(rot.r0, rot.r4, rot.r8, 0);
    file.add(rot.r1, rot.r5, rot.r9, 0);
    file.add(rot.r2, rot.r6, rot.r10, 0);
    file.add(pos, 1);
    file.add("]");
    file.add("");
}

// ---- Shapes, each in its own frame

void addSphere(Scene& file, double radius) { file.add("Sphere", radius, "-" + written(radius), radius, 360); }

void addShift(Scene& file, double up) {
    file.addAll({"ConcatTransform [", "1 0 0 0", "0 1 0 0", "0 0 1 0"});
    file.add("0 0", up, 1);
    file.add("]");
}
void addCapsule(Scene& file, double radius, double half) {
    file.add("Cylinder", radius, "-" + written(half), half, 360);
    file.add("");
    addShift(file, half);
    file.add("Sphere", radius, 0, radius, 360);
    file.add("");
    addShift(file, -2 * half);
    file.add("");
    file.add("Sphere", radius, "-" + written(radius), 0, 360);
    file.add("");
}
void addBox(Scene& file, const Vector3Base& half) {
    file.addAll({"PointsPolygons", "", "\t[ 4 4 4 4 4 4 ] ", "", "\t[", "\t\t 4 5 6 7", "\t\t 5 1 2 6", "\t\t 0 4 7 3",
                 "\t\t 4 0 1 5", "\t\t 7 6 2 3", "\t\t 1 0 3 2", "\t]", "", "", "\t\"P\" ["});
    for (const char* corner : {"-+-", "++-", "+--", "---", "-++", "+++", "+-+", "--+"}) {
        const auto side = [corner](int axis, double size) {
            return (corner[axis] == '-' ? " -" : "  ") + written(size);
        };
        file.add("\t" + side(0, half.x) + side(1, half.y) + side(2, half.z));
    }
    file.addAll({"\t]", ""});
}
void addShape(Scene& file, int body, const Vector3Base& sides) {
    using namespace BODYPARTS;
    if (body == HEAD) {
        addSphere(file, sides.x);
        file.add("");
    } else if (body >= R_THIGH && body <= R_LEG)
        addCapsule(file, sides.x, sides.y / 2);
    else
        addBox(file, {sides.x / 2, sides.y / 2, sides.z / 2});
}

// ---- Fighters

void addJoint(Scene& main, Scene& shadow, int player, int joint) {
    const std::string name = get_joint_info(player, joint).mod_name;
    const Vector3Base pos = get_joint_pos(player, joint);
    const int body = get_body_from_joint(name);
    for (Scene* file : {&main, &shadow}) {
        file->add("#", name);
        file->add("TransformBegin");
        if (file == &main)
            addMotion(*file, pos, body < 0 ? Vector3Base{} : get_body_linear_vel(player, body));
        else
            file->add("Translate", pos);
        addSphere(*file, get_joint_radius(player, joint));
        file->addAll({"TransformEnd", ""});
    }
}

void addBody(Scene& main, Scene& shadow, int player, int number) {
    const BodyInfo body = get_body_info(player, number);
    for (Scene* file : {&main, &shadow}) {
        file->add("#", number, body.name);
        file->add("TransformBegin");
        if (file == &main) {
            addPlace(*file, "Transform", body.rot, {});
            file->add("MotionBegin [0 1]");
            addPlace(*file, "Transform", body.rot, earlier(body.pos, get_body_linear_vel(player, number)));
            addPlace(*file, "ConcatTransform", body.rot, body.pos);
            file->add("MotionEnd");
        } else
            addPlace(*file, "Transform", body.rot, body.pos);
        addShape(*file, number, body.sides);
        file->addAll({"TransformEnd", ""});
    }
}

void addFighter(Scene& main, Scene& shadow, int player) {
    for (Scene* file : {&main, &shadow}) {
        file->add("# ---=== Player", player, "===---");
        file->addAll({"", "# - JOINTS -"});
    }
    main.addAll({"Surface \"plastic\"", player ? "Color [0 0.25 1]" : "Color [1 0.5 0]", ""});
    shadow.add("Surface \"null\"");
    for (int joint = 0; joint < 20; ++joint) addJoint(main, shadow, player, joint);
    main.addAll({"# - BODY -", "Surface \"plastic\"", "Color [1 1 1]", ""});
    for (int body = 0; body < 21; ++body) addBody(main, shadow, player, body);
}

// ---- The files

void beginMain(Scene& file, const Cam& camera) {
    const Vector3Base focus = get_body_info(0, BODYPARTS::CHEST).pos;
    const double away = std::hypot(focus.x - camera.pos.x, focus.y - camera.pos.y, focus.z - camera.pos.z);
    file.addAll({"# Image properties", "Display \"main.tif\" \"file\" \"rgb\"", "Format 800 600 1", "PixelSamples 4 4",
                 "Option \"limits\" \"eyesplits\" 16", "", "# Camera settings"});
    file.add("Projection \"perspective\" \"fov\"", fov);
    file.add("DepthOfField 16 1.0", away);
    file.add("");
    placecam(camera, file);
    file.addAll({"", "# Declare", "Declare \"shadowname\" \"string\"", "", "# Lighting",
                 "LightSource \"ambientlight\" 0 \"intensity\" 0.2",
                 "LightSource \"shadowdistant\" 1 \"intensity\" [1] \"from\"", "[4 1 5] \"to\""});
    file.add("[" + written(camera.lookat.x), camera.lookat.y, "0] \"shadowname\" [\"shadow.shd\"] \"width\" [8]");
    file.addAll({"FrameBegin 1", "", "Declare \"background\" \"color\"",
                 "Imager \"background\" \"background\" [ 1 1 1]", "", "WorldBegin", ""});
}
void beginShadow(Scene& file, const Cam& light1) {
    file.addAll({"# Image properties", "Display \"shadow.shd\" \"shadow\" \"z\"", "Format 1024 1024 1",
                 "PixelSamples 2 2", "ShadingRate 1", "PixelFilter \"box\" 1 1",
                 "Hider \"hidden\" \"depthfilter\" \"midpoint\"", "", "# Camera settings"});
    file.add("Projection \"perspective\" \"fov\"", 2 * fov);
    file.add("");
    placecam(light1, file);
    file.addAll({"", "WorldBegin", ""});
}

void addBlood(Scene& file) {
    file.addAll({"# BLOOD", "Color 1 0 0", "", "TransformBegin", ""});
    for (const int blood : get_active_bloods()) {
        const double radius = get_blood_radius(blood);
        file.add("TransformBegin");
        addMotion(file, get_blood_pos(blood), get_blood_vel(blood));
        file.add("Sphere", radius, -radius, radius, 360);
        file.addAll({"TransformEnd", ""});
    }
    file.addAll({"TransformEnd", ""});
}

bool save(const char* path, const Scene& scene) {
    File file = Files::Open(path, FILES_MODE_WRITE);
    file.write(scene.text);
    return file.close();
}
}

void ShelfScripts::renderman() {
    const CameraInfo view = get_camera_info();
    Scene main, shadow;
    beginMain(main, {view.pos, view.lookat});
    beginShadow(shadow, {{4, 1, 5}, {view.lookat.x, view.lookat.y, 0}});
    for (int player = 0; player < std::min(get_world_state().num_players, 2); ++player)
        addFighter(main, shadow, player);
    addBlood(main);
    main.addAll({"TransformBegin", "Scale 50 50 1", "Color [1 1 1]", "", "Patch \"bilinear\" \"P\"", "[-1 -1 0",
                 "1 -1 0", "-1 1 0", "1 1 0]", "TransformEnd", "", "", "WorldEnd", "", "FrameEnd", ""});
    shadow.addAll({"WorldEnd", ""});
    for (Scene* file : {&main, &shadow}) file->text += "# EOF";
    echo(save(rib, main) && save(shadow_rib, shadow) ? "Saved to renderman/main.rib and renderman/shadow.rib"
                                                     : "Can't write renderman/main.rib and renderman/shadow.rib");
}
