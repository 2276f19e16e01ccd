/*
 * Writes the two saved records as JSON text and reads them back. Loading goes through Lay, which
 * parses the text, lets LeaveRoom pull counters back from the end of their range, and has
 * FillRecord set the new-game values and lay the saved fields over them, down into nested records.
 * The record is overwritten from the start, so when a field raises midway it is left partly
 * filled.
 */
#include "game/core/save/SaveJson.h"

#include "engine/storage/RecordJson.h"
#include "game/core/save/GameInfo.h"
#include "game/core/save/PlayerInfo.h"

namespace {
template <class T> concept SaveRecord = std::is_base_of_v<BaseSaveInfo, T>;
template <class T> constexpr bool IsRecordList = false;
template <SaveRecord T> constexpr bool IsRecordList<std::vector<T>> = true;

template <SaveRecord T> void FillRecord(T& record, const Json& saved);

// `made` is what the constructor gives; `saved` is none when the save lacks the field.
template <class T>
void FillField(T& field, const T& made, const Json* saved) {
    if (!saved || saved->is_null()) {
        // A missing MusicScale becomes the constructor's 0, while a null one keeps the 1 from
        // InitDefault.
        if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) if (!saved) field = made;
        return;
    }
    if constexpr (SaveRecord<T>) FillRecord(field, *saved);
    else if constexpr (IsRecordList<T>) {
        if (!saved->is_array()) FailJson("a list");
        if (field.size() < saved->size()) field.resize(saved->size());
        for (size_t i = 0; i < saved->size(); i++) FillRecord(field[i], (*saved)[i]);
    } else if (!saved->is_array() || !saved->empty()) ReadJson(*saved, field);
}

using FillOne = void (*)(void* field, const void* made, const Json* saved);

// Works on untyped pointers, so one loop serves every record type; `record` and `made` must both
// be of the type the list was built for.
void FillFields(const std::vector<FieldEntry<FillOne>>& fields, void* record, const void* made, const Json& saved) {
    if (saved.is_null()) return;
    if (!saved.is_object()) FailJson("a record");
    for (const auto& field : fields) {
        const auto found = saved.find(field.name);
        InJsonField(field.name, [&] { field.about(field.In(record), field.In(made), found == saved.end() ? nullptr : &*found); });
    }
}

template <SaveRecord T>
void FillRecord(T& record, const Json& saved) {
    static_assert(std::is_same_v<decltype(&T::InitDefault), void (T::*)()>, "each record says what a new game starts with");
    // Built on the first call for each T and then reused. The inner lambda captures nothing, which
    // lets it convert to a plain FillOne.
    static const auto fields = FieldList<T, FillOne>([]<class Field>() -> FillOne {
        return [](void* field, const void* made, const Json* saved) {
            FillField(*static_cast<Field*>(field), *static_cast<const Field*>(made), saved);
        };
    });
    // Comes first, since FillFields returns at once for a null record and null fields keep what is
    // set here.
    record.InitDefault();
    const T made;
    FillFields(fields, &record, &made, saved);
}

// A counter at the very end of its range would turn over with the next step. Money doesn't: a full purse stays full.
void LeaveRoom(Json& json) {
    constexpr int most = 2'000'000'000;
    if (json.is_structured()) for (auto& [name, part] : json.items()) if (name != "CurrencyAmounts") LeaveRoom(part);
    if (!json.is_number_integer()) return;
    const double number = json.get<double>();
    // 2147483647 becomes 2000000000, while a number beyond 2147483648 in size, such as a time
    // stamp, is no int and stays.
    if (std::abs(number) > most && std::abs(number) <= -double(INT_MIN)) json = number > 0 ? most : -most;
}

template <class T>
void Lay(T& record, const char* name, const std::string& json) {
    Json saved = Json::parse(json);
    LeaveRoom(saved);
    InJsonField(name, [&] { FillRecord(record, saved); });
}

template <class T>
std::string Written(const T& record) {
    std::string json;
    json.reserve(1 << 16);
    WriteJson(json, record);
    return json;
}
}

std::string SaveJson(const GameInfo& record) { return Written(record); }
std::string SaveJson(const PlayerInfo& record) { return Written(record); }

void Fill(GameInfo& record, const std::string& json) { Lay(record, "GameInfo", json); }
void Fill(PlayerInfo& record, const std::string& json) { Lay(record, "PlayerInfo", json); }
