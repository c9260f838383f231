/*
 * Takes the replays that players hand in for an event, keeps one run for each player and event,
 * and lists an event's runs with the quickest first. The runs stand in one text file, which is
 * read anew for each request and rewritten as a whole when a run comes in. A player's first run in
 * an event can also earn a prize, whose amount is read from the news.
 */
#include "standin/service/entries.h"
#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "standin/folder.h"
#include "standin/service/account.h"
#include "standin/service/server.h"
#include <algorithm>

namespace {

struct Result {
    std::string event, player;
    int frames = 0;
};
constexpr const char* runList = "service/entries.txt";

std::vector<Result> results() {
    // The text is kept in a variable because linesOf gives views into it.
    const std::string text = server::kept(runList).value_or("");
    std::vector<Result> all;
    for (const std::string_view line : linesOf(text)) {
        LineReader reader(line);
        Result result;
        reader >> result.event >> result.player >> result.frames;
        // Lines that can't be read in full are left out, and so they are gone from the file once
        // takeRun writes it again.
        if (reader.ok) all.push_back(std::move(result));
    }
    return all;
}

// For a player's first run: the last of the prizes that the event's news name. Whether there is one.
bool givePrize(std::string_view event) {
    int qc = 0, st = 0;
    bool isOwn = false;
    const std::string news = server::file("data/news.txt").value_or("");
    for (const std::string_view text : linesOf(news)) {
        const WordLine line(text);
        // An event's block begins with EVENTID and belongs to the wanted event only from a
        // matching PLAYNAME on, so prizes count only below that line.
        if (line.is("EVENTID")) isOwn = false;
        if (line.is("PLAYNAME")) isOwn = line.value == event;
        if (!isOwn) continue;
        const int amount = wholeNumber(line.value.substr(std::min<size_t>(1, line.value.size()))); // after its place
        // Each PRIZEDATA begins a new prize and clears the amounts of the one before, which leaves
        // those of the last.
        if (line.is("PRIZEDATA")) qc = st = 0;
        if (line.is("PRIZEQC")) qc = amount;
        if (line.is("PRIZEST")) st = amount;
    }
    account::earn(qc, st);
    return qc || st;
}

std::string toplist(const std::string& event) {
    std::vector<Result> best = results();
    // Runs with 0 frames had no end line in their replay, so they can't be ranked. Among equal
    // runs the stable sort keeps the order of the file.
    std::erase_if(best, [&](const Result& result) { return result.event != event || !result.frames; });
    std::ranges::stable_sort(best, {}, &Result::frames);
    std::string reply = "#INFO name frames\n";
    for (const Result& result : best) reply += result.player + "\t" + num(result.frames) + "\t\n";
    return reply;
}

// The last line of the replay; events without one are judged by eye.
int framesOf(const std::string& replay) {
    constexpr std::string_view key = "#ENDFRAME ";
    // The last occurrence counts, and the number is read up to the end of its line: "#ENDFRAME
    // 1234" gives 1234.
    const size_t at = replay.rfind(key);
    return at == replay.npos ? 0 : wholeNumber(linesOf(std::string_view(replay).substr(at + key.size()))[0]);
}

// name, description, tags, file
std::string takeRun(const std::vector<std::string>& args) {
    constexpr std::string_view tag = "GVEVNT";
    const auto replay = folder::read(args[3]);
    const std::string& player = account::service.nick;
    if (player.empty()) return "ERROR 0;Log in to take part";
    if (!replay || !args[2].starts_with(tag)) return "ERROR 0;This is no run of an event";
    // The event's name is what follows the tag in the tags: "GVEVNTrace" is a run of "race".
    const Result result{args[2].substr(tag.size()), player, framesOf(*replay)};
    std::vector<Result> all = results();
    const auto before = std::ranges::find_if(
        all, [&](const Result& other) { return other.event == result.event && other.player == player; });
    // Settled before the list grows, because push_back can invalidate the iterator, and the prize
    // below depends on it. A later run takes the old one's place only with fewer frames.
    const bool isFirst = before == all.end();
    if (isFirst)
        all.push_back(result);
    else if (result.frames < before->frames)
        *before = result;
    std::string text;
    for (const Result& r : all) text += r.event + "\t" + r.player + "\t" + num(r.frames) + "\t\n";
    folder::write(runList, text);
    // givePrize is reached only for a first run, so handing in again can't earn the prize twice.
    // The 1 tells that there was one.
    return isFirst && givePrize(result.event) ? "SUCCESS 0;1" : "SUCCESS 0;0";
}
}

std::optional<std::string> entries::answer(const Call& call) {
    if (call.name == "upload_event_replay") return takeRun(call.args);
    if (call.name == "download_server_info" && call.args[0].starts_with("event_toplist&"))
        return toplist(server::valueIn(call.args[0], "event"));
    return {};
}
