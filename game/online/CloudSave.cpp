/*
 * Judges a user id by decoding it letter by letter and refusing it at the first letter that is not
 * allowed.
 */
#include "game/online/CloudSave.h"

#include "engine/ui/Text.h"

bool BaseCloudSaveHandler::IsValidUserId(std::string_view userId) {
    if (userId.empty()) return false;
    while (!userId.empty()) {
        const char32_t letter = NextLetter(userId);
        // 0x7F is DEL, and 0x80 to 0x9F are the C1 controls.
        const bool isControl = letter < ' ' || (letter >= 0x7F && letter < 0xA0);
        if (isControl || letter == U'\uFFFD' || IsBlank(letter)) return false;
    }
    return true;
}
