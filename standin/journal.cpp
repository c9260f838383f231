#include "standin/journal.h"
#include "client/base/text.h"
#include <cmath>

namespace {
template <class... N>
std::string listed(N... numbers) {
    std::string text;
    ((text += (text.empty() ? "" : ",") + num(double(numbers))), ...);
    return text;
}

bool fitsNumber(std::string_view described, double value) {
    if (const size_t dots = described.find(".."); dots != described.npos) {
        const auto low = parseNumber(described.substr(0, dots)), high = parseNumber(described.substr(dots + 2));
        return low && high && value >= *low && value <= *high;
    }
    const auto wanted = parseNumber(described);
    if (!wanted) return false;
    const size_t point = described.find('.');
    if (point == described.npos) return std::fabs(value - *wanted) <= 0.001;
    const double digits = static_cast<double>(described.size() - point - 1);
    return std::fabs(value - *wanted) <= 0.5 * std::pow(10, -digits) * (1 + 1e-9);
}
// `*` stands for any text.
bool fitsText(std::string_view described, std::string_view text) {
    const size_t star = described.find('*');
    if (star == described.npos) return described == text;
    if (!text.starts_with(described.substr(0, star))) return false;
    const std::string_view rest = described.substr(star + 1);
    for (size_t from = star; from <= text.size(); ++from)
        if (fitsText(rest, text.substr(from))) return true;
    return false;
}
}

std::string journal::word(double value) { return num(value); }
std::string journal::word(const Color& c) { return listed(c.r, c.g, c.b, c.a); }
std::string journal::word(const Vector3Base& v) { return listed(v.x, v.y, v.z); }
std::string journal::word(const MatrixMV& m) {
    return listed(m.r0, m.r1, m.r2, m.r3, m.r4, m.r5, m.r6, m.r7, m.r8, m.r9, m.r10, m.r11);
}
std::string journal::word(const std::vector<int>& numbers) {
    std::string text;
    for (const int number : numbers) text += (text.empty() ? "" : ",") + num(number);
    return text;
}

bool journal::fits(std::string_view described, std::string_view word) {
    if (fitsText(described, word)) return true;
    const auto value = parseNumber(word);
    return value && fitsNumber(described, *value);
}
bool journal::fits(const Call& described, const Call& made) {
    if (!fitsText(described.name, made.name) || described.args.size() > made.args.size()) return false;
    for (size_t i = 0; i < described.args.size(); ++i)
        if (!fits(described.args[i], made.args[i])) return false;
    return true;
}
