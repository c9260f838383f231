#include "client/base/files.h"
#include "client/base/lines.h"
#include "client/base/outside.h"
#include "client/scripts/worldbuilder.h"
#include "engine/console.h"

// A block for each object, whose values stand at fixed columns:
//
//     env_obj 1
//         shape box
//         pos 0 0 0
//         ...
//     #END 1

namespace {

using namespace WorldBuilder;

constexpr std::string_view title = "# Environment exported by WorldBuilder";
constexpr size_t properties = 8; // the lines of a block between its first and its last

template <class... Numbers>
std::string joined(Numbers... numbers) {
    std::string text;
    ((text += ' ' + num(numbers)), ...);
    return text;
}

std::string blockOf(const Shape& s, size_t number) {
    return "env_obj " + num(number) + "\n    shape " + s.style + "\n    pos" + joined(s.posx, s.posy, s.posz) +
           "\n    color" + joined(s.colorr, s.colorg, s.colorb, s.colora) + "\n    rot" +
           joined(s.rotx, s.roty, s.rotz) + "\n    sides" + joined(s.sizex, s.sizey, s.sizez) + "\n    material " +
           s.material + "\n    mass" + joined(s.mass) + "\n    flag" + joined(s.flags) + "\n#END " + num(number) +
           "\n\n";
}

std::string_view from(std::string_view line, size_t column) { return line.substr(std::min(column - 1, line.size())); }

void readWord(std::string_view line, size_t column, std::string& word) {
    if (line.size() >= column) word = from(line, column);
}
// Each ends at the next blank, the last one at the line's end. What is no number leaves the value as it is.
void readNumbers(std::string_view line, size_t column, std::initializer_list<double*> values) {
    std::string_view rest = from(line, column);
    size_t left = values.size();
    for (double* value : values) {
        const size_t end = --left ? std::min(rest.find(' '), rest.size()) : rest.size();
        *value = numberOr(rest.substr(0, end), *value);
        rest.remove_prefix(std::min(end + 1, rest.size()));
    }
}

Shape readBlock(const std::string* lines) {
    Shape s;
    readWord(lines[0], 11, s.style);
    readNumbers(lines[1], 9, {&s.posx, &s.posy, &s.posz});
    readNumbers(lines[2], 11, {&s.colorr, &s.colorg, &s.colorb, &s.colora});
    readNumbers(lines[3], 9, {&s.rotx, &s.roty, &s.rotz});
    readNumbers(lines[4], 11, {&s.sizex, &s.sizey, &s.sizez});
    readWord(lines[5], 14, s.material);
    readNumbers(lines[6], 10, {&s.mass});
    readNumbers(lines[7], 10, {&s.flags});
    return s;
}

// The names that a player types stay within the script folder, and what lies there is his only if it came from here.
bool mayWrite(const std::string& name) {
    File old = Files::Open(name);
    return !old || old.readText().starts_with(title);
}
}

void WorldBuilder::dumpmod(const std::string& name, const World& world) {
    if (!isPathBelow(name)) return echo("\"" + name + "\" can't be a file's name.");
    if (!mayWrite(name)) return echo(name + " is another kind of file and stays as it is.");
    File file = Files::Open(name, FILES_MODE_WRITE);
    file.writeLine(title);
    file.write(std::string(38, '#') + "\n\n");
    for (size_t i = 0; i < world.shapelist.size(); ++i) file.write(blockOf(world.shapelist[i], i + 1));
    echo(file.close() ? name + " written. " + num(world.shapelist.size()) + " objects." : name + " can't be written.");
}

void WorldBuilder::readmod(const std::string& name, World& world) {
    File file = Files::Open(name);
    if (!file || !isPathBelow(name)) return echo("\"" + name + "\" can't be read.");
    std::vector<std::string> lines = file.readAll();
    const size_t count = lines.size();
    lines.resize(count + properties); // the last block may be cut short
    world = {};
    for (size_t i = 0; i < count; ++i)
        if (lines[i].find("env_obj") != std::string::npos) {
            world.new_shape(readBlock(&lines[i + 1]));
            i += properties;
        }
    echo("File loaded. " + num(world.shapelist.size()) + " shapes read.");
}
