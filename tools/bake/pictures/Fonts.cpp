/*
 * Makes the game's two fonts out of installed CJK fonts, cut down to the letters that are needed.
 * BakeFonts gathers the letters, stops when they equal the list kept from the last bake, and
 * otherwise builds the fonts folder anew. BakeFont cuts each font twice: first with all its
 * letters, to draw from, then with only those that were not drawn ahead. The two fonts are baked
 * in two processes, and the list is written last, after both have succeeded.
 */
#include "engine/resources/Files.h"
#include "engine/ui/Font.h"
#include "engine/ui/Text.h"
#include "tools/bake/Work.h"
#include "tools/bake/pictures/Pictures.h"

#include <cstdio>
#include <fstream>
#include <functional>
#include <harfbuzz/hb-subset.h>
#include <iconv.h>
#include <set>
#include <sys/wait.h>
#include <unistd.h>
#include <utility>

namespace fs = std::filesystem;

namespace {
void AddLetters(std::string_view text, std::set<char32_t>& letters) {
    // The loop relies on NextLetter taking what it reads off the front of text. Control characters
    // and U+FFFD, the sign for broken text, are left out.
    while (!text.empty())
        if (const char32_t letter = NextLetter(text); letter >= ' ' && letter != U'\uFFFD') letters.insert(letter);
}

// What stands in the game's texts: all that is written in the content, and between quotes in its code.
std::set<char32_t> LettersOfTheGame(const fs::path& content) {
    std::set<char32_t> letters;
    for (char32_t letter = ' '; letter < 0x7F; letter++) letters.insert(letter);
    AddLetters("，。、；：？！（）《》「」『』“”‘’…—·％＋－×÷●★☆→←↑↓", letters);
    // A folder that doesn't exist gives an empty iterator. Files of the listed kinds count whole,
    // so a letter in a code comment is baked too.
    for (const fs::path& folder : {content, content.parent_path() / "game"})
        for (const auto& entry : fs::exists(folder) ? fs::recursive_directory_iterator(folder) : fs::recursive_directory_iterator()) {
            const std::string kind = entry.path().extension();
            if (kind == ".tsv" || kind == ".tree" || kind == ".txt" || kind == ".cpp" || kind == ".h" || kind == ".json")
                AddLetters(ReadAll(entry.path()), letters);
        }
    return letters;
}

// The 6763 characters of everyday Chinese: rows 16 to 87 of the national standard's table, and its signs.
void AddCommonLetters(std::set<char32_t>& letters) {
    const iconv_t converter = iconv_open("UTF-8", "GB2312");
    if (converter == iconv_t(-1)) return;                // then the letters of the game have to do
    // Each byte pair is one cell of the table: B0 A1 gives 啊, three bytes in UTF-8, so room falls
    // from 8 to 5 and 8 - 5 is the length. Cells without a character make iconv fail and are
    // passed over.
    for (int row = 0xA1; row <= 0xF7; row++)
        for (int column = 0xA1; column <= 0xFE; column++) {
            char code[] = {char(row), char(column)}, utf8[8], *from = code, *to = utf8;
            size_t left = sizeof code, room = sizeof utf8;
            if (iconv(converter, &from, &left, &to, &room) != size_t(-1)) AddLetters({utf8, sizeof utf8 - room}, letters);
            // Puts the converter back into its first state, so that a failed cell can't affect the
            // next.
            iconv(converter, nullptr, nullptr, nullptr, nullptr);
        }
    iconv_close(converter);
}

// A smaller font with these letters only, in the file format of the large one.
void CutFont(const fs::path& source, const std::set<char32_t>& letters, const fs::path& file) {
    hb_blob_t* blob = hb_blob_create_from_file_or_fail(source.c_str());
    if (!blob) throw std::runtime_error(source.string() + ": missing; the package fonts-noto-cjk has it");
    hb_face_t* face = nullptr;
    // A .ttc holds several faces. The loop breaks off with the face it wants; the others are
    // destroyed and face is set back to null, so null afterwards means that none fitted.
    for (unsigned i = 0, count = hb_face_count(blob); i < count && !face; i++) {            // the one for simplified Chinese
        face = hb_face_create(blob, i);
        char name[100] = "";
        unsigned length = sizeof name;
        hb_ot_name_get_utf8(face, HB_OT_NAME_ID_FONT_FAMILY, HB_LANGUAGE_INVALID, &length, name);
        const std::string family = name;
        if (family.find("CJK SC") != family.npos && family.find("Mono") == family.npos) break;
        hb_face_destroy(std::exchange(face, nullptr));
    }
    if (!face) throw std::runtime_error(source.string() + ": has no face for simplified Chinese");
    hb_subset_input_t* input = hb_subset_input_create_or_fail();
    for (const char32_t letter : letters) hb_set_add(hb_subset_input_unicode_set(input), letter);
    hb_set_clear(hb_subset_input_set(input, HB_SUBSET_SETS_LAYOUT_FEATURE_TAG));             // texts are set letter by letter
    hb_subset_input_set_flags(input, HB_SUBSET_FLAGS_NO_HINTING);
    hb_face_t* cut = hb_subset_or_fail(face, input);
    if (!cut) throw std::runtime_error(source.string() + ": can't be cut");
    hb_blob_t* result = hb_face_reference_blob(cut);
    unsigned size = 0;
    // The data belongs to result, so it is written out before that blob is destroyed.
    const char* data = hb_blob_get_data(result, &size);
    std::ofstream out(file, std::ios::binary);
    out.write(data, size);
    if (!out.flush()) throw std::runtime_error(file.string() + ": can't be written");
    hb_blob_destroy(result);
    hb_face_destroy(cut);
    hb_subset_input_destroy(input);
    hb_face_destroy(face);
    hb_blob_destroy(blob);
}

// The font is loaded as "fonts/NAME.otf", so Files must already point at the folder above, and the
// first cut must lie there. The second cut replaces it once the glyphs are written. For bold, the
// common letters that the game's texts don't use remain; for regular, all and drawn are the same
// set, so none remain.
void BakeFont(const std::string& name, const fs::path& source, const std::set<char32_t>& all, const std::set<char32_t>& drawn,
    const fs::path& folder) {
    const fs::path file = folder / (name + ".otf");
    CutFont(source, all, file);
    const auto font = FontAsset::CreateDynamic(SourceFont::Load("fonts/" + name + ".otf"), 48, 9, "distance", 2048, 4096, true);
    for (const char32_t letter : drawn) font->Find(letter);
    font->Write(folder, name);
    std::set<char32_t> others;                           // the game draws only these itself
    std::set_difference(all.begin(), all.end(), drawn.begin(), drawn.end(), std::inserter(others, others.end()));
    CutFont(source, others, file);
}

// Drawing a font takes seconds, and the font library may not be used by two threads.
void InTwoProcesses(const std::function<void()>& first, const std::function<void()>& second) {
    // When fork fails, child is -1: first still runs, then the test at the end raises the error.
    const pid_t child = fork();
    if (child == 0) {
        try { second(); }
        catch (const std::exception& error) {
            std::fprintf(stderr, "%s\n", error.what());
            _exit(1);
        }
        // _exit drops the child's copy of the output buffer; a normal exit could print "  fonts" a
        // second time.
        _exit(0);
    }
    first();
    int result = 0;
    // result also differs from 0 when a signal ended the child.
    if (child < 0 || waitpid(child, &result, 0) != child || result != 0) throw std::runtime_error("a font couldn't be baked");
}
}

void BakeFonts(const fs::path& content, const fs::path& out) {
    const std::set<char32_t> letters = LettersOfTheGame(content);
    std::set<char32_t> all = letters;
    AddCommonLetters(all);
    std::string list = "3";    // raise it when the same letters give other fonts; most changes bring no new letter
    // A set is ordered, so the same letters give the same list wherever they were found.
    for (const char32_t letter : letters) list += ToUtf8(letter);
    const fs::path folder = out / "fonts", known = out / ".baked" / "letters";
    // The second test bakes again when the fonts were deleted but the list was kept.
    if (ReadAll(known) == list && fs::exists(folder / "regular.glyphs")) return;
    std::puts("  fonts");
    fs::remove_all(folder);
    fs::create_directories(folder);
    fs::create_directories(known.parent_path());
    Files::SetRoot(out);
    const fs::path installed = "/usr/share/fonts/opentype/noto";
    InTwoProcesses([&] { BakeFont("bold", installed / "NotoSansCJK-Bold.ttc", all, letters, folder); },
                   [&] { BakeFont("regular", installed / "NotoSerifCJK-Regular.ttc", letters, letters, folder); });
    std::ofstream(known, std::ios::binary) << list;
}
