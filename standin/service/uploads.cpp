#include "standin/service/uploads.h"
#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/base/outside.h"
#include "client/replays/replays.h"
#include "standin/folder.h"
#include "standin/service/account.h"
#include "standin/service/items.h"
#include "standin/service/server.h"

namespace {

// Lines of the two lists. What has happened since lies in the player's folder.
struct Upload {
    int id = 0;
    std::string name, author, date, description;
    int downloads = 0;
    std::string tags;
};
struct Vote {
    int replay = 0;
    std::string user;
    int rating = 0;
    std::string comment, date;
};
constexpr const char *uploadList = "service/uploads.txt", *voteList = "service/votes.txt";

LineReader& operator>>(LineReader& line, Upload& u) {
    return line >> u.id >> u.name >> u.author >> u.date >> u.description >> u.downloads >> u.tags;
}
LineReader& operator>>(LineReader& line, Vote& v) {
    return line >> v.replay >> v.user >> v.rating >> v.comment >> v.date;
}
template <class T>
std::vector<T> entriesOf(const char* list) {
    std::vector<T> all;
    const std::string text = server::kept(list).value_or("");
    for (const std::string_view line : linesOf(text)) {
        LineReader reader(line);
        T entry;
        if ((reader >> entry).ok) all.push_back(std::move(entry));
    }
    return all;
}

std::string lineOf(const std::vector<std::string>& values) {
    std::string line;
    for (std::string value : values) {
        for (char& c : value) c = c == '\t' || c == '\n' || c == '\r' ? ' ' : c;
        line += value + "\t";
    }
    return line + "\n";
}

// A line of the reply, with all ratings.
struct Listed : Upload {
    int score = 0, votes = 0, own = 0;
    double rating() const { return votes ? double(score) / votes : 0; }
};
std::vector<Listed> listed() {
    std::vector<Listed> all;
    for (Upload& upload : entriesOf<Upload>(uploadList)) all.push_back({std::move(upload)});
    for (const Vote& vote : entriesOf<Vote>(voteList))
        for (Listed& replay : all) {
            if (replay.id != vote.replay) continue;
            replay.score += vote.rating;
            ++replay.votes;
            if (vote.user == account::service.nick) replay.own = vote.rating;
        }
    return all;
}

// "0&replayname=kick&tags=aikido", or an uploader's name.
bool isWanted(const Listed& replay, int list, const std::string& search) {
    if (list == REPLAYS_BY_UPLOADER) return lower(replay.author) == decoded(search);
    for (const std::string& part : explode(search, "&")) {
        const std::string field = part.substr(0, part.find('=')),
                          value = decoded(part.substr(std::min(part.find('=') + 1, part.size())));
        const std::string& text = field == "replayname" ? replay.name
                                  : field == "uploader" ? replay.author
                                                        : replay.tags;
        if (field != "0" && !field.empty() && lower(text).find(value) == std::string::npos) return false;
    }
    return true;
}

std::string page(int list, int offset, const std::string& search) {
    std::vector<Listed> all = listed();
    std::erase_if(all, [&](const Listed& replay) { return !isWanted(replay, list, search); });
    std::ranges::stable_sort(all, [list](const Listed& a, const Listed& b) {
        if (list == REPLAYS_BY_RATING) return a.rating() > b.rating();
        return list == REPLAYS_BY_POPULARITY ? a.downloads > b.downloads : a.date > b.date;
    });
    constexpr size_t size = 100;
    std::string reply = "#Total " + num(all.size()) + "\n";
    for (size_t i = size_t(offset) / size * size, end = std::min(i + size, all.size()); i < end; ++i) {
        const Listed& r = all[i];
        reply += lineOf({num(r.id), r.name, r.author, r.date, r.description, num(r.downloads), num(r.score),
                         num(r.votes), r.tags, num(r.own)});
    }
    return reply;
}

std::string comments(int replay) {
    std::string reply;
    int id = 0;
    for (const Vote& vote : entriesOf<Vote>(voteList))
        if (++id; vote.replay == replay)
            reply += lineOf({num(id), vote.user, num(vote.rating), vote.comment, vote.date});
    return reply;
}

// "12;5;What a kick!". A later one takes the place of the first.
std::string vote(const std::string& data) {
    const auto values = explode(data, ";");
    if (values.size() < 3 || account::service.nick.empty()) return "ERROR 0;You can't rate this replay";
    const std::string comment = data.substr(values[0].size() + values[1].size() + 2);
    std::string text;
    for (const Vote& v : entriesOf<Vote>(voteList))
        if (num(v.replay) != values[0] || v.user != account::service.nick)
            text += lineOf({num(v.replay), v.user, num(v.rating), v.comment, v.date});
    folder::write(voteList, text + lineOf({values[0], account::service.nick, values[1], comment, dateToday()}));
    return "SUCCESS 0;";
}

std::string replayFile(int replay) { return "service/replays/" + num(replay) + ".rpl"; }

std::string takeReplay(const std::vector<std::string>& args) { // name, description, tags, file
    const auto content = folder::read(args[3]);
    if (!content || account::service.nick.empty()) return "ERROR 0;You can't upload this replay";
    int id = 0;
    for (const Upload& upload : entriesOf<Upload>(uploadList)) id = std::max(id, upload.id);
    folder::write(replayFile(++id), *content);
    folder::write(uploadList, server::kept(uploadList).value_or("") + lineOf({num(id), args[0], account::service.nick,
                                                                              dateToday(), args[1], "0", args[2]}));
    return "SUCCESS 0;" + num(id);
}
}

std::optional<std::string> uploads::file(int replay) { return server::kept(replayFile(replay)); }

std::optional<std::string> uploads::answer(const Call& call) {
    const auto number = [&](size_t i) { return wholeNumber(call.args[i]); };
    if (call.name == "fetch_replay_results") return page(number(0), number(1), call.args[2]);
    if (call.name == "fetch_replay_comments") return comments(number(0));
    if (call.name == "upload_replay") return takeReplay(call.args);
    const std::string rating = num(Replays::ReplayVoteAction);
    return call.name == "open_dialog_box" && call.args[0] == rating ? std::optional(vote(call.args[2])) : std::nullopt;
}
