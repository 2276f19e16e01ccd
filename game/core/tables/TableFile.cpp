#include "game/core/tables/TableFile.h"

#include "engine/base/Errors.h"
#include "game/core/tables/GameConfigurations.h"

#include <bit>
#include <cstring>

static_assert(std::endian::native == std::endian::little);

namespace {
enum Wire { Varint = 0, Fixed64 = 1, Length = 2, Fixed32 = 5 };

[[noreturn]] void Fail(const char* what) { throw FormatError(std::string("配置表文件损坏：") + what); }

class Reader {
public:
    explicit Reader(std::string_view bytes) : rest(bytes) {}
    bool IsAtEnd() const { return rest.empty(); }

    uint64_t Number() {
        uint64_t number = 0;
        for (int shift = 0; shift < 70; shift += 7) {
            const uint8_t byte = uint8_t(Take(1)[0]);
            if (shift < 64) number |= uint64_t(byte & 127) << shift;
            if (byte < 128) return number;
        }
        Fail("a number without end");
    }
    std::string_view Take(uint64_t size) {
        if (size > rest.size()) Fail("it ends too early");
        const std::string_view taken = rest.substr(0, size);
        rest.remove_prefix(size);
        return taken;
    }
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

template <class T> constexpr int WireOf = std::is_floating_point_v<T> ? Fixed32 : std::is_same_v<T, std::string> ? Length : Varint;

template <class T>
void ReadPlain(Reader& from, T& out) {
    if constexpr (std::is_same_v<T, float>) std::memcpy(&out, from.Take(4).data(), 4);
    else if constexpr (std::is_same_v<T, std::string>) out = from.Take(from.Number());
    else if constexpr (std::is_same_v<T, bool>) out = from.Number() != 0;
    else out = T(int64_t(from.Number()));
}

template <Described Row> void ReadRow(std::string_view bytes, Row& row);

template <class T>
void ReadField(Reader& from, int wire, T& out) {
    if (wire != WireOf<T>) Fail("a field of the wrong kind");
    ReadPlain(from, out);
}

template <class T>
void ReadField(Reader& from, int wire, std::vector<T>& out) {
    if constexpr (Described<T>) {
        if (wire != Length) Fail("a row of the wrong kind");
        ReadRow(from.Take(from.Number()), out.emplace_back());
    } else if (wire == Length) {                         // all numbers in one piece
        Reader packed(from.Take(from.Number()));
        while (!packed.IsAtEnd()) ReadPlain(packed, out.emplace_back());
    } else {
        ReadField(from, wire, out.emplace_back());
    }
}

template <Described Row>
void ReadRow(std::string_view bytes, Row& row) {
    using ReadOne = void (*)(Reader&, int, Row&);
    static const std::vector<ReadOne> fields = [] {
        std::vector<ReadOne> list;
        boost::mp11::mp_for_each<boost::describe::describe_members<Row, boost::describe::mod_public>>([&]<class Member>(Member) {
            list.push_back([](Reader& from, int wire, Row& to) { ReadField(from, wire, to.*Member::pointer); });
        });
        return list;
    }();
    Reader from(bytes);
    while (!from.IsAtEnd()) {
        const uint64_t tag = from.Number();
        const uint64_t number = tag >> 3;
        if (number == 0) Fail("a field without a number");
        if (number <= fields.size()) fields[number - 1](from, int(tag & 7), row);
        else from.Skip(int(tag & 7));
    }
}

void WriteNumber(std::string& out, uint64_t number) {
    for (; number > 127; number >>= 7) out += char(number | 128);
    out += char(number);
}

template <Described Row> std::string RowBytes(const Row& row);

template <class T>
void WriteField(std::string& out, int number, const T& value) {
    if constexpr (Described<T>) {
        const std::string bytes = RowBytes(value);
        WriteNumber(out, uint64_t(number) << 3 | Length);
        WriteNumber(out, bytes.size());
        out += bytes;
    } else {
        WriteNumber(out, uint64_t(number) << 3 | WireOf<T>);
        if constexpr (std::is_same_v<T, float>) out.append(reinterpret_cast<const char*>(&value), 4);
        else if constexpr (std::is_same_v<T, std::string>) WriteNumber(out, value.size()), out += value;
        else WriteNumber(out, uint64_t(int64_t(value)));
    }
}

template <Described Row>
std::string RowBytes(const Row& row) {
    std::string out;
    int number = 0;
    ForEachField(row, [&]<class T>(std::string_view, const T& field) {
        number++;
        if constexpr (requires { typename T::value_type; } && !std::is_same_v<T, std::string>) {
            for (const auto& entry : field) WriteField(out, number, entry);
        } else if (field != T{}) {
            WriteField(out, number, field);
        }
    });
    return out;
}
}

GameConfigurations TableFile::Read(std::string_view bytes) {
    GameConfigurations tables;
    ReadRow(bytes, tables);
    return tables;
}

std::string TableFile::Write(const GameConfigurations& tables) { return RowBytes(tables); }
