#include "client/base/helpers.h"
#include "client/data/player.h"
#include "client/data/request.h"
#include "client/market/internal.h"
#include "client/menu/place.h"
#include "engine/network.h"

// Offers are searched: filters at the left, what they find beside them.

namespace {

constexpr double foundHeight = 45;
constexpr int greatestQi = 50'000; // of the items that are listed though nobody offers them

struct SearchPage {
    MarketFilters filters;
    ElementRef results, sales, requests; // the first one for all that is no list
};
using PageRef = std::shared_ptr<SearchPage>;

// ---- What is found

bool isBetween(double qi, const MarketFilters& filters) {
    return (!filters.minqi || numberOr(*filters.minqi, 0) <= qi) &&
           (!filters.maxqi || numberOr(*filters.maxqi, 0) >= qi);
}

// Items that nobody offers are found too.
void addUnoffered(MarketOffers& sales, const MarketFilters& filters) {
    if (!filters.distinct) return;
    for (const StoreItem& item : Market::searchItemsByString(filters.search)) {
        if (sales.size() >= size_t(std::max(filters.limit, 0))) return;
        const bool isOffered =
            std::ranges::any_of(sales, [&](const MarketOfferRef& offer) { return offer->itemid == item.itemid; });
        if (item.qi >= greatestQi || !isBetween(item.qi, filters) || isOffered) continue;
        const auto offer = std::make_shared<MarketOffer>();
        offer->offerid = -1;
        offer->offertype = OFFER_SALE;
        offer->itemid = item.itemid;
        sales.push_back(offer);
    }
}

void showAnswer(const PageRef& page, std::string_view text) {
    page->results->kill(true);
    page->results->addChild({.shift = {20, 20}})->addAdaptedText(text);
    MVMenu::addBottomBloodSmudge(page->results, 2);
}
void showLists(const PageRef& page, bool areFilled) {
    page->results->setVisible(!areFilled, true);
    for (const ElementRef& list : {page->sales, page->requests}) {
        list->kill(true);
        list->setVisible(areFilled, true);
    }
}
void showResults(const PageRef& page, const std::string& reply) {
    showLists(page, !reply.empty());
    if (reply.empty()) return showAnswer(page, tr("NOTHINGTOSHOW"));
    MarketOfferLists offers = Market::parseOffersData(reply);
    addUnoffered(offers.sale, page->filters);
    const OfferListOptions options{.itemBackAction = [filters = page->filters] { Market::showSearchOffers(filters); },
                                   .linkPage = true};
    Market::displayOffers(page->sales, offers.sale, tr("MARKETSALEOFFERS"), options);
    Market::displayOffers(page->requests, offers.purchase, tr("MARKETPURCHASEREQUESTS"), options);
}

void search(const PageRef& page) {
    showLists(page, false);
    page->results->kill(true);
    MVMenu::displayLoadingMark(page->results, tr("MARKETLOADINGOFFERS"));
    const auto tell = [page](const std::string& text) {
        showLists(page, false);
        showAnswer(page, text);
    };
    Request::send({.call = [page] { download_market_info(page->filters.query()); },
                   .name = "marketplace_offers",
                   .owner = page->results,
                   .success = [page](const std::string& reply) { showResults(page, reply); },
                   .refused = tell,
                   .failure = [tell](const std::string& error) { tell(tr("REQUESTCONNECTIONERROR") + "\n" + error); }});
}

// ---- Filters

struct Form {
    PageRef page;
    ElementRef holder, lastField = {};

    // The place beside a label, or under a long one.
    ElementRef addControl(std::string_view name) {
        constexpr double readable = 0.6;
        ElementRef row = addRow(holder, foundHeight);
        Area control(row, gap, 0);
        const auto write = [&](const Area& place) {
            return MVMenu::spawnLabel(row, place, name, {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.7});
        };
        const ElementRef label = write(control.takeLeft(row->size.w / 3 - gap));
        if (label->textScale < readable) {
            label->kill();
            write(Area(row, gap, 0));
            row = addRow(holder, foundHeight);
        }
        return addPart(row, {control, 0, 5},
                       {.bgColor = MV_MENU_DEFAULT_DARKER_COLOR, .shapeType = ROUNDED, .rounded = 3});
    }

    ElementRef addField(const ElementRef& place, const std::string& text, bool isNumber, int align,
                        Callback<void(const std::string&)> typed) {
        auto field =
            MVMenu::spawnTextField2(place, {}, text, {},
                                    {.fontId = FONTS::LMEDIUM,
                                     .textAlign = align,
                                     .textScale = 0.7,
                                     .textColor = UICOLORWHITE,
                                     .isNumeric = isNumber,
                                     .allowNegative = false,
                                     .inputType = isNumber ? KEYBOARD_INPUT::NUMBERPAD : KEYBOARD_INPUT::DEFAULT});
        field->addInputCallback([field = field.get(), typed] { typed(*field->textfieldstr); });
        field->addEnterAction([page = page] { search(page); });
        if (lastField) {
            lastField->addTabSwitch(field);
            field->addTabSwitchPrev(lastField);
        }
        return lastField = field;
    }

