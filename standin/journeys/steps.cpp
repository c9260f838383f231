#include "client/data/texts.h"
#include "client/ui/look.h"
#include "engine/console.h"
#include "standin/folder.h"
#include "standin/frame.h"
#include "standin/journeys/play.h"
#include "standin/journeys/values.h"
#include "standin/picture/picture.h"
#include "standin/service/network.h"
#include "standin/talk/rooms.h"
#include <cmath>

namespace {

// A running game has read its texts already, and reads them again only while it is debugged.
void text(Words& words) {
    const std::string key = words.text();
    set_language_text(key, words.text());
    if (!journey::isRunning || MVMenu::textLanguage() != get_language()) return;
    const bool wasDebugging = std::exchange(MV_MENU_DEBUG, true);
    loadTexts(get_language());
    MV_MENU_DEBUG = wasDebugging;
}

void file(Words& words) {
    const std::string path = words.text();
    const auto content = journey::content(words, path);
    if (!folder::find(path)) throw JourneyError("\"" + path + "\" is outside the game's folder");
    if (!content)
        folder::remove(path);
    else if (!folder::write(path, plain(*content)))
        throw JourneyError("can't write \"" + path + '"');
}

void serve(Words& words) {
    const std::string path = words.text();
    const auto content = journey::content(words, path);
    network::serve(path, content ? std::optional(plain(*content)) : std::nullopt);
}

// A request, a download or a command, as a journey describes it: its arguments are patterns.
Call described(Words& words) {
    Call call{words.text(), {}};
    while (!words.empty() && !words.take("->")) call.args.push_back(words.pattern());
    return call;
}
void reply(Words& words) {
    const Call call = described(words);
    network::reply(call, {.text = words.text()});
}
void fail(Words& words) {
    const Call call = described(words);
    network::reply(call, {.text = words.text(), .failed = true});
}
void hold(Words& words) { network::hold(described(words)); }
void free(Words& words) { network::free(described(words)); }

void setFields(Words& words, void (*add)(std::string_view),
               bool (*set)(std::string_view, std::string_view, std::string_view), void (*remove)(std::string_view)) {
    const std::string name = words.text();
    if (words.take("none")) return remove(name);
    add(name);
    while (const auto field = words.field()) {
        const std::string value = plain(field->value);
        if (!set(name, field->name, value)) throw JourneyError(field->name + " can't be \"" + value + '"');
    }
    if (!words.empty()) throw JourneyError("a field is written FIELD=VALUE");
}
void room(Words& words) { setFields(words, rooms::openRoom, rooms::setRoom, rooms::closeRoom); }
void player(Words& words) { setFields(words, rooms::addPlayer, rooms::setPlayer, rooms::removePlayer); }

// Time.

void frames(Words& words) {
    for (double left = words.number(); left > 0; --left) journey::frame();
}
void wait(Words& words) {
    for (long left = std::lround(words.number() / *clocks::step); left > 0; --left) journey::frame();
}
void skip(Words& words) {
    clocks::skip(words.number() - *clocks::step);
    journey::frame();
}

// For who writes journeys.

void tell(Words&) { std::fputs(journey::story().c_str(), stdout); }
void save(Words& words) {
    const std::string file = words.text();
    if (!picture::save(file)) throw JourneyError("can't save the picture as " + file);
}
}

const std::map<std::string_view, journey::Step> journey::steps = {
    {"text", {text}},         {"file", {file}},
    {"set", {set, true}},     {"serve", {serve, true}},
    {"reply", {reply, true}}, {"fail", {fail, true}},
    {"hold", {hold, true}},   {"free", {free, true}},
    {"room", {room, true}},   {"player", {player, true}},
    {"frames", {frames}},     {"wait", {wait}},
    {"skip", {skip}},         {"forget", {[](Words&) { forget(); }}},
    {"tell", {tell}},         {"save", {save}}};

void journey::perform(const Command& command) {
    Words words(command.words), rest(std::span(command.words).subspan(1));
    const std::string name = command.words[0].quoted ? "" : command.words[0].text;
    if (const auto step = steps.find(name); step != steps.end()) {
        step->second.run(rest);
        rest.end();
    } else if (const auto action = actions.find(name); action != actions.end()) {
        const auto happening = action->second(rest);
        rest.end();
        frame(happening);
    } else {
        expect(words);
    }
}

void journey::frame(const Callback<void()>& player) {
    if (!isRunning) throw JourneyError("the game isn't running yet: `start` comes first");
    play_frame(player);
    checkStage();
}
