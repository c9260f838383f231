#include "client/base/characters.h"
#include "client/base/files.h"
#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/base/outside.h"
#include "client/base/text.h"
#include "client/data/request.h"
#include "client/data/texts.h"
#include "client/tutorials/internal.h"
#include "engine/console.h"
#include "engine/network.h"
#include <algorithm>

// Step files: a keyword a line, and after it what it takes. A "STEP" line begins a step, the others describe it.

namespace {

constexpr const char* lessons = "../data/tutorials/tutorial";

struct Line {
    std::string_view text, rest; // as it stands, and what follows the keyword and a blank
    std::string_view fromDigit() const { return text.substr(std::min(text.find_first_of("0123456789"), text.size())); }
    bool endsInDigit() const { return !text.empty() && isDigit(text.back()); }
};
using Read = void (*)(TutorialStep& step, const Line& line);

template <auto field>
void on(TutorialStep& step, const Line&) {
    step.*field = true;
}
template <auto field>
void text(TutorialStep& step, const Line& line) {
    step.*field = line.rest;
}
template <auto field>
void number(TutorialStep& step, const Line& line) {
    if (const auto value = parseWhole(line.rest)) step.*field = *value;
}
template <auto field>
void digits(TutorialStep& step, const Line& line) {
    if (const auto value = digitsIn(line.rest)) step.*field = *value;
}
template <auto field>
void name(TutorialStep& step, const Line& line) {
    step.*field = upperCase(line.rest);
}

void newGame(TutorialStep& step, const Line& line) {
    step.newgame = true;
    step.mod = line.rest;
    if (step.mod.find_first_not_of(' ') == step.mod.npos) step.mod.clear();
    if (!step.delay) step.delay = 0;
}

// "intro 1" is the replay "intro", kept frame by frame.
void loadReplay(TutorialStep& step, const Line& line) {
    std::string replay;
    for (size_t i = 0; i < line.rest.size(); ++i) {
        if (line.rest[i] == ' ' && i + 1 < line.rest.size() && isDigit(line.rest[i + 1]))
            ++i;
        else
            replay += line.rest[i];
    }
    step.replay = replay;
    step.cached = line.endsInDigit() ? line.text.back() - '0' : 0;
    if (!step.delay) step.delay = 0;
}

void loadPlayer(TutorialStep& step, const Line& line) {
    const bool hasSlot = line.rest.size() > 1 && isDigit(line.rest[0]) && line.rest[1] == ' ';
    step.loadplayers[hasSlot ? line.rest[0] - '0' : 0] = line.rest.substr(hasSlot ? 2 : 0);
}

void damage(TutorialStep& step, const Line& line) {
    if (!line.rest.empty() && isDigit(line.rest[0])) step.damage = digitsIn(line.rest);
}
void damageOpt(TutorialStep& step, const Line& line) {
    if (!line.rest.empty() && isDigit(line.rest[0])) step.damageopt = digitsIn(line.rest);
}

std::optional<TutorialTask> readTask(const Line& line) {
    const size_t tab = line.rest.find('\t');
    const auto id = parseWhole(line.rest.substr(0, tab));
    if (!id || tab == line.rest.npos) return {};
    const std::string_view key = line.rest.substr(tab + 1);
    return TutorialTask{.id = *id, .text = std::string(key.substr(0, key.find('\t')))};
}
template <auto tasks>
void addTask(TutorialStep& step, const Line& line) {
    if (auto task = readTask(line)) (step.*tasks).push_back(std::move(*task));
}

void delay(TutorialStep& step, const Line& line) {
    if (const auto seconds = parseNumber(line.fromDigit())) step.delay = seconds;
}

constexpr std::string_view jointNames[] = {
    "NECK",    "CHEST",   "LUMBAR",  "ABS",     "R_PECS", "R_SHOULDER", "R_ELBOW", "L_PECS", "L_SHOULDER", "L_ELBOW",
    "R_WRIST", "L_WRIST", "R_GLUTE", "L_GLUTE", "R_HIP",  "L_HIP",      "R_KNEE",  "L_KNEE", "R_ANKLE",    "L_ANKLE"};
constexpr std::string_view stateNames[] = {"FORWARD", "BACK", "HOLD", "RELAX"};

// "r_knee back"
std::optional<TutorialMove> readMove(std::string_view text) {
    const size_t blank = text.find(' ');
    if (blank == text.npos) return {};
    std::string_view state = text.substr(blank + 1);
    state = state.substr(0, state.find(' '));
    const auto joint = TutorialsInternal::jointOf(text.substr(0, blank));
    const auto found = std::ranges::find(stateNames, upperCase(state));
    if (!joint || found == std::end(stateNames)) return {};
    return TutorialMove{*joint, int(found - std::begin(stateNames)) + JOINT_STATE::FORWARD};
}

void movePlayer(TutorialStep& step, const Line& line) {
    auto& moves = step.moveplayer[line.rest.starts_with("TORI") ? 0 : 1];
    const int all = line.text.ends_with("HOLDALL")    ? JOINT_STATE::HOLD
                    : line.text.ends_with("RELAXALL") ? JOINT_STATE::RELAX
                                                      : 0;
    if (all)
        for (int joint = JOINTS::NECK; joint <= JOINTS::L_ANKLE; ++joint) moves.push_back({joint, all});
    else if (const size_t blank = line.rest.find(' '); blank != line.rest.npos)
        if (const auto move = readMove(line.rest.substr(blank + 1))) moves.push_back(*move);
}

void moveJoint(TutorialStep& step, const Line& line) {
    if (const auto move = readMove(line.rest)) step.movejoint.push_back({*move});
}
void moveJointOptional(TutorialStep& step, const Line& line) {
    const auto move = readMove(line.rest);
    if (!move) return;
    const int task = line.endsInDigit() ? wholeNumber(line.fromDigit()) : 0;
    step.movejoint.push_back({*move, true, task});
}

void ghostMode(TutorialStep& step, const Line& line) {
    step.ghostmode = line.rest == "TORI"   ? GhostMode::GHOST_SELECTED
                     : line.rest == "NONE" ? GhostMode::GHOST_NONE
                                           : GhostMode::GHOST_BOTH;
}

void unlockKeys(TutorialStep& step, const Line& line) {
    constexpr size_t bare = 14;
    step.keyboardunlock = true;
    if (line.text.size() > bare) step.keystounlock = lower(line.rest);
}

void option(TutorialStep& step, const Line& line) {
    for (size_t i = 0; i + 1 < line.rest.size(); ++i)
        if (line.rest[i] == ' ' && isDigit(line.rest[i + 1])) {
            step.opts.push_back({std::string(line.rest.substr(0, i)), wholeNumber(line.rest.substr(i + 1))});
            return;
        }
}

using S = TutorialStep;
struct Keyword {
    std::string_view word;
    Read read;
};
// The first that a line begins with is meant: longer ones stand before those that begin them.
constexpr Keyword keywords[] = {{"STEPSKIP", number<&S::skip>},
                                {"STEPFALLBACK", number<&S::fallback>},
                                {"NEWGAME", newGame},
                                {"LOADREPLAY", loadReplay},
                                {"LOADPLAYER", loadPlayer},
                                {"ENABLECAMERA", on<&S::enablecamera>},
                                {"DISABLECAMERA", on<&S::disablecamera>},
                                {"DAMAGEOPT", damageOpt},
                                {"DAMAGE", damage},
                                {"DISMEMBER", name<&S::dismember>},
                                {"FRACTURE", name<&S::fracture>},
                                {"SHOWSAYMESSAGE", on<&S::showsaymessage>},
                                {"HIDESAYMESSAGE", on<&S::hidesaymessage>},
                                {"SHOWHINTMESSAGE", on<&S::showhintmessage>},
                                {"HIDEHINTMESSAGE", on<&S::hidehintmessage>},
                                {"SHOWTASKMESSAGE", on<&S::showtaskmessage>},
                                {"HIDETASKMESSAGE", on<&S::hidetaskmessage>},
                                {"SHOWWAITBUTTON", on<&S::showwaitbtn>},
                                {"HIDEWAITBUTTON", on<&S::hidewaitbtn>},
                                {"TASKCOMPLETE", on<&S::marktaskcomplete>},
                                {"TASKOPTCOMPLETE", number<&S::taskoptcomplete>},
                                {"TASKOPT", addTask<&S::taskoptional>},
                                {"TASKADD", addTask<&S::taskadditional>},
                                {"TASK", text<&S::task>},
                                {"MESSAGE", text<&S::message>},
                                {"SAY", text<&S::messageby>},
                                {"ADVANCE", on<&S::progressstep>},
                                {"DELAY", delay},
                                {"VICTORY", on<&S::victory>},
                                {"EDITGAME", on<&S::editgame>},
                                {"PLAYFRAMES", digits<&S::playframes>},
                                {"MOVEPLAYER", movePlayer},
                                {"MOVEJOINTOPTIONAL", moveJointOptional},
                                {"MOVEJOINT", moveJoint},
                                {"WAITBUTTON", on<&S::waitbtn>},
                                {"JOINTLOCK", on<&S::jointlock>},
                                {"JOINTUNLOCK", on<&S::jointunlock>},
                                {"KEYBOARDLOCK", on<&S::keyboardlock>},
                                {"SHIFTUNLOCK", on<&S::shiftunlock>},
                                {"PLAYSOUND", number<&S::playsound>},
                                {"FAILFRAME",
                                 [](S& step, const Line& line) {
                                     number<&S::failframe>(step, line);
                                     step.fallbackrequirement = true;
                                 }},
                                {"PROCEEDFRAME", number<&S::proceedframe>},
                                {"GHOSTMODE", ghostMode},
                                {"KEYBOARDUNLOCK", unlockKeys},
                                {"INTROFADE", on<&S::introOverlay>},
                                {"OUTROFADE", on<&S::outroOverlay>},
                                {"PLAYERLOCK", number<&S::playerlock>},
                                {"CAMERAMODE", number<&S::cameramode>},
                                {"CUSTOMFUNC", text<&S::customfunc>},
                                {"OPT", option},
                                {"ATMO", text<&S::atmo>},
                                {"SHADER", text<&S::shader>}};

const Keyword* keywordOf(std::string_view line) {
    const auto found = std::ranges::find_if(keywords, [line](const Keyword& k) { return line.starts_with(k.word); });
    return found == std::end(keywords) ? nullptr : found;
}

// The server may have them; the player can try again later.
void askForSteps(const std::string& id) {
    Request::send({.call =
                       [id, language = MVMenu::textLanguage()] {
                           download_server_file("tutorial_" + id + param("language", language), 0);
                       },
                   .name = "tutorialdownload",
                   .failure = [] {}});
    MVMenu::showStatusMessage(tr("TUTORIALNODATAFOUND"));
    Tutorials::quit();
    MVMenu::showStatusMessage(tr("TUTORIALNODATAFOUND")); // over the menu, which has opened since
}

// The lines of a language's file that aren't there yet. False without a file.
bool addTexts(const std::string& path) {
    File file = Files::Open(path);
    if (!file) return false;
    std::map<std::string, std::string, std::less<>> texts; // a later line counts more than an earlier one
    for (const std::string& line : file.readAll()) {
        if (line.starts_with('#')) continue;
        const std::vector<std::string> fields = explode(line, "\t");
        texts[fields[0]] = fields.size() > 1 ? fields[1] : "";
    }
    Tutorials::LocalizedMessages.merge(texts);
    return true;
}
}

