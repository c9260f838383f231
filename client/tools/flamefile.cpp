#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/tools/internal.h"
#include "engine/clock.h"
#include <ctime>

// The flames that the player keeps: "FLAME my fire;4 30 100 ...".

namespace {

constexpr const char* flamesFile = "../data/flames_stored.dat";

std::string dateAndTime() {
    const std::time_t now = clock_date();
    char text[64];
    return std::string(text, std::strftime(text, sizeof text, "%c", std::localtime(&now)));
}

std::optional<Flames::StoredFlame> readLine(std::string_view line, int number) {
    const size_t end = line.find(';');
    if (!line.starts_with("FLAME ") || end == line.npos || end == 6) return {};
    const std::string_view values = line.substr(end + 1);
    if (values.find_first_of(" 0123456789") == values.npos) return {};
    return Flames::StoredFlame{number, std::string(line.substr(6, end - 6)), std::string(line),
                               Flames::valuesIn(values)};
}
std::vector<Flames::StoredFlame> readText(std::string_view text, int* broken = nullptr) {
    std::vector<Flames::StoredFlame> flames;
    int number = 0;
    for (const std::string_view line : linesOf(text)) {
        auto flame = readLine(line, ++number);
        if (flame && !flame->values.empty())
            flames.push_back(std::move(*flame));
        else if (flame && broken)
            ++*broken;
    }
    return flames;
}
}

std::vector<Flames::StoredFlame> Flames::readStored() {
    int broken = 0;
    const auto flames = readText(Tools::readWhole(flamesFile).value_or(""), &broken);
    if (broken) MVMenu::showStatusMessage(replaced(tr("FLAMESSTOREDERRORLOADING"), "%d", num(broken)));
    return flames;
}

void Flames::store(std::string name, const FlameSettings& flame) {
    name = replaced(oneLine(name.empty() ? dateAndTime() : name), ";", "|");
    const bool isStored = Tools::append(flamesFile, "FLAME " + name + ";" + textOf(flame) + "\n");
    MVMenu::showStatusMessage(isStored ? tr("FLAMESSTORAGESUCCESS") : tr("FLAMESERROROPENINGSTORAGE"));
}

void Flames::removeStored(const StoredFlame& removed) {
    const auto before = Tools::readWhole(flamesFile); // it may hold more than was listed
    std::string text;
    for (const StoredFlame& flame : readText(before.value_or("")))
        if (flame.line != removed.line || flame.text != removed.text) text += flame.text + "\n";
    if (!before || !Tools::replaceWhole(flamesFile, text)) MVMenu::showStatusMessage(tr("FLAMESERROROPENINGSTORAGE"));
}
