#include "client/base/characters.h"
#include "client/base/text.h"
#include "client/data/webpage.h"
#include "client/progress/internal.h"
#include <set>

// Messages come as they were written in the forum.

namespace {

constexpr double quoteIndent = 50, itemIndent = 30;
constexpr std::string_view spacer = "\uE000"; // keeps an empty line

// Signs like "&#9829;", which the fonts don't have.
std::string withoutSymbols(std::string_view text) {
    std::string result;
    while (!text.empty()) {
        const bool isSymbol = text.size() >= 7 && text.starts_with("&#") && text[6] == ';' &&
                              std::ranges::all_of(text.substr(2, 4), isDigit);
        if (!isSymbol) result += text[0];
        text.remove_prefix(isSymbol ? 7 : 1);
    }
    return result;
}

// The next "[...]" with something in it; empty at the text's end.
std::string_view nextTag(std::string_view text) {
    for (size_t from = text.find('['); from != text.npos; from = text.find('[', from + 1)) {
        const size_t end = text.find(']', from);
        if (end == text.npos) break;
        if (end > from + 1) return text.substr(from, end + 1 - from);
    }
    return text.substr(text.size());
}

// Of `[url="https://..."]`.
std::string addressIn(std::string_view tag) {
    std::string_view address = tag.substr(5, tag.size() - 6);
    const char quote = address.empty() ? ' ' : address[0];
    if (address.size() > 1 && (quote == '"' || quote == '\'') && address.back() == quote)
        address = address.substr(1, address.size() - 2);
    return (lower(address).starts_with("http") ? "" : "https://") + std::string(address);
}

// "url" of `[url="https://..."]` and of "[/url]".
std::string nameOf(std::string_view tag) {
    tag.remove_prefix(tag.starts_with("[/") ? 2 : 1);
    return lower(tag.substr(0, tag.find_first_of("= ]")));
}
// The names of all that are closed somewhere. Others are part of what was said, as a clan's tag is.
std::set<std::string> closedTags(std::string_view text) {
    std::set<std::string> names;
    for (std::string_view tag = nextTag(text); !tag.empty(); tag = nextTag(text)) {
        if (tag.starts_with("[/")) names.insert(nameOf(tag));
        text.remove_prefix(size_t(tag.data() - text.data()) + tag.size());
    }
    return names;
}

class Reader {
    MessageText result{.bits = {{}}};
    std::set<std::string> closed;
    bool isInLink = false;

    void begin(NotificationMessageBit bit) {
        result.bits.push_back(std::move(bit));
        isInLink = false;
    }
    int end() const { return countCharacters(result.bits.back().text); }

    void openLink(std::string_view tag) {
        std::string address = addressIn(tag);
        isInLink = isOwnPage(address);
        if (!isInLink) return; // others stay plain text
        const bool isInventory = address.find("morva_inventory") != address.npos;
        result.attachments.push_back({result.bits.size() - 1, end(), std::move(address), isInventory});
    }
    void closeLink() {
        if (!std::exchange(isInLink, false)) return;
        NotificationMessageAttachment& link = result.attachments.back();
        link.word = characterRange(result.bits.back().text, link.pos);
    }
    void readTag(std::string_view tag) {
        const std::string name = lower(tag);
        if (name.starts_with("[url="))
            openLink(tag);
        else if (name.starts_with("[/url"))
            closeLink();
        else if (name.starts_with("[quote"))
            begin({.indent = quoteIndent, .quote = true});
        else if (name.starts_with("[*"))
            begin({.indent = itemIndent, .list = true});
        else if (name.starts_with("[/quote") || name.starts_with("[/list"))
            begin({});
        else if (!closed.contains(nameOf(tag)))
            result.bits.back().text += tag;
    }

public:
    MessageText read(std::string_view text) {
        closed = closedTags(text);
        for (std::string_view tag = nextTag(text); !tag.empty(); tag = nextTag(text)) {
            const std::string_view before = text.substr(0, size_t(tag.data() - text.data()));
            result.bits.back().text += lower(tag) == "[/img]" ? "~IMAGE~" : before; // not the picture's address
            readTag(tag);
            text.remove_prefix(before.size() + tag.size());
        }
        result.bits.back().text += text;
        return std::move(result);
    }
};

// A line needs neither its line break nor what kept it.
void trimEnd(std::string& line) {
    while (!line.empty() && (line.back() == '\n' || line.back() == ' ')) line.pop_back();
    if (line.ends_with(spacer)) line.resize(line.size() - spacer.size());
}

int leadingBlanks(std::string_view text) { return int(std::min(text.find_first_not_of(" \t\r\n\v\f"), text.size())); }
}

MessageText Notifications::fixBBCode(std::string_view text) {
    return Reader().read(withoutSymbols(replaced(std::string(text), "\n", std::string(spacer) + "\n")));
}

std::vector<MessageLine> Notifications::layOutMessage(const MessageText& text, double width) {
    std::vector<MessageLine> lines;
    std::vector<int> rests; // where what isn't placed yet of each link begins
    for (const NotificationMessageAttachment& link : text.attachments) rests.push_back(link.pos);
    for (size_t bit = 0; bit < text.bits.size(); ++bit) {
        const NotificationMessageBit& block = text.bits[bit];
        int start = leadingBlanks(block.text); // which no line has
        for (std::string& part : textAdapt(block.text, FONTS::LMEDIUM, messageScale, width - block.indent)) {
            MessageLine line{std::move(part), bit};
            const int end = start + countCharacters(line.text);
            for (size_t i = 0; i < rests.size() && !line.attachment; ++i) { // the first one alone can be clicked
                const NotificationMessageAttachment& link = text.attachments[i];
                const int from = rests[i], to = std::min(link.pos + countCharacters(link.word), end);
                if (link.mbitidx != bit || from < start || from >= to) continue;
                line.attachment = i;
                line.from = from - start;
                line.to = to - start;
                rests[i] = to;
            }
            trimEnd(line.text);
            line.to = std::min(line.to, countCharacters(line.text));
            lines.push_back(std::move(line));
            start = end;
        }
    }
    return lines;
}
