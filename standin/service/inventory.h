#pragma once
#include "standin/journal.h"
#include "standin/service/items.h"
#include <optional>
#include <string>

// What the player owns, as the service keeps it, and the look of the fighter that follows from it.
namespace inventory {
std::string file();                                        // as the client downloads it
int add(int item);                                         // gives its inventory id
std::optional<Line> take(std::string_view id);             // to somebody else, unless it can't be traded
void give(Line item);                                      // that was taken
void dress();                                              // the player gets the customs of what he wears
std::optional<std::string> texture(std::string_view file); // that the player uploaded for an item: "122.tga"

// What changes it: the actions of the engine's dialog box, uploads, and a joint texture's mode. Nothing for any other
// call.
std::optional<std::string> answer(const Call& call);
}
