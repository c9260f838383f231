#include "standin/picture/models.h"
#include "client/base/text.h"
#include "engine/clock.h"
#include "engine/draw3d.h"
#include "standin/fight/space.h"
#include "standin/folder.h"
#include "standin/journal.h"
#include <algorithm>
#include <array>
#include <charconv>
#include <map>
#include <unordered_map>

using namespace space;

namespace {

constexpr size_t biggestFile = 32u << 20, mostTriangles = 1u << 19;
std::array<std::optional<Model>, models::slots> inSlots;

// What is wrong with a file, for the log.
struct Broken : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Takes the next word, or the next line, off the front of a text.
std::string_view take(std::string_view& text, std::string_view ends) {
    text.remove_prefix(std::min(text.find_first_not_of(ends), text.size()));
    const std::string_view word = text.substr(0, text.find_first_of(ends));
    text.remove_prefix(word.size());
    return word;
}
std::string_view takeWord(std::string_view& line) { return take(line, " \t\r"); }
std::string_view takeLine(std::string_view& text) { return take(text, "\n"); }

double takeNumber(std::string_view& line) {
    const std::string_view word = takeWord(line);
    double value = 0;
    if (std::from_chars(word.data(), word.data() + word.size(), value).ec != std::errc() || !std::isfinite(value))
        throw Broken("has \"" + std::string(word) + "\" for a number");
    return value;
}

// A corner of a face: places in the file's lists of points, texture places and normals, -1 for none.
struct Corner {
    int point = -1, picture = -1, normal = -1;
    bool operator==(const Corner&) const = default;
};
struct HashCorner {
    size_t operator()(const Corner& c) const {
        return size_t(c.point) * 73856093u ^ size_t(c.picture) * 19349663u ^ size_t(c.normal) * 83492791u;
    }
};

class Reader {
    std::string folder;
    std::vector<Vector3Base> points, normals;
    std::vector<Vector2Base> places;
    std::vector<Corner> face;
    std::vector<Vector3Base> around;                 // of each point without a normal, the sum of those of its faces
    std::vector<std::pair<std::uint32_t, int>> bare; // vertices without a normal, and their points
    std::unordered_map<Corner, std::uint32_t, HashCorner> shared;
    std::map<std::string, int, std::less<>> materials; // the picture of each
    Model model;

    // Counted from 1, or back from the last one when below 0.
    static int place(std::string_view& word, size_t count) {
        int index = 0;
        const auto end = std::from_chars(word.data(), word.data() + word.size(), index).ptr;
        const long at = index < 0 ? long(count) + index : index - 1L;
        if (at < 0 || at >= long(count)) throw Broken("has a face with a corner that isn't there");
        word.remove_prefix(size_t(end - word.data()));
        return int(at);
    }
    // "point", "point/picture", "point//normal" or "point/picture/normal".
    Corner corner(std::string_view word) const {
        Corner corner;
        corner.point = place(word, points.size());
        if (!word.starts_with('/')) return corner;
        word.remove_prefix(1);
        if (!word.empty() && !word.starts_with('/')) corner.picture = place(word, places.size());
        if (!word.starts_with('/')) return corner;
        word.remove_prefix(1);
        if (!word.empty()) corner.normal = place(word, normals.size());
        return corner;
    }

    std::uint32_t add(const Corner& corner, const Vector3Base& normal) {
        const Vector3Base& point = points[size_t(corner.point)];
        const Vector2Base picture = corner.picture < 0 ? Vector2Base{} : places[size_t(corner.picture)];
        model.vertices.push_back({{float(point.x), float(point.y), float(point.z)},
                                  {float(normal.x), float(normal.y), float(normal.z)},
                                  {float(picture.x), float(1 - picture.y)}});
        return std::uint32_t(model.vertices.size() - 1);
    }
    std::uint32_t index(const Corner& corner, const Vector3Base& flat) {
        if (corner.normal < 0) {
            around.resize(points.size());
            around[size_t(corner.point)] = around[size_t(corner.point)] + flat;
            bare.emplace_back(model.vertices.size(), corner.point);
            return add(corner, flat);
        }
        const auto [known, isNew] = shared.try_emplace(corner);
        if (isNew) known->second = add(corner, normals[size_t(corner.normal)]);
        return known->second;
    }

    void readFace(std::string_view line) {
        face.clear();
        for (auto word = takeWord(line); !word.empty(); word = takeWord(line)) face.push_back(corner(word));
        if (model.indices.size() + 3 * face.size() > 3 * mostTriangles) throw Broken("has too many faces");
        Vector3Base flat;
        const auto at = [&](size_t i) { return points[size_t(face[i].point)]; };
        for (size_t i = 2; i < face.size(); ++i) flat = flat + cross(at(i - 1) - at(0), at(i) - at(0));
        if (const double size = length(flat); size > 0) flat = flat * (1 / size);
        for (size_t i = 2; i < face.size(); ++i)
            for (const size_t corner : {size_t(0), i - 1, i}) model.indices.push_back(index(face[corner], flat));
    }

