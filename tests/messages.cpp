#include "client/progress/internal.h"
#include "tests/game.h"

// Messages as they were written in the forum, and as they are read in the game.

namespace {

struct Messages : Game {
    Messages() { MVMenu::GetTranslation(); }

    // Blocks with a "|" between them: "> " before a quote, "* " before an item. Links as "text=address" after a "#".
    static std::string read(std::string_view text) {
        const MessageText message = Notifications::fixBBCode(text);
        std::string all;
        for (const NotificationMessageBit& bit : message.bits)
            all += (all.empty() ? "" : "|") + std::string(bit.quote ? "> " : bit.list ? "* " : "") + bit.text;
        for (const NotificationMessageAttachment& link : message.attachments)
            all += "#" + link.word + "=" + link.url + (link.isInventory ? "!" : "");
        return all;
    }
    // The lines, with what can be clicked in brackets.
    static std::string layOut(std::string_view text, int characters) {
        std::string all;
        const double character = 10 * Notifications::messageScale;
        for (MessageLine& line : Notifications::layOutMessage(Notifications::fixBBCode(text), characters * character)) {
            if (line.attachment) line.text.insert(size_t(line.to), "]").insert(size_t(line.from), "[");
            all += line.text + "/";
        }
        return all;
    }
};
}

TEST_F(Messages, loseTheirMarkup) {
    const std::pair<const char*, const char*> cases[] = {
        {"", ""},
        {"[b]Hi[/b], [COLOR=#ff0000]A%-+[/COLOR] &#9829;[] [x", "Hi, A%-+ [] [x"},
        {"[b][Reed]Tallow[/b] fights [x]", "[Reed]Tallow fights [x]"}, // clans' tags aren't markup
        {"see [img]http://x.y/a.png[/IMG] and [img]open", "see ~IMAGE~ and open"},
        {"a[QUOTE=\"Ann;12\"]b[/quote]c[list][*]d[*]e[/list]f", "a|> b|c|* d|* e|f"},
        {"[url=\"https://forum.morvanta.example/a\"]one[/url] [URL='morvanta.example/morva_inventory']two[/URL]",
         "one two#one=https://forum.morvanta.example/a#two=https://morvanta.example/morva_inventory!"},
        // Only by the host, and with what stands in it whatever its look.
        {"[url=https://evil.example/morvanta.example]x[/url][url=https://morvanta.example@evil.example/]y[/url]", "xy"},
        {"[url=https://morvanta.example/][b]bold[/b][/url] [url=https://evil.example/]x[/url]",
         "bold x#bold=https://morvanta.example/"},
        {"[url=https://morvanta.example/]open", "open#=https://morvanta.example/"},
    };
    for (const auto& [written, shown] : cases) EXPECT_EQ(read(written), shown) << written;
}

TEST_F(Messages, areLaidOutWithTheirLinks) {
    const std::string link = "[url=https://morvanta.example/]", end = "[/url]";
    EXPECT_EQ(layOut("one\n\n\ntwo", 20), "one///two/");
    EXPECT_EQ(layOut("\ngo " + link + "to the forum" + end + " now", 12), "/go [to the]/[forum] now/");
    EXPECT_EQ(layOut(link + "one" + end + " " + link + "two" + end, 20), "[one] two/"); // the first one on a line
    EXPECT_EQ(layOut("\u00e9\u00e9 " + link + "x" + end, 20).size(), std::string("\u00e9\u00e9 [x]/").size());
}
