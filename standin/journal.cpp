#include "standin/journal.h"
#include "client/base/text.h"
#include "standin/folder.h"
#include <algorithm>
#include <cmath>

namespace {

// A word that is a list of numbers, as journal::word writes one.
std::vector<double> readNumbers(std::string_view word) {
    std::vector<double> numbers;
    for (const std::string_view part : split(word, ',')) {
        const auto number = parseNumber(part);
        if (!number) return {};
        numbers.push_back(*number);
    }
    return numbers;
}

bool isPicture(std::string_view path) {
    const std::string name = lower(path);
    return std::ranges::any_of(std::array{".tga", ".png", ".jpg", ".jpeg", ".bmp"},
                               [&](const char* ending) { return name.ends_with(ending); });
}

// The arguments of a call, whichever way they were noted.
struct WrittenArguments {
    const Call& call;
    size_t size() const { return call.args.size(); }
    bool fit(size_t i, const journal::Pattern& described) const { return described.fits(call.args[i]); }
    std::vector<double> numbers(size_t i) const { return readNumbers(call.args[i]); }
};
struct DrawnArguments {
    const journal::Frame& frame;
    const Drawn& call;
    size_t size() const { return call.count; }
    bool fit(size_t i, const journal::Pattern& described) const {
        const auto list = numbers(i);
        return list.empty() ? described.fits(frame.text(call, i)) : described.fits(list);
    }
    std::span<const double> numbers(size_t i) const { return frame.list(call, i); }
};

template <class Arguments>
bool fitsFrom(std::span<const journal::Pattern> described, const Arguments& made, size_t from) {
    if (described.empty()) return true;
    if (from == made.size()) return false;
    if (made.fit(from, described[0]) && fitsFrom(described.subspan(1), made, from + 1)) return true;
    const auto numbers = made.numbers(from);
    if (numbers.size() < 2) return false;
    const size_t written = std::min(numbers.size(), described.size());
    for (size_t i = 0; i < written; ++i)
        if (!described[i].fits(std::span(&numbers[i], 1))) return false;
    return fitsFrom(described.subspan(written), made, from + 1);
}
}

std::string journal::word(std::span<const double> numbers) {
    std::string text;
    for (const double number : numbers) {
        if (!text.empty()) text += ',';
        text += num(number);
    }
    return text;
}

void journal::Frame::clear() {
    calls.clear();
    arguments.clear();
    numbers.clear();
    letters.clear();
}
std::string_view journal::Frame::text(const Drawn& call, size_t argument) const {
    if (argument >= call.count) return {};
    const Argument& a = arguments[call.first + argument];
    return a.isText ? std::string_view(letters).substr(a.at, a.size) : std::string_view();
}
std::span<const double> journal::Frame::list(const Drawn& call, size_t argument) const {
    if (argument >= call.count) return {};
    const Argument& a = arguments[call.first + argument];
    return a.isText ? std::span<const double>() : std::span(numbers).subspan(a.at, a.size);
}
double journal::Frame::number(const Drawn& call, size_t argument, double missing) const {
    const auto found = list(call, argument);
    return found.empty() ? missing : found[0];
}
Call journal::Frame::written(const Drawn& call) const {
    Call result{std::string(call.name), {}, call.when};
    for (size_t i = 0; i < call.count; ++i)
        result.args.push_back(arguments[call.first + i].isText ? std::string(text(call, i)) : word(list(call, i)));
    return result;
}

journal::Pattern::Pattern(std::string_view text) : pieces(1) {
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '*') {
            pieces.emplace_back();
            continue;
        }
        if (text[i] == '\\' && i + 1 < text.size()) ++i;
        pieces.back() += text[i];
    }
    while (std::string_view(pieces[0]).substr(climb).starts_with("../")) climb += 3;
    if (pieces[0].starts_with('/')) climb = 1;
    pieces[0].replace(climb, pieces[0].npos, folder::nameOf(std::string_view(pieces[0]).substr(climb)));
    const auto listed = split(text, ',');
    if (listed.size() > 1)
        for (const std::string_view item : listed) items.emplace_back(item);

    if (const size_t dots = text.find(".."); dots != text.npos) {
        const auto low = parseNumber(text.substr(0, dots)), high = parseNumber(text.substr(dots + 2));
        if (low && high) range = {*low, *high, true};
    } else if (const auto number = parseNumber(text)) {
        const size_t point = text.find('.');
        const double near =
            point == text.npos ? 0.001 : 0.5 * std::pow(10, -double(text.size() - point - 1)) * (1 + 1e-9);
        range = {*number - near, *number + near, false};
    }
}

bool journal::Pattern::fitsText(std::string_view text) const { return fitsFrom(0, text); }
bool journal::Pattern::fitsFrom(size_t begin, std::string_view text) const {
    const std::string_view first = std::string_view(pieces.front()).substr(begin);
    if (pieces.size() == 1) return text == first;
    if (!text.starts_with(first)) return false;
    text.remove_prefix(first.size());
    for (size_t i = 1; i + 1 < pieces.size(); ++i) {
        const size_t found = text.find(pieces[i]);
        if (found == text.npos) return false;
        text.remove_prefix(found + pieces[i].size());
    }
    return text.ends_with(pieces.back());
}
bool journal::Pattern::fits(std::string_view word) const {
    if (fitsText(word)) return true;
    if (isPicture(word)) {
        size_t begin = 0;
        do {
            if (fitsFrom(climb, word.substr(begin))) return true;
            begin = word.find('/', begin) + 1;
        } while (begin);
    }
    if (!range && items.empty()) return false;
    const std::vector<double> numbers = readNumbers(word);
    return !numbers.empty() && fits(numbers);
}
bool journal::Pattern::fits(std::span<const double> numbers) const {
    if (numbers.size() == 1 && range) return numbers[0] >= range->low && numbers[0] <= range->high;
    if (!items.empty()) return numbers.size() == items.size() && begins(numbers);
    return fitsText(word(numbers));
}
bool journal::Pattern::begins(std::span<const double> numbers) const {
    if (items.empty()) return fits(numbers);
    if (items.size() > numbers.size()) return false;
    for (size_t i = 0; i < items.size(); ++i)
        if (!items[i].fits(numbers.subspan(i, 1))) return false;
    return true;
}

journal::Description::Description(const Call& described)
    : name(described.name), args(described.args.begin(), described.args.end()) {}
bool journal::Description::fits(const Call& made) const {
    return fitsName(made.name) && fitsFrom(args, WrittenArguments{made}, 0);
}
bool journal::Description::fits(const Frame& frame, const Drawn& made) const {
    return fitsName(made.name) && fitsFrom(args, DrawnArguments{frame, made}, 0);
}
