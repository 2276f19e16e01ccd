/*
 * Turns all the tables into one string of bytes and back, in the wire format of Protocol Buffers.
 * The whole file is one message in which a field number stands for a table and each value is a
 * row; a row is again a message, in which a field number stands for a column. Both directions walk
 * AllTables() and its columns, so the place of a table or column, plus one, is its number in the
 * file. Reading throws at the first thing that makes no sense, but passes over fields with numbers
 * it doesn't know.
 */
#include "game/core/tables/TableFile.h"

#include "engine/base/Errors.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/core/tables/TableList.h"

#include <bit>
#include <cstring>

// Floats are copied between memory and the file as they lie, and the format wants the lowest byte
// first.
static_assert(std::endian::native == std::endian::little);

namespace {
enum Wire { Varint = 0, Fixed64 = 1, Length = 2, Fixed32 = 5 };

[[noreturn]] void Fail(const char* what) { throw FormatError(std::string("配置表文件损坏：") + what); }

// Keeps a view of what is still unread and moves its start forward. Nothing is copied, so the
// bytes must outlive the reader and every piece taken from it.
class Reader {
public:
    explicit Reader(std::string_view bytes) : rest(bytes) {}
    bool IsAtEnd() const { return rest.empty(); }

    uint64_t Number() {
        uint64_t number = 0;
        // Each byte gives 7 bits, lowest first, and its top bit says that more follow: AC 02 is 44
        // + (2 << 7) = 300. Ten bytes suffice for 64 bits; a tenth that still asks for more is an
        // error.
        for (int shift = 0; shift < 70; shift += 7) {
            const uint8_t byte = uint8_t(Take(1)[0]);
            if (shift < 64) number |= uint64_t(byte & 127) << shift;
            if (byte < 128) return number;
        }
        Fail("a number without end");
    }
    std::string_view Take(uint64_t size) {
        // A broken length may be far greater than what is left, and substr alone would quietly
        // give a shorter piece.
        if (size > rest.size()) Fail("it ends too early");
        const std::string_view taken = rest.substr(0, size);
        rest.remove_prefix(size);
        return taken;
    }
    // The wire type alone tells how long a value is, so a field can be passed over without knowing
    // its meaning.
    void Skip(int wire) {
        switch (wire) {
        case Varint: Number(); return;
        case Fixed64: Take(8); return;
        case Length: Take(Number()); return;
        case Fixed32: Take(4); return;
        default: Fail("an unknown kind of field");
        }
    }

private:
    std::string_view rest;
};

int WireOf(CellKind kind) {
    if (kind == CellKind::Float || kind == CellKind::Floats) return Fixed32;
    return kind == CellKind::Text ? Length : Varint;
}

float ReadFloat(Reader& from) {
    float number;
    std::memcpy(&number, from.Take(4).data(), 4);
    return number;
}

// A negative int is written widened to 64 bits and takes ten bytes; cutting off the upper half
// gives it back.
int ReadInt(Reader& from) { return int(int64_t(from.Number())); }

// A list comes in single numbers, in one packed piece, or in both.
template <class T>
void ReadList(Reader& from, int wire, int single, T (*readOne)(Reader&), std::vector<T>& list) {
    if (wire == single) return list.push_back(readOne(from));
    if (wire != Length) Fail("a field of the wrong kind");
    // The length of a packed piece counts bytes, not elements, so it is read until nothing is
    // left.
    Reader packed(from.Take(from.Number()));
    while (!packed.IsAtEnd()) list.push_back(readOne(packed));
}

// A single value that comes twice keeps the last one, while the elements of a list add up.
void ReadCell(Reader& from, int wire, const Column& column, void* row) {
    const CellKind kind = column.about.kind;
    if (kind == CellKind::Ints) return ReadList(from, wire, Varint, ReadInt, *column.In<std::vector<int>>(row));
    if (kind == CellKind::Floats) return ReadList(from, wire, Fixed32, ReadFloat, *column.In<std::vector<float>>(row));
    if (wire != WireOf(kind)) Fail("a field of the wrong kind");
    if (kind == CellKind::Float) *column.In<float>(row) = ReadFloat(from);
    else if (kind == CellKind::Text) *column.In<std::string>(row) = from.Take(from.Number());
    else if (kind == CellKind::Bool) *column.In<bool>(row) = from.Number() != 0;
    else if (kind == CellKind::Long) *column.In<int64_t>(row) = int64_t(from.Number());
    else *column.In<int>(row) = ReadInt(from);
}

// Calls `read(index, wire)` for every field whose number is known.
template <class Read>
void ReadMessage(Reader& from, size_t known, Read read) {
    while (!from.IsAtEnd()) {
        // The lowest three bits are the wire type: tag 26 is field 3 with type 2, and `read` gets
        // index 2. It must consume the value, or the next tag would be read from the middle of it.
        const uint64_t tag = from.Number(), number = tag >> 3;
        if (number == 0) Fail("a field without a number");
        if (number <= known) read(size_t(number - 1), int(tag & 7));
        else from.Skip(int(tag & 7));
    }
}

void WriteNumber(std::string& out, uint64_t number) {
    for (; number > 127; number >>= 7) out += char(number | 128);
    out += char(number);
}

void WriteTag(std::string& out, size_t index, int wire) { WriteNumber(out, uint64_t(index + 1) << 3 | uint64_t(wire)); }

void WriteText(std::string& out, size_t index, std::string_view text) {
    WriteTag(out, index, Length);
    WriteNumber(out, text.size());
    out += text;
}

void WriteFloat(std::string& out, size_t index, float number) {
    WriteTag(out, index, Fixed32);
    out.append(reinterpret_cast<const char*>(&number), 4);
}

void WriteWhole(std::string& out, size_t index, int64_t number) {
    WriteTag(out, index, Varint);
    WriteNumber(out, uint64_t(number));
}

// What is 0 or empty isn't written.
void WriteCell(std::string& out, size_t index, const Column& column, const void* row) {
    // A cell left out keeps what AddRow() put there when the file is read, so rows must start with
    // 0 or empty in each field.
    const auto whole = [&](int64_t number) { if (number != 0) WriteWhole(out, index, number); };
    switch (column.about.kind) {
    case CellKind::Int: case CellKind::Enum: return whole(*column.In<int>(row));
    case CellKind::Long: return whole(*column.In<int64_t>(row));
    case CellKind::Bool: return whole(*column.In<bool>(row));
    case CellKind::Float: if (const float number = *column.In<float>(row); number != 0) WriteFloat(out, index, number); return;
    case CellKind::Text: if (const auto& text = *column.In<std::string>(row); !text.empty()) WriteText(out, index, text); return;
    // Zeros in a list are written too, as leaving one out would shift those behind it.
    case CellKind::Ints: for (const int number : *column.In<std::vector<int>>(row)) WriteWhole(out, index, number); return;
    case CellKind::Floats: for (const float number : *column.In<std::vector<float>>(row)) WriteFloat(out, index, number); return;
    }
}
}

GameConfigurations TableFile::Read(std::string_view bytes) {
    GameConfigurations tables;
    Reader file(bytes);
    ReadMessage(file, AllTables().size(), [&](size_t number, int wire) {
        if (wire != Length) Fail("a row of the wrong kind");
        const TableInfo& table = AllTables()[number];
        // The pointer holds while the cells are read, because no other row is added before they
        // are done.
        void* const row = table.AddRow(tables);
        Reader cells(file.Take(file.Number()));
        ReadMessage(cells, table.Columns().size(), [&](size_t column, int wire) { ReadCell(cells, wire, table.Columns()[column], row); });
    });
    return tables;
}

std::string TableFile::Write(const GameConfigurations& tables) {
    std::string out, row;
    for (size_t number = 0; number < AllTables().size(); number++) {
        const TableInfo& table = AllTables()[number];
        for (size_t i = 0; i < table.Count(tables); i++) {
            row.clear();
            for (size_t column = 0; column < table.Columns().size(); column++)
                WriteCell(row, column, table.Columns()[column], table.Row(tables, i));
            // A row with nothing but zeros is still written, with length 0, so the rows behind it
            // keep their index.
            WriteText(out, number, row);
        }
    }
    return out;
}
