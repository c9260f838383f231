#include "client/base/files.h"
#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/tools/animation.h"
#include "client/tools/internal.h"
#include "client/ui/lend.h"
#include "engine/camera.h"
#include "engine/game.h"

// The atmosphere that is loaded: its objects in the world, and what it has changed.

namespace {

using namespace Atmospheres;
using Entity = AtmosphereEntity3D;

constexpr const char *folder = "../data/atmospheres/", *choice = "../data/atmospheres/atmo.cfg", *none = "default.atmo";
constexpr size_t mostObjects = 2000;

Element3DRef EntityHolder; // of the objects
ElementRef Holder2D;       // of their names, and of the shader and the options that are lent

// ---- Movement

// What the animations of an object know of it. Objects of one name share it, and look at the last of them.
struct Memory {
    std::array<std::array<double, 3>, 2> X = {};
    Element3DRef object;
};
using MemoryRef = std::shared_ptr<Memory>;

double& axisOf(Vector3Base& vector, size_t axis) { return axis == 0 ? vector.x : axis == 1 ? vector.y : vector.z; }

// "lock(90);_X=X+1..." begins 90 further on. What stands in such groups is no part of the program.
double takeLocks(std::string& text) {
    constexpr std::string_view lock = "lock(";
    const size_t first = text.find(");");
    const double start = text.starts_with(lock) && first != text.npos
                             ? numberOr(std::string_view(text).substr(lock.size(), first - lock.size()), 0)
                             : 0;
    for (size_t from = 0; (from = text.find(lock, from)) != text.npos;) {
        size_t end = from + lock.size();
        for (int open = 1; end < text.size() && open > 0; ++end) open += (text[end] == '(') - (text[end] == ')');
        if (end >= text.size() || text[end] != ';') {
            from += lock.size();
            continue;
        }
        ++end;
        if (end < text.size() && text[end] == '_') ++end;
        text.erase(from, end - from);
    }
    return start;
}

// What a step of the file comes to in a frame; nothing leaves the object alone.
using Step = std::function<std::optional<double>()>;

enum { POS, ROT };
Step GetFunction(const AtmosphereStep& step, const MemoryRef& memory, int kind, size_t axis, double base) {
    if (const double* number = std::get_if<double>(&step))
        return [n = *number]() -> std::optional<double> { return n == 0 ? std::nullopt : std::optional(n); };
    std::string text = std::get<std::string>(step);
    double& X = memory->X[size_t(kind)][axis];
    X = base + takeLocks(text);
    const auto animation = Animation::read(replaced(text, "_", " "));
    if (!animation) return [] { return std::nullopt; };
    return [animation = *animation, memory, &X] {
        Animation::Scope scope{X, memory->object->pos, memory->object->size};
        const auto value = animation.run(scope);
        X = scope.X;
        return value;
    };
}

void animate(const Element3DRef& object, const Entity& entity, MemoryRef& memory) {
    if (!memory) memory = std::make_shared<Memory>();
    memory->object = object;
    std::array<Step, 3> moves, turns;
    Vector3Base pos = entity.pos, rot = entity.rot;
    for (size_t axis = 0; axis < 3; ++axis) {
        moves[axis] = GetFunction(entity.movement[axis], memory, POS, axis, axisOf(pos, axis));
        turns[axis] = GetFunction(entity.rotation[axis], memory, ROT, axis, axisOf(rot, axis));
    }
    object->addOnEnterFrame([o = object.get(), moves, turns] {
        const auto x = moves[0](), y = moves[1](), z = moves[2]();
        if (x || y || z) o->moveTo(x, y, z);
        const auto a = turns[0](), b = turns[1](), c = turns[2]();
        o->rotate(a.value_or(0), b.value_or(0), c.value_or(0));
    });
}

// ---- Objects

void showName(const Element3DRef& object, const std::string& name) {
    const ElementRef label = Holder2D->addChild({.size = {60, 20}});
    label->addAdaptedText(name);
    object->addCustomDisplay([label, o = object.get()] {
        const Vector3Base at = get_screen_pos(o->pos.x, o->pos.y, o->pos.z);
        label->moveTo(at.z == 0 ? at.x : WIN_W, at.z == 0 ? at.y : 0);
    });
}

class Spawner {
    std::map<std::string, Element3DRef> objects; // by their names, the last of each
    std::map<std::string, MemoryRef> memories;
    size_t count = 0;

public:
    void SpawnObject(const Entity& entity) {
        if (count == mostObjects) return;
        ++count;
        const auto parent = objects.find(entity.parent);
        const Element3DRef object = (parent == objects.end() ? EntityHolder : parent->second)
                                        ->addChild({.pos = entity.pos,
                                                    .size = entity.size,
                                                    .rot = entity.rot,
                                                    .shapeType = entity.shape,
                                                    .objModel = entity.model,
                                                    .bgColor = entity.color,
                                                    .ignoreDepth = entity.ignoreDepth});
        objects[entity.name] = object;
        if (MV_MENU_DEBUG) showName(object, entity.name);
        if (entity.animated) animate(object, entity, memories[entity.name]);
    }
    void spawnCopies(const Entity& entity) {
        for (int i = 1; i <= *entity.count && count < mostObjects; ++i) {
            Entity copy = entity;
            copy.name += num(i);
            scatter({&copy.pos.x, &copy.pos.y, &copy.pos.z}, entity.rpos);
            scatter({&copy.size.x, &copy.size.y, &copy.size.z}, entity.rsize);
            scatter({&copy.color.r, &copy.color.g, &copy.color.b, &copy.color.a}, entity.rcolor);
            SpawnObject(copy);
        }
    }

private:
    static void scatter(std::initializer_list<double*> values, const AtmosphereSpread& spread) {
        constexpr double RandomPrecision = 1000, most = 1e9;
        const double precision = spread.precision > 0 ? spread.precision : RandomPrecision;
        size_t i = 0;
        for (double* value : values) {
            const double steps = std::floor(std::min(std::fabs(spread.by[i++]) * precision, most));
            *value += (double(table::randomPlace(size_t(2 * steps) + 1)) - steps) / precision;
        }
    }
};

// ---- What else it changes

void setShaderOptions(const std::map<int, Color>& options) {
    size_t left = options.size();
    for (const auto& [id, value] : options) set_shader_option(id, value, --left == 0); // the sky is costly: once
}
}

