/*
 * Checks what a journey says must be visible or must have happened. The word after the modifiers
 * picks a function that reads its own words and gives back two closures: find lists the times of
 * what fits, and instead tells what was there when the check fails. Both run after the words were
 * read, so they hold copies of the patterns and look at the screen, the journal, the chat or the
 * folder anew each time. expect filters the times and keeps, from one expectation to the next,
 * what was found last and what is used up.
 */
#include "client/base/text.h"
#include "standin/folder.h"
#include "standin/journeys/play.h"
#include "standin/journeys/values.h"
#include "standin/talk/console.h"
#include <algorithm>
#include <set>

using journey::Expectation;
using screen::Seen;

namespace {

long forgotten = 0;    // what was noted until then no longer counts
long lastFound = 0;    // when the thing came that was found last
// expect adds the times of whatever it found, but only call, command and chatLine look in here, so
// that what met one of them doesn't meet a later one again.
std::set<long> usedUp; // what was found, except on the screen

std::string inQuotes(std::string_view text) { return '"' + std::string(text) + '"'; }
// Empty arguments and those with a space get quotes, so that it stays visible where each one
// begins and ends.
std::string written(const Call& call) {
    std::string line = call.name;
    for (const std::string& arg : call.args)
        line += ' ' + (arg.find(' ') != arg.npos || arg.empty() ? inQuotes(arg) : arg);
    return line;
}
// Keeps the last lines: of 8 lines with most at 5 it begins at index 3. The min keeps the unsigned
// difference from wrapping when there are fewer lines than that.
std::string indented(const std::vector<std::string>& lines, size_t most = 5) {
    std::string text;
    for (size_t i = lines.size() - std::min(lines.size(), most); i < lines.size(); ++i) text += "\n    " + lines[i];
    return text;
}

std::string where(const Seen& seen) { return "is at " + num(seen.x) + "," + num(seen.y); }

std::vector<long> whens(const std::vector<Seen>& found) {
    std::vector<long> times;
    for (const Seen& seen : found) times.push_back(seen.when);
    return times;
}

// Texts and pictures.

struct Details {
    std::vector<std::pair<std::string, journal::Pattern>> fields;
    // Without fields everything fits, which is how a text or picture passes that was named without
    // any.
    bool fits(const Seen& seen) const {
        return std::ranges::all_of(fields, [&](const auto& field) { return fits(seen, field.first, field.second); });
    }
    // Whatever isn't named here is answered with the alpha, so a new name in one of the lists
    // below needs a line here too. The colour doesn't get here, as both callers handle it first.
    static double value(const Seen& seen, std::string_view name) {
        if (name == "x") return seen.x;
        if (name == "y") return seen.y;
        if (name == "w") return seen.box.w;
        if (name == "h") return seen.box.h;
        if (name == "scale") return seen.scale;
        return name == "font" ? seen.font : seen.color.a;
    }
    // A colour has several numbers and is compared by its beginning; the other fields are a single
    // number.
    static bool fits(const Seen& seen, std::string_view name, const journal::Pattern& wanted) {
        if (name == "colour") return wanted.begins(journal::numbersOf(seen.color));
        return wanted.fits(journal::numbersOf(value(seen, name)));
    }
    std::string of(const Seen& seen) const {
        std::string text;
        for (const auto& [name, wanted] : fields)
            text +=
                ' ' + name + '=' + (name == "colour" ? journal::word(seen.color) : journal::word(value(seen, name)));
        return text;
    }
};

// Stops at the first word that is no such field, which is why see and drawn call it again after
// each further text or argument.
void takeFields(Words& words, std::span<const std::string_view> names, Details& look) {
    while (const auto field = words.field(names)) look.fields.emplace_back(field->name, journal::Pattern(field->value));
}

// Those of the found texts that stand after one of the texts before.
std::vector<Seen> following(const std::vector<Seen>& before, std::vector<Seen> found) {
    // One earlier text before it is enough. For the texts A, B and C, the Bs after some A stay,
    // and then the Cs after one of those Bs.
    std::erase_if(found, [&](const Seen& seen) {
        return std::ranges::none_of(before, [&](const Seen& b) { return screen::isBefore(b.box, seen.box); });
    });
    return found;
}

// Fields may stand after any of the texts, but they are collected in one look, which only the
// first text has to meet.
Expectation see(Words& words) {
    static constexpr std::string_view names[] = {"x", "y", "scale", "font", "alpha", "colour"};
    std::vector<std::string> texts{words.pattern()};
    Details look;
    for (takeFields(words, names, look); !words.empty(); takeFields(words, names, look))
        texts.push_back(words.pattern());
    // If the first text goes, the next one takes its place and has to meet the fields instead.
    std::erase(texts, ""); // a language may leave a text empty

    const auto findFirst = [texts, look] {
        auto found = screen::texts(texts[0]);
        std::erase_if(found, [&](const Seen& seen) { return !look.fits(seen); });
        return found;
    };
    // The times are those of the last text, so a count before see counts how many of that one
    // stand after the others. With no text left there is nothing to look for, and it holds at
    // once.
    const auto find = [texts, findFirst]() -> std::vector<long> {
        if (texts.empty()) return {journey::always};
        auto found = findFirst();
        for (size_t i = 1; i < texts.size(); ++i) found = following(found, screen::texts(texts[i]));
        return whens(found);
    };
    // Gives the first reason that applies: a missing text, nothing to look for, a wrong order, and
    // at last the fields. The loop has to come first, since it returns when a text isn't found,
    // and the calls of back() further down need at least one hit.
    const auto instead = [texts, look, findFirst]() -> std::string {
        for (const std::string& text : texts) {
            if (!screen::texts(text).empty()) continue;
            const std::string nearest = screen::nearestText(text);
            return inQuotes(plain(text)) + " isn't on the screen" +
                   (nearest.empty() ? "" : "; there is " + inQuotes(nearest));
        }
        if (texts.empty()) return "an empty text is everywhere";
        if (texts.size() > 1 && !findFirst().empty()) {
            std::vector<std::string> places;
            for (const std::string& text : texts)
                places.push_back(inQuotes(plain(text)) + " " + where(screen::texts(text).back()));
            return "they aren't in this order:" + indented(places, 20);
        }
        return "it " + where(screen::texts(texts[0]).back()) + look.of(screen::texts(texts[0]).back());
    };
    return {find, instead};
}

Expectation picture(Words& words) {
    static constexpr std::string_view names[] = {"x", "y", "w", "h", "alpha"};
    const std::string file = words.pattern();
    Details look;
    takeFields(words, names, look);
    const auto find = [file, look] {
        auto found = screen::pictures(file);
        std::erase_if(found, [&](const Seen& seen) { return !look.fits(seen); });
        return whens(found);
    };
    // If the picture is there, the last one is described with the fields that were asked for.
    // Otherwise the set names each file once and sorted, however often it is drawn.
    const auto instead = [file, look]() -> std::string {
        if (const auto there = screen::pictures(file); !there.empty())
            return "it " + where(there.back()) + look.of(there.back());
        std::set<std::string> files;
        for (const Drawn& call : journal::drawn)
            if (screen::pictureOf(call)) files.emplace(screen::fileOf(call));
        return "the pictures on the screen are" +
               (files.empty() ? " none" : indented({files.begin(), files.end()}, 20));
    };
    return {find, instead};
}

// Calls.

Expectation call(Words& words) {
    Call wanted{words.pattern(), {}};
    while (!words.empty()) wanted.args.push_back(words.pattern());
    const journal::Description description(wanted);
    const auto find = [description] {
        std::vector<long> found;
        for (const Call& call : journal::calls)
            if (!usedUp.contains(call.when) && description.fits(call)) found.push_back(call.when);
        return found;
    };
    // Lists the calls of that name whatever their arguments are, and marks the used ones, since
    // such a call may look right and still not count.
    const auto instead = [description]() -> std::string {
        std::vector<std::string> lines;
        for (const Call& call : journal::calls)
            if (description.fitsName(call.name))
                lines.push_back(written(call) + (usedUp.contains(call.when) ? "   (found before)" : ""));
        return lines.empty() ? "it wasn't called" : "the last calls were" + indented(lines);
    };
    return {find, instead};
}

Expectation drawn(Words& words) {
    static constexpr std::string_view names[] = {"colour"};
    Call wanted{words.pattern(), {}};
    Details look;
    for (takeFields(words, names, look); !words.empty(); takeFields(words, names, look))
        wanted.args.push_back(words.pattern());
    const journal::Description description(wanted);
    // This Seen has only a colour, which is enough because names lets no other field into look.
    // usedUp isn't asked, so one drawn thing may meet several expectations.
    const auto find = [description, look] {
        std::vector<long> found;
        for (const Drawn& call : journal::drawn)
            if (description.fits(journal::drawn, call) && look.fits(Seen{.color = call.color}))
                found.push_back(call.when);
        return found;
    };
    const auto instead = [description]() -> std::string {
        std::vector<std::string> lines;
        for (const Drawn& call : journal::drawn)
            if (description.fitsName(call.name))
                lines.push_back(written(journal::drawn.written(call)) + " colour=" + journal::word(call.color));
        return lines.empty() ? "the last frame has none" : "the last frame has" + indented(lines, 20);
    };
    return {find, instead};
}

// Commands and chat lines.

Expectation command(Words& words) {
    const journal::Pattern wanted(words.pattern());
    const bool online = words.take("online");
    // Takes off one line break at the end, so that a pattern can do without it. The view points
    // into the call's argument and must not outlive it.
    const auto textOf = [](const Call& call) {
        std::string_view text = call.args.at(0);
        if (text.ends_with('\n')) text.remove_suffix(1);
        return text;
    };
    // The second argument decides, and a command without one counts as offline. find wants both
    // sides to agree: an online command isn't found unless the journey says online.
    const auto isOnline = [](const Call& call) { return call.args.size() > 1 && call.args[1] == "1"; };
    // The name is checked before the text, because textOf throws for a call without arguments.
    const auto find = [=] {
        std::vector<long> found;
        for (const Call& call : journal::calls)
            if (call.name == "run_cmd" && !usedUp.contains(call.when) && isOnline(call) == online &&
                wanted.fits(textOf(call)))
                found.push_back(call.when);
        return found;
    };
    const auto instead = [=]() -> std::string {
        std::vector<std::string> lines;
        for (const Call& call : journal::calls)
            if (call.name == "run_cmd") lines.push_back(inQuotes(textOf(call)) + (isOnline(call) ? " online" : ""));
        return lines.empty() ? "there were no commands" : "the last commands were" + indented(lines);
    };
    return {find, instead};
}

Expectation chatLine(Words& words) {
    static constexpr std::string_view names[] = {"type", "tab"};
    const journal::Pattern wanted(words.pattern());
    // A field that the journey leaves out keeps the star, so the type or the tab doesn't matter
    // then.
    journal::Pattern type("*"), tab("*");
    while (const auto field = words.field(names)) (field->name == "type" ? type : tab) = journal::Pattern(field->value);
    const auto find = [=] {
        std::vector<long> found;
        for (const console::Line& line : console::lines)
            if (!usedUp.contains(line.when) && wanted.fits(line.text) && type.fits(journal::numbersOf(line.type)) &&
                tab.fits(journal::numbersOf(line.tab)))
                found.push_back(line.when);
        return found;
    };
    const auto instead = []() -> std::string {
        std::vector<std::string> lines;
        for (const console::Line& line : console::lines)
            lines.push_back(inQuotes(line.text) + " type=" + num(line.type) + " tab=" + num(line.tab));
        return lines.empty() ? "the chat is empty" : "the last lines are" + indented(lines);
    };
    return {find, instead};
}

// Files and values.

Expectation has(Words& words) {
    const std::string path = words.text();
    // Worked out once, so that a missing sample throws before there is any waiting. The file
    // itself is read at each search, as it may still be written or change.
    const auto content = journey::content(words, path);
    const auto find = [=]() -> std::vector<long> {
        const auto there = folder::read(path);
        // A pattern needs a file that fits it, and "none" needs the file to be missing. If only
        // one of the two is there, it fails.
        const bool fits = there && content ? journal::Pattern(*content).fitsText(*there) : !there && !content;
        return fits ? std::vector{journey::always} : std::vector<long>();
    };
    const auto instead = [=]() -> std::string {
        const auto there = folder::read(path);
        return there ? "it holds\n" + *there : "there is no such file";
    };
    return {find, instead};
}

Expectation is(Words& words) {
    const std::string name = words.text();
    std::vector<journal::Pattern> wanted;
    while (!words.empty()) wanted.emplace_back(words.pattern());
    const auto find = [=]() -> std::vector<long> {
        const auto values = journey::read(name);
        // More patterns than values fail here, before the loop could read past the end. Further
        // values don't matter: two patterns against the values 1 2 3 are compared with 1 and 2.
        bool fits = wanted.size() <= values.size();
        for (size_t i = 0; fits && i < wanted.size(); ++i) fits = wanted[i].fits(values[i]);
        return fits ? std::vector{journey::always} : std::vector<long>();
    };
    const auto instead = [=] {
        std::string text = "it is";
        for (const std::string& value : journey::read(name)) text += ' ' + (value.empty() ? "\"\"" : value);
        return text;
    };
    return {find, instead};
}
}

