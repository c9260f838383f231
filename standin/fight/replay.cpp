#include "standin/fight/replay.h"
#include "client/base/outside.h"
#include "client/base/text.h"
#include "engine/rulenames.h"
#include "engine/world.h"
#include <algorithm>
#include <cctype>
#include <cmath>

namespace {

constexpr int players = 4, joints = 20, latestFrame = 1100000;

struct Line {
    std::string_view word, values;
    int number = 0;
};
std::optional<Line> parse(std::string_view line) {
    const size_t blank = line.find(' '), end = line.find(';');
    if (blank == line.npos || end == line.npos || end < blank) return {};
    const auto number = parseWhole(line.substr(blank, end - blank), 0, latestFrame);
    if (!number) return {};
    std::string_view values = line.substr(end + 1);
    values.remove_prefix(std::min(values.find_first_not_of(' '), values.size()));
    return Line{line.substr(0, blank), values, *number};
}

std::vector<std::string_view> words(std::string_view text) {
    std::vector<std::string_view> found;
    for (size_t from = 0; (from = text.find_first_not_of(' ', from)) != text.npos;) {
        const size_t to = std::min(text.find(' ', from), text.size());
        found.push_back(text.substr(from, to - from));
        from = to;
    }
    return found;
}
// False when one of them is no number, or there are fewer than wanted.
bool readNumbers(std::string_view text, std::vector<double>& found, size_t wanted) {
    for (const std::string_view word : words(text)) {
        const auto number = parseNumber(word);
        if (!number) return false;
        found.push_back(*number);
    }
    return found.size() >= wanted;
}

std::string describe(const Rules& rules) {
    std::string text = num(rules.matchframes) + " " + rules.turnframes + " " + replaced(rules.mod, " ", "%20");
    for (const std::string_view rule : GameRuleName::all)
        if (rule != "matchframes" && rule != "turnframes")
            text += " " + std::string(rule) + "=" + replaced(rulebook::text(rules, rule), " ", ",");
    return text;
}

// Rules without a name are the match's and the turns' frames. What isn't said is as in the mod.
bool readRules(std::string_view text, Mod& mod) {
    const auto all = words(text);
    const auto file = std::ranges::find_if(all, [](std::string_view word) { return word.ends_with(".mvm"); });
    if (file != all.end()) {
        mod.rules.mod = replaced(std::string(*file), "%20", " ");
        mod = mods::read(mod.rules.mod).value_or(mod);
    }
    bool good = true;
    int unnamed = 0;
    for (const std::string_view word : all) {
        if (file != all.end() && word == *file) continue;
        const size_t equals = word.find('=');
        if (equals != word.npos)
            good &=
                equals + 1 == word.size() || rulebook::set(mod.rules, word.substr(0, equals), word.substr(equals + 1));
        else if (unnamed < 2)
            good &= rulebook::set(mod.rules, unnamed++ ? "turnframes" : "matchframes", word);
    }
    return good;
}

bool readJoints(const Line& line, Recording::Turn& turn) {
    const auto found = words(line.values);
    for (size_t i = 0; i + 1 < found.size(); i += 2) {
        const auto joint = parseWhole(found[i], 0, joints - 1),
                   state = parseWhole(found[i + 1], JOINT_STATE::FORWARD, JOINT_STATE::RELAX);
        if (!joint || !state) return false;
        turn.set({line.number, *joint, *state});
    }
    return !found.empty() && found.size() % 2 == 0;
}

bool readTorn(const Line& line, std::vector<int>& torn) {
    for (const std::string_view word : words(line.values)) {
        const auto joint = parseWhole(word, 0, joints - 1);
        if (!joint) return false;
        torn.push_back(*joint);
    }
    return true;
}

// Two digits, the left hand's and the right hand's: 0 leaves it as it is, 1 grips, any other lets go.
bool readGrips(const Line& line, Recording::Turn& turn) {
    int part = JointChange::leftHand;
    for (const char c : line.values) {
        if (c == ' ') continue;
        if (!std::isdigit(static_cast<unsigned char>(c)) || part < JointChange::rightHand) return false;
        if (c != '0') turn.set({line.number, part, c == '1' ? JointChange::GRIP : JointChange::RELEASE});
        --part;
    }
    return part < JointChange::rightHand;
}

bool readKeyframe(const Line& line, std::vector<CameraKeyFrame>& keyframes) {
    std::vector<double> n;
    if (!readNumbers(line.values, n, 8)) return false;
    keyframes.push_back({line.number,
                         std::clamp(n[0], replay::slowest, replay::fastest),
                         n[1] != 0,
                         {n[2], n[3], n[4]},
                         {n[5], n[6], n[7]}});
    return true;
}

// A recording that starts over holds only what came after.
bool readTurn(const Line& line, std::vector<Recording::Turn>& turns) {
    if (!turns.empty() && line.number < turns.back().frame) turns.clear();
    if (turns.empty() || line.number > turns.back().frame) turns.push_back({line.number});
    std::vector<double> n;
    if (readNumbers(line.values, n, 6))
        for (size_t i = 0; i + 5 < n.size(); i += 6)
            turns.back().stances.push_back({{n[i], n[i + 1], n[i + 2]}, {n[i + 3], n[i + 4], n[i + 5]}});
    return true;
}

template <class T>
T* ofPlayer(std::vector<T>& list, int player) {
    if (player >= players) return nullptr;
    if (list.size() <= static_cast<size_t>(player)) list.resize(player + 1);
    return &list[player];
}

bool readLine(const Line& line, Recording& recording) {
    if (line.word == "FRAME") return readTurn(line, recording.turns);
    if (line.word == "CAMERA") return readKeyframe(line, recording.keyframes);
    if (line.word == "FIGHTNAME") recording.name = line.values;
    if (line.word == "AUTHOR") recording.author = line.values;
    if (line.word == "BOUT")
        if (std::string* name = ofPlayer(recording.players, line.number)) *name = line.values;
    if (line.word == "CRUSH")
        if (std::vector<int>* torn = ofPlayer(recording.torn, line.number)) return readTorn(line, *torn);
    if (line.word != "JOINT" && line.word != "GRIP") return true;
    if (recording.turns.empty() || line.number >= players) return false;
    return line.word == "JOINT" ? readJoints(line, recording.turns.back()) : readGrips(line, recording.turns.back());
}

template <class F>
void eachLine(std::string_view text, F&& f) {
    for (size_t from = 0; from < text.size();) {
        const size_t to = std::min(text.find('\n', from), text.size());
        f(text.substr(from, to - from));
        from = to + 1;
    }
}

std::string describe(const Vector3Base& v) {
    std::string text;
    for (const double n : {v.x, v.y, v.z}) text += " " + num(std::round(n * 10000) / 10000);
    return text;
}

std::string describe(const CameraKeyFrame& key) {
    std::string text = "CAMERA " + num(key.frame) + "; " + num(key.speed) + (key.interpolate ? " 1" : " 0");
    return text + describe(key.pos) + describe(key.lookat) + "\n";
}

std::string describe(const Recording::Turn& turn) {
    std::string text = "FRAME " + num(turn.frame) + ";";
    for (const auto& [pos, velocity] : turn.stances) text += describe(pos) + describe(velocity);
    text += "\n";
    for (int player = 0; player < players; ++player) {
        std::string moved;
        int hands[2] = {}; // right, left
        for (const JointChange& change : turn.changes) {
            if (change.player != player) continue;
            if (change.part < joints)
                moved += " " + num(change.part) + " " + num(change.state);
            else
                hands[change.part - JointChange::rightHand] = change.state;
        }
        if (!moved.empty()) text += "JOINT " + num(player) + ";" + moved + "\n";
        if (hands[0] || hands[1]) text += "GRIP " + num(player) + "; " + num(hands[1]) + " " + num(hands[0]) + "\n";
    }
    return text;
}
}

