#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// In-app purchases of the platform, and pages of the game's web site.

namespace PurchaseCompleteState {
enum { PURCHASE_UNKNOWN, PURCHASE_COMPLETE, PURCHASE_ERROR };
}

void register_platform_mtx(const std::vector<int>& items); // the items that the platform sells
std::string get_platform_item_price(int item);             // as the platform writes it; empty when it isn't sold
std::optional<int> buy_platform_mtx(int item); // 0 started, another number an error, nothing: no such platform
int get_purchase_done();                       // a PurchaseCompleteState, polled after a purchase
std::string get_purchase_message();            // "finalized" is success

void open_url(std::string_view address, bool login = false);