void Atmospheres::LoadAtmo(std::string_view filename) {
    Unload();
    if (lower(filename) == none) return;
    const std::string path =
        filename.starts_with("../") ? "../data/" + std::string(filename.substr(3)) : folder + std::string(filename);
    File file = Files::Open(path);
    if (!file) return;
    const Atmosphere atmosphere = ParseFile(file.readText());

    add_hook("draw3d", HookName, [] { UIElement3D::drawVisuals(MV_ATMOSPHERES_GLOBALID); });
    add_hook("enter_frame", HookName, [] { UIElement3D::drawEnterFrame(MV_ATMOSPHERES_GLOBALID); });
    EntityHolder = UIElement3D::make({.globalid = MV_ATMOSPHERES_GLOBALID});
    Holder2D = UIElement::make({.globalid = MV_MENU_HUB_GLOBALID});
    const int level = Settings::GetLevel();
    Spawner spawner;
    for (const Entity& entity : atmosphere.entities)
        if (entity.min_level <= level && level <= entity.max_level)
            entity.count ? spawner.spawnCopies(entity) : spawner.SpawnObject(entity);

    lendShader(Holder2D, atmosphere.shader);
    setShaderOptions(atmosphere.shaderopts);
    for (const auto& [name, value] : atmosphere.opts) lendOption(Holder2D, name, value);
}

void Atmospheres::Unload() {
    if (const auto holder = std::exchange(EntityHolder, nullptr)) holder->kill();
    if (const auto holder = std::exchange(Holder2D, nullptr)) holder->kill();
    remove_hooks(HookName);
}

void Atmospheres::LoadDefaultAtmo() {
    const auto lines = Files::Open(choice).readAll();
    if (!lines.empty()) LoadAtmo(lines[0]);
}
void Atmospheres::SetDefaultAtmo(std::string_view filename) {
    Tools::replaceWhole(choice, std::string(filename) + "\n");
}