// Each of these functions has to take all the words that belong to it, since expect calls
// words.end() right after it.
const std::map<std::string_view, Expectation (*)(Words&)> journey::expectations = {
    {"see", see},         {"picture", picture}, {"drawn", drawn}, {"call", call},
    {"command", command}, {"chat", chatLine},   {"has", has},     {"is", is}};

// The modifiers may come in any order before the name. A number asks for exactly that many, "no"
// turns the outcome round, "now" does without waiting, and "then" wants something newer than what
// was found last.
void journey::expect(Words& words) {
    bool no = false, now = false, then = false;
    std::optional<size_t> times;
    while (!words.empty()) {
        if (words.isNumber())
            times = size_t(words.number());
        else if (words.take("no"))
            no = true;
        else if (words.take("now"))
            now = true;
        else if (words.take("then"))
            then = true;
        else
            break;
    }
    const std::string name = words.text();
    const auto known = expectations.find(name);
    if (known == expectations.end()) throw JourneyError("there is no command \"" + name + "\" yet");
    const Expectation expected = known->second(words);
    words.end();

    std::vector<long> found;
    const auto holds = [&] {
        found = expected.find();
        // Files and values have no time; their always passes both filters. The rest must be newer
        // than forgotten, and after "then" newer than lastFound as well: with 40 there, 40 is
        // dropped and 41 stays.
        std::erase_if(found,
                      [&](long when) { return when != always && (when <= forgotten || (then && when <= lastFound)); });
        // With "no" and a number, it holds for every count but that one.
        return (times ? found.size() == *times : !found.empty()) != no;
    };
    // "no" and "now" look just once, so "no" speaks only of this moment and not of what may still
    // come. Otherwise await gets holds, and found keeps the outcome of its last run.
    if (!(no || now ? holds() : await(holds))) {
        const std::string count = times || no ? "it was found " + num(found.size()) + " times; " : "";
        throw JourneyError(count + expected.instead());
    }
    // A fulfilled "no" or a count of 0 leaves lastFound and usedUp as they were.
    if (no || found.empty()) return;
    // Without a number only the first is used up: of two equal calls at 7 and 9, this expectation
    // takes 7 and the next one can take 9.
    if (!times) found.erase(found.begin() + 1, found.end());
    // This can also go back in time, when "then" wasn't said and the thing found is older than the
    // one before.
    if (found.back() != always) lastFound = found.back();
    usedUp.insert(found.begin(), found.end());
}

// Only the calls are removed. What is on the screen or in the chat stays there, but expect ignores
// it if its time isn't after this mark.
void journey::forget() {
    forgotten = journal::noted;
    journal::calls.clear();
}
// Lists all the calls since the last forget, where the messages of a failed expectation show only
// the last few.
std::string journey::story() {
    std::string text = "on the screen:\n" + screen::contents() + "called:\n";
    for (const Call& call : journal::calls) text += "  " + written(call) + '\n';
    return text;
}
