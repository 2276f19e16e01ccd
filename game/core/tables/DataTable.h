// Tables as people write them: a line for each row, cells between tabs, // before what is no row.
#pragma once

#include "engine/base/Describe.h"
#include "engine/base/Errors.h"

#include <charconv>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class TableInfo;

// One row, whose cells are pulled one after the other.
class DataRow : public std::vector<std::string> {
public:
    explicit DataRow(std::string_view line);
    explicit DataRow(std::vector<std::string> cells) : std::vector<std::string>(std::move(cells)) {}

    int LastPulledColumnIndex() const { return pullIndex - 1; }
    int line = 0;                                        // in its file

    const std::string& Pull();                           // raises ArgumentOutOfRange when there are no more
    template <class T> T Pull() { return Parse<T>(Pull()); }

private:
    [[noreturn]] static void Fail(std::string_view cell);

    template <class T> static T Parse(std::string_view cell) {
        if constexpr (std::is_same_v<T, std::string>) return std::string(cell);
        else if constexpr (std::is_same_v<T, bool>) return Parse<int>(cell) != 0;
        else if constexpr (std::is_enum_v<T>) {
            if (const std::optional<T> named = EnumFromName<T>(cell)) return *named;
            const T numbered{Parse<int>(cell)};
            if (EnumName(numbered).empty()) Fail(cell);
            return numbered;
        } else if constexpr (std::is_arithmetic_v<T>) {
            T number{};
            const auto [end, error] = std::from_chars(cell.data(), cell.data() + cell.size(), number);
            if (error != std::errc{} || end != cell.data() + cell.size()) Fail(cell);
            return number;
        } else {
            T list;
            using Entry = typename T::value_type;
            if (std::is_floating_point_v<Entry> && cell.find_first_not_of(' ') == std::string_view::npos) return list;
            for (size_t begin = 0; begin <= cell.size();) {
                const size_t end = std::min(cell.find(',', begin), cell.size());
                list.push_back(Parse<Entry>(cell.substr(begin, end - begin)));
                begin = end + 1;
            }
            return list;
        }
    }
    int pullIndex = 0;
};

class DataTable : public std::vector<DataRow> {
public:
    explicit DataTable(std::string_view text);
};

// Fills a row with a cell for each column.
void ReadTableRow(DataRow& cells, const TableInfo& table, void* row);