void Recording::Turn::set(const JointChange& change) {
    for (JointChange& known : changes)
        if (known.player == change.player && known.part == change.part) {
            known.state = change.state;
            return;
        }
    changes.push_back(change);
}

std::string replay::write(const Recording& recording) {
    std::string text = "FIGHTNAME 0; " + commandText(recording.name) + "\n";
    for (size_t i = 0; i < recording.players.size(); ++i)
        text += "BOUT " + num(i) + "; " + commandText(recording.players[i]) + "\n";
    text += "AUTHOR 0; " + commandText(recording.author) + "\n";
    text += "NEWGAME 0; " + describe(recording.mod.rules) + "\n";
    for (size_t i = 0; i < recording.torn.size(); ++i) {
        if (recording.torn[i].empty()) continue;
        text += "CRUSH " + num(i) + ";";
        for (const int joint : recording.torn[i]) text += ' ' + num(joint);
        text += "\n";
    }
    for (const CameraKeyFrame& key : recording.keyframes) text += describe(key);
    for (const Recording::Turn& turn : recording.turns) text += describe(turn);
    return text;
}

std::optional<Recording> replay::read(std::string_view text, int& unreadable) {
    Recording recording;
    recording.mod = mods::classic();
    bool isReplay = false;
    std::string_view rules; // of the last NEWGAME, so that not every one reads a mod
    eachLine(text, [&](std::string_view raw) {
        if (raw.ends_with('\r')) raw.remove_suffix(1);
        if (raw.empty() || raw.starts_with('#')) return;
        const auto line = parse(raw);
        if (!line || !readLine(*line, recording)) return void(++unreadable);
        if (line->word == "NEWGAME") rules = line->values;
        isReplay |= line->word == "NEWGAME" || line->word == "FRAME";
    });
    unreadable += !readRules(rules, recording.mod);
    if (!isReplay) return {};
    std::ranges::stable_sort(recording.keyframes, {}, &CameraKeyFrame::frame);
    return recording;
}

std::string replay::withKeyframes(std::string_view text, const std::vector<CameraKeyFrame>& keyframes) {
    std::string lines, result;
    for (const CameraKeyFrame& key : keyframes) lines += describe(key);
    eachLine(text, [&](std::string_view line) {
        if (line.starts_with("CAMERA ")) return;
        if (line.starts_with("FRAME ")) result += std::exchange(lines, "");
        result += std::string(line) + "\n";
    });
    return result + lines;
}
