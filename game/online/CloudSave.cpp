#include "game/online/CloudSave.h"

bool BaseCloudSaveHandler::IsValidUserId(std::string_view userId) {
    const auto isControl = [](char c) { return (c >= 0 && c < ' ') || c == 0x7F; };
    return !userId.empty() && userId.front() != ' ' && userId.back() != ' ' && std::ranges::none_of(userId, isControl);
}