std::optional<int> TutorialsInternal::jointOf(std::string_view name) {
    const auto found = std::ranges::find(jointNames, upperCase(name));
    return found == std::end(jointNames) ? std::nullopt : std::optional(int(found - std::begin(jointNames)));
}

TutorialSteps Tutorials::loadTutorial(const std::string& id, const std::string& path) {
    if (!isPathName(id)) return quit(), TutorialSteps();
    TotalSteps = ProgressStep = 0;
    const auto functions = FunctionFiles.find((path.empty() ? "tutorial/data/funcs" : path) + id);

    TutorialSteps steps;
    for (const std::string& whole : Files::Open((path.empty() ? lessons : path) + id + ".dat").readAll()) {
        std::string_view line = whole;
        if (line.ends_with(';')) line.remove_suffix(1);
        const Keyword* keyword = keywordOf(line);
        if (!keyword && line.starts_with("STEP")) {
            steps.push_back(std::make_shared<TutorialStep>());
            steps.back()->id = int(steps.size());
        }
        if (!keyword || steps.empty()) continue;
        TutorialStep& step = *steps.back();
        keyword->read(step, {line, line.substr(std::min(keyword->word.size() + 1, line.size()))});
        if (keyword->word == "ADVANCE") ++TotalSteps;
        if (keyword->word == "CUSTOMFUNC" && functions != FunctionFiles.end()) step.customfuncfile = functions->second;
    }
    if (steps.empty()) return askForSteps(id), steps; // an error page may have come in its place
    CurrentTutorial = id;
    return steps;
}

bool Tutorials::getLocalization(const std::string& id, std::string language, const std::string& path) {
    if (language.empty()) language = get_language();
    const std::string start = (path.empty() ? lessons : path) + id + "_";
    LocalizedMessages.clear();
    const bool hasOwn = language != "english" && addTexts(start + language + ".txt");
    return addTexts(start + "english.txt") || hasOwn;
}

const std::string* Tutorials::getMessage(std::string_view key) {
    const auto found = LocalizedMessages.find(key);
    return found == LocalizedMessages.end() ? nullptr : &found->second;
}
std::string Tutorials::getText(std::string_view key) {
    const std::string* text = getMessage(key);
    return text ? *text : "";
}
