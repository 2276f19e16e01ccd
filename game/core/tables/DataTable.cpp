/*
 * Cuts table text into rows of cells and reads a row into a struct. DataTable turns each line it
 * keeps into a DataRow, and ReadTableRow pulls one cell for each column from it. The cells must
 * stand in the order of table.Columns(), because a row is only ever read forward.
 */
#include "game/core/tables/DataTable.h"

#include "game/core/tables/TableList.h"

// Empty parts are kept: "a," cut at commas gives "a" and "", and an empty text gives one empty
// part.
static std::vector<std::string> Split(std::string_view text, char at) {
    std::vector<std::string> parts;
    for (size_t begin = 0; begin <= text.size();) {
        const size_t end = std::min(text.find(at, begin), text.size());
        parts.emplace_back(text.substr(begin, end - begin));
        begin = end + 1;
    }
    return parts;
}

DataRow::DataRow(std::string_view line) : std::vector<std::string>(Split(line, '\t')) {}

const std::string& DataRow::Pull() {
    if (pullIndex >= int(size())) throw ArgumentOutOfRange("index", "a cell is missing");
    return (*this)[size_t(pullIndex++)];
}

void DataRow::Fail(std::string_view cell) { throw FormatError("\"" + std::string(cell) + "\" doesn't fit this column"); }

DataTable::DataTable(std::string_view text) {
    int number = 0;
    for (std::string& line : Split(text, '\n')) {
        // Counted before the skip below, so blank lines and comments don't shift the numbers of
        // later rows.
        number++;
        while (line.ends_with('\r')) line.pop_back();
        if (line.empty() || line.starts_with("//")) continue;
        emplace_back(std::string_view(line)).line = number;
    }
}

void ReadTableRow(DataRow& cells, const TableInfo& table, void* row) {
    const auto pull = [&]<class T>(T* cell) { *cell = cells.Pull<T>(); };
    for (const Column& column : table.Columns()) {
        switch (column.about.kind) {
        case CellKind::Int: pull(column.In<int>(row)); break;
        case CellKind::Long: pull(column.In<int64_t>(row)); break;
        case CellKind::Float: pull(column.In<float>(row)); break;
        case CellKind::Bool: pull(column.In<bool>(row)); break;
        case CellKind::Text: pull(column.In<std::string>(row)); break;
        // Written through an int pointer, so an enum column needs int as its underlying type.
        case CellKind::Enum: *column.In<int>(row) = column.about.pullEnum(cells); break;
        case CellKind::Ints: pull(column.In<std::vector<int>>(row)); break;
        case CellKind::Floats: pull(column.In<std::vector<float>>(row)); break;
        }
    }
}
