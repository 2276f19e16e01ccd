/*
 * Keeps a list of listeners for each event and calls them when the event is triggered. Trigger
 * walks a copy of the list, held by an Audience, so listeners may add, remove or trigger while it
 * runs. The copy shares its entries with the list, which is how a removal reaches an event already
 * under way. Nothing here locks, so all calls belong on one thread.
 */
#include "game/core/EvtDispatcher.h"

#include "engine/base/Log.h"

#include <deque>

namespace {
struct Entry { EvtDispatcher::Listener listener; bool isRemoved = false; };
struct List { std::vector<std::shared_ptr<Entry>> entries; };

// Never destroyed: models may still speak while the program ends.
std::map<Events, List>& Lists() {
    static auto& lists = *new std::map<Events, List>;
    return lists;
}

// There are more events than an enumeration can be described with, but the compiler knows them by name too.
template <Events evt>
std::string_view NameOf() {
    constexpr std::string_view here = __PRETTY_FUNCTION__;                   // "... [with Events evt = Events::OnBackHome; ..."
    constexpr size_t begin = here.find("evt = ") + 6;
    // The name ends at ";" or "]", whichever the compiler writes. A number without an enumerator
    // has no "::"; npos + 2 then wraps to 1, and only the first character is cut off.
    constexpr std::string_view name = here.substr(begin, here.find_first_of(";]", begin) - begin);
    return name.substr(name.find("::") + 2);
}

template <int... All>
std::string_view NameOf(Events evt, std::integer_sequence<int, All...>) {
    std::string_view name;
    ((int(evt) == All ? void(name = NameOf<Events(All)>()) : void()), ...);
    return name;
}

// Who listened when an event began, so that everybody may come and go meanwhile. The lists are kept: events are told all the time.
class Audience {
public:
    // Assigning into a kept vector reuses its memory. An event triggered within another finds
    // depth at 1 and takes the second vector.
    explicit Audience(const List& list) : entries(Take()) { entries = list.entries; }
    ~Audience() {
        // Cleared while depth still counts this vector, so that an event set off by a dying
        // listener would take another one.
        entries.clear();
        depth--;
    }
    std::vector<std::shared_ptr<Entry>>& entries;

private:
    static std::vector<std::shared_ptr<Entry>>& Take() {
        // A deque, because growing it at the end leaves references to the outer vectors valid.
        static auto& kept = *new std::deque<std::vector<std::shared_ptr<Entry>>>;
        if (depth == kept.size()) kept.emplace_back();
        return kept[depth++];
    }
    static inline size_t depth = 0;                      // events that are being told
};

bool IsGone(const std::shared_ptr<Entry>& entry) { return entry->isRemoved || !entry->listener; }
}

void EvtArgs::RaiseWrong(int index, const std::type_info& wanted) const {
    throw ArgumentError(fmt::format("event argument {0} of {1} is no {2}", index, count, wanted.name()));
}

void EvtDispatcher::AddListener(Events evt, Listener listener) {
    auto& entries = Lists()[evt].entries;
    // Listeners that are gone are swept out here, or the list would grow with every object that
    // came and went.
    std::erase_if(entries, IsGone);
    entries.push_back(std::make_shared<Entry>(Entry{std::move(listener)}));
}

void EvtDispatcher::RemoveListener(Events evt, const Listener& listener) {
    const auto list = Lists().find(evt);
    if (list == Lists().end()) return;
    // Marked before it is erased: a running Trigger still holds the entry and skips it by this
    // mark.
    for (const auto& entry : list->second.entries) if (entry->listener == listener) entry->isRemoved = true;
    std::erase_if(list->second.entries, IsGone);
}

void EvtDispatcher::RemoveListener(Events evt) {
    const auto list = Lists().find(evt);
    if (list == Lists().end()) return;
    for (const auto& entry : list->second.entries) entry->isRemoved = true;
    Lists().erase(list);
}

void EvtDispatcher::RemoveAllListener() {
    while (!Lists().empty()) RemoveListener(Lists().begin()->first);
}

bool EvtDispatcher::HasEvent(Events evt) { return Lists().contains(evt); }

void EvtDispatcher::Trigger(Events evt, const EvtArgs& args) {
    const auto list = Lists().find(evt);
    if (list == Lists().end()) return;
    const Audience audience(list->second);
    const auto& heard = audience.entries;
    for (size_t i = heard.size(); i-- > 0;) {
        // Asked right before each call, as a newer listener may just have removed this one.
        if (IsGone(heard[i])) continue;
        try {
            heard[i]->listener(args);
        } catch (const std::exception& error) {
            // One failing listener doesn't keep the others from hearing. The names cover 0 to 127;
            // an event beyond that would be logged without one.
            Log::Error("Event is Trigger:" + std::string(NameOf(evt, std::make_integer_sequence<int, 128>())) + ":" + error.what());
        }
    }
}