    // Where a file has no normals, faces that bend a little run into each other and sharp edges stay.
    void smooth() {
        for (const auto& [vertex, point] : bare) {
            float(&own)[3] = model.vertices[vertex].outward;
            const Vector3Base& sum = around[size_t(point)];
            const double size = length(sum);
            if (size == 0 || dot(sum, {own[0], own[1], own[2]}) < 0.7 * size) continue;
            own[0] = float(sum.x / size);
            own[1] = float(sum.y / size);
            own[2] = float(sum.z / size);
        }
    }

    int readPicture(const std::string& file) {
        const auto content = folder::read(file);
        auto image = content ? readTga(*content) : std::nullopt;
        if (!image) throw Broken("has a texture that can't be read: " + file);
        model.pictures.push_back(std::move(*image));
        return int(model.pictures.size() - 1);
    }
    // The file comes last, after options, and lies beside the model wherever its maker had it.
    static std::string_view fileName(std::string_view line) {
        line = trimmed(line);
        return line.substr(line.find_last_of(line.starts_with('-') ? "/\\ " : "/\\") + 1);
    }
    void readMaterials(std::string_view name) {
        const auto content = folder::read(folder + std::string(name));
        if (!content) return;
        std::string material;
        for (std::string_view text = *content; !text.empty();) {
            std::string_view line = takeLine(text), word = takeWord(line);
            if (word == "newmtl") materials[material = takeWord(line)] = -1;
            if (word == "map_Kd") materials[material] = readPicture(folder + std::string(fileName(line)));
        }
    }
    void beginPart(std::string_view material) {
        const auto known = materials.find(material);
        model.parts.push_back({int(model.indices.size()), 0, known == materials.end() ? -1 : known->second});
    }

    void readLine(std::string_view line) {
        const std::string_view word = takeWord(line);
        const auto number = [&] { return takeNumber(line); };
        if (word == "v") points.push_back({number(), number(), number()});
        if (word == "vn") normals.push_back({number(), number(), number()});
        if (word == "vt") places.push_back({number(), line.find_first_not_of(" \t\r") == line.npos ? 0 : number()});
        if (word == "f") readFace(line);
        if (word == "mtllib") readMaterials(takeWord(line));
        if (word == "usemtl") beginPart(takeWord(line));
    }

public:
    Model read(const std::string& path) {
        auto content = folder::read(path + ".obj");
        if (!content) throw Broken("can't be read");
        if (content->size() > biggestFile) throw Broken("is too big");
        for (size_t at = 0; (at = content->find("\\\n", at)) != content->npos;) content->replace(at, 2, "  ");
        folder = path.substr(0, path.rfind('/') + 1);
        model.parts.push_back({});
        for (std::string_view text = *content; !text.empty();) readLine(takeLine(text));
        if (model.indices.empty()) throw Broken("has no faces");
        smooth();

        for (size_t i = 0; i < model.parts.size(); ++i) {
            const bool isLast = i + 1 == model.parts.size();
            model.parts[i].count =
                (isLast ? int(model.indices.size()) : model.parts[i + 1].first) - model.parts[i].first;
        }
        if (!model.pictures.empty()) return std::move(model);
        if (folder::read(path + "_obj.tga")) {
            readPicture(path + "_obj.tga");
            for (Model::Part& part : model.parts) part.picture = 0;
        }
        return std::move(model);
    }
};
}

std::optional<Model> readModel(std::string_view path) {
    try {
        return Reader().read(std::string(path));
    } catch (const Broken& fault) {
        log_line("model " + std::string(path) + ".obj " + fault.what());
        return {};
    }
}

namespace {
bool fill(int slot, std::string_view path) {
    auto& model = inSlots[size_t(slot)];
    model = readModel(path);
    ++models::changes;
    if (model) model->serial = models::changes;
    return model.has_value();
}
}

const Model* models::in(int slot) {
    return slot >= 0 && slot < slots && inSlots[size_t(slot)] ? &*inSlots[size_t(slot)] : nullptr;
}

int models::ofGame(std::string_view path) {
    struct File {
        std::string path;
        folder::Watch watch;
        double asked = 0;
    };
    static std::array<File, slots - ofClient> files;
    auto file = std::ranges::find(files, path, &File::path);
    const bool isNew = file == files.end();
    if (isNew) file = std::ranges::min_element(files, {}, &File::asked); // nobody has worn that one for long
    const int slot = ofClient + int(file - files.begin());
    if (isNew) {
        *file = {.path = std::string(path)};
        inSlots[size_t(slot)].reset();
    }
    file->asked = clock_real();
    if (file->watch.hasChanged(std::string(path) + ".obj")) fill(slot, path);
    return in(slot) ? slot : -1;
}

bool load_obj(int model, std::string_view path, bool absolute) {
    journal::call("load_obj", model, path, absolute);
    if (model < 0 || model >= models::ofClient) {
        log_line("load_obj: there is no slot " + num(model));
        return false;
    }
    return fill(model, absolute ? std::string(path) : "data/models/" + std::string(path));
}
void unload_obj(int model) {
    journal::call("unload_obj", model);
    if (model >= models::ofClient || !models::in(model)) return;
    inSlots[size_t(model)].reset();
    ++models::changes;
}
