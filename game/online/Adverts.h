// Adverts that reward who watches them to the end. On a desk they are our own, from the template "adverts/House".
//
// An advert is known by the id of its place. Each showing ends with Closed; Rewarded comes before it or not at all.
#pragma once

#include "engine/object/Callback.h"

#include <optional>
#include <string>

namespace Adverts {
struct Account {
    std::string id, key;
    bool writesLog = false;
};

enum class Notice { Loaded, LoadFailed, Rewarded, Closed };
Listeners<Notice, int>& Notices();                       // with the number of the showing, 0 for the first two

void Start(const Account& account, Callback<bool> completed);                // answers later: can there be adverts?
void KeepReady(const std::string& place);                // loads one whenever there is none
bool IsReady(const std::string& place);
int Show(const std::string& place);                      // over everything; the number of this showing

// For tests: what Start answers, none for never, and whether there is anything to show.
struct Script { std::optional<bool> start = true; bool isReady = true; };
void SetScript(const Script& script);
}