    struct Choice {
        std::string text;
        int value;
    };
    void addChoice(std::string_view name, const std::vector<Choice>& choices, int current, Callback<void(int)> chosen) {
        const ElementRef place = addControl(name);
        std::vector<DropdownElement> elements;
        for (const auto& [text, value] : choices)
            elements.push_back(
                {.text = text, .action = [chosen, value] { chosen(value); }, .selected = value == current});
        const DropdownSettings look{.scale = 0.7}, listed{.scale = 0.6};
        MVMenu::spawnDropdown(
            place, std::move(elements),
            {.elementHeight = place->size.h, .maxHeight = WIN_H / 3, .textSettings = look, .listTextSettings = listed});
    }
};

// The player's own number over a field that it may be meant for.
void offerNumber(const ElementRef& field, const ElementRef& place, std::string_view name, int own,
                 Callback<void(const std::string&)> typed) {
    const std::string number = num(own);
    auto button = MVMenu::spawnButton(place, {0, 0, place->size.w, place->size.h}, {}, {});
    button->addChild({.shift = {5, 2}})
        ->addAdaptedText(std::string(name) + ": " + number, {.font = FONTS::LMEDIUM, .maxscale = 0.7});
    placeFrom(*button, 0, -place->size.h);
    button->hide(true);
    button->addMouseUpHandler([button = button.get(), field = field.get(), number, typed] {
        *field->textfieldstr = number;
        field->textfieldindex = int(number.size());
        typed(number);
        button->hide(true);
    });
    place->addCustomDisplay([button = button.get(), field = field.get(), number] {
        const std::string& text = *field->textfieldstr;
        const bool isMeant = field->keyboard && text != number && number.find(text) != number.npos,
                   isWanted = isMeant || button->hoverState != BTN_NONE;
        if (isWanted != button->displayed) button->setVisible(isWanted, true);
    });
}

struct TextFilter {
    std::string_view name;
    std::optional<std::string> MarketFilters::*value;
    int PlayerInfoData::*own = nullptr; // of the numbers
    std::string_view ownName = {};
};
constexpr TextFilter textFilters[] = {
    {"SEARCHFILTERMINQI"_key, &MarketFilters::minqi, &PlayerInfoData::qi, "SEARCHFILTERDEFAULTMYQI"_key},
    {"SEARCHFILTERMAXQI"_key, &MarketFilters::maxqi, &PlayerInfoData::qi, "SEARCHFILTERDEFAULTMYQI"_key},
    {"SEARCHFILTERMINPRICE"_key, &MarketFilters::minprice, &PlayerInfoData::qc, "SEARCHFILTERDEFAULTMYQC"_key},
    {"SEARCHFILTERMAXPRICE"_key, &MarketFilters::maxprice, &PlayerInfoData::qc, "SEARCHFILTERDEFAULTMYQC"_key},
    {"SEARCHFILTERSMARKETUSER"_key, &MarketFilters::shopuser}};

void addFilters(Form form) {
    const PageRef& page = form.page;
    const MarketFilters& filters = page->filters;
    form.addField(addRow(form.holder, foundHeight)->addChild({.shift = {gap, 5}}), filters.search, false, LEFTMID,
                  [page](const std::string& text) { page->filters.search = text; });
    for (const auto& [name, value, own, ownName] : textFilters) {
        const auto typed = [page, value](const std::string& text) { page->filters.*value = text; };
        const ElementRef place = form.addControl(tr(name)),
                         field = form.addField(place, (filters.*value).value_or(""), own, CENTERMID, typed);
        if (own) offerNumber(field, place, tr(ownName), MV_MENU_PLAYER_INFO.data.*own, typed);
    }
    std::vector<int> limits{10, 25, 50, 100};
    if (!in_array(filters.limit, limits)) limits.push_back(filters.limit);
    std::ranges::sort(limits);
    std::vector<Form::Choice> counts;
    for (const int limit : limits) counts.push_back({num(limit), limit});
    form.addChoice(tr("SEARCHFILTERLIMIT"), counts, filters.limit, [page](int limit) { page->filters.limit = limit; });
    form.addChoice(tr("SEARCHFILTERORDER"),
                   {{tr("SEARCHFILTERORDERPRICE"), BY_PRICE},
                    {tr("SEARCHFILTERORDERPRICEDESC"), BY_PRICE_DESCENDING},
                    {tr("SEARCHFILTERORDERDATE"), BY_DATE},
                    {tr("SEARCHFILTERORDERDATEDESC"), BY_DATE_DESCENDING}},
                   filters.order, [page](int order) { page->filters.order = order; });
    form.addChoice(tr("MARKETSEARCHGROUPBYITEM"), {{tr("SETTINGSENABLED"), 1}, {tr("SETTINGSDISABLED"), 0}},
                   filters.distinct, [page](int isWanted) { page->filters.distinct = isWanted; });
}
}

void Market::showSearchOffers(const MarketFilters& filters) {
    openPage();
    const ElementRef& view = MVMenu::CurrentSection;
    const auto [form, results] = inColumns({view, 5}, {std::min(view->size.w / 3, 350.), REST}, gap);
    const auto [sales, requests] = inColumns(results, {REST, REST}, gap);
    const ElementRef panel = MVMenu::addPanel(view, form);
    const auto page = std::make_shared<SearchPage>(SearchPage{
        filters, MVMenu::addPanel(view, results), MVMenu::addPanel(view, sales), MVMenu::addPanel(view, requests)});

    const ScrollableList list =
        MVMenu::prepareScrollableList(panel, {.firstBarSize = foundHeight, .secondBarSize = 60});
    MVMenu::spawnTitle(list.firstBar, Area(list.firstBar, gap, 3), tr("GENERALSEARCHFILTERS"));
    addFilters({page, list.listingHolder});
    MVMenu::scrollRows(list, list.listingHolder->child);
    spawnButtons(list.secondBar, {{tr("BUTTONSEARCH"), [page] { search(page); }}});
    search(page);
    MVMenu::OpenAgain = [page] { showSearchOffers(page->filters); };
}
