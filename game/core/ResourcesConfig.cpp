/*
 * Answers questions about configured currencies, grades, area colours and the notice. Currency
 * look-ups go through GetCurrencyConfig and treat gaps mildly: they log an error or fall back to
 * another value, so the caller can go on. The notice, the grades and the areas are strict and
 * throw.
 */
#include "game/core/ResourcesConfig.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"

#include <charconv>

// Takes parts from 0 to 255 and scales them to 0 to 1, fully opaque: 200 becomes about 0.78.
static Colour Rgb(int r, int g, int b) { return {float(r) / 255, float(g) / 255, float(b) / 255, 1}; }

// A number without a name in the enum is written as the number, so the result is not empty.
static std::string NameOf(CurrencyType type) {
    const std::string_view name = EnumName(type);
    return name.empty() ? std::to_string(int(type)) : std::string(name);
}

static void LogCurrency(CurrencyType type, const std::string& what, const std::string& rest) {
    Log::Error(fmt::format("ResourcesConfig {0}{1} {2}{3}", what, int(type), NameOf(type), rest));
}

ResourcesConfig::ResourcesConfig()
    : CommonGradeColor(Rgb(200, 200, 200)), FineGradeColor(Rgb(133, 212, 191)), RareGradeColor(Rgb(139, 173, 212)),
      EpicGradeColor(Rgb(164, 142, 213)), LegendaryGradeColor(Rgb(211, 164, 119)), MythGradeColor(Rgb(213, 110, 110)) {}

std::string CurrencyConfig::ListTitle() const { return Name.empty() ? NameOf(Type) : NameOf(Type) + " - " + Name; }

// Groups that are not given stay 0, so 1.0 and 1.0.0 come out equal.
ResourcesConfig::Version ResourcesConfig::ParseNoticeVersion(const std::string& value) {
    Version version{};
    const char* at = value.data();
    const char* const end = at + value.size();
    size_t groups = 0;
    // The test for a digit also keeps out a minus sign, which from_chars would accept.
    while (groups < version.size() && at != end && *at >= '0' && *at <= '9') {
        const auto [next, error] = std::from_chars(at, end, version[groups]);
        // A group too large for its type ends up here and is refused.
        if (error != std::errc{}) break;
        groups++;
        // The one way to succeed: the text ends right after a digit and has at least two groups.
        // "1", "1.0." and "1.0a" all reach the throw.
        if (next == end && groups >= 2) return version;
        if (next == end || *next != '.') break;
        at = next + 1;
    }
    throw InvalidOperation("公告版本号必须为 2～4 段非负整数，例如 1.0、2.0.1；每段不能超过 2147483647：" + value);
}

bool ResourcesConfig::HasNotice() const {
    // While the notice is off, its version and text are not checked and may be unfinished.
    if (!NoticeEnabled) return false;
    // Called for its exception; the parsed version is not needed here.
    ParseNoticeVersion(NoticeVersion);
    if (NoticeContent.find_first_not_of(" \t\r\n") == std::string::npos) throw InvalidOperation("ResourcesConfig 启用公告时，正文不能为空。");
    return true;
}

// The first entry of a type wins. The pointer leads into CurrencyConfigs and holds as long as that
// list is unchanged; null has already been logged.
const CurrencyConfig* ResourcesConfig::GetCurrencyConfig(CurrencyType type) const {
    for (const CurrencyConfig& config : CurrencyConfigs) if (config.Type == type) return &config;
    LogCurrency(type, "缺少货币配置: ", "");
    return nullptr;
}

std::string ResourcesConfig::GetCurrencyIcon(CurrencyType type) const {
    const CurrencyConfig* config = GetCurrencyConfig(type);
    // A missing entry was logged by the look-up, so just the empty icon is reported here.
    if (config && config->Icon.empty()) LogCurrency(type, "货币 ", " 缺少普通图标配置。");
    return config ? config->Icon : "";
}

// Without an icon of its own it quietly uses the normal one, and an empty text if the currency has
// no entry.
std::string ResourcesConfig::GetCurrencyManyIcon(CurrencyType type) const {
    const CurrencyConfig* config = GetCurrencyConfig(type);
    return !config ? "" : config->ManyIcon.empty() ? config->Icon : config->ManyIcon;
}

std::string ResourcesConfig::GetCurrencyFlyIcon(CurrencyType type) const {
    const CurrencyConfig* config = GetCurrencyConfig(type);
    return !config ? "" : config->FlyIcon.empty() ? config->Icon : config->FlyIcon;
}

// Gives something to show in every case: the configured name, or else the enum's name or number.
std::string ResourcesConfig::GetCurrencyName(CurrencyType type) const {
    const CurrencyConfig* config = GetCurrencyConfig(type);
    if (config && !config->Name.empty()) return config->Name;
    if (config) LogCurrency(type, "货币 ", " 缺少显示名称配置。");
    return NameOf(type);
}

Colour ResourcesConfig::GetGradeColor(WeaponGradeType grade) const {
    switch (grade) {
    case WeaponGradeType::Common: return CommonGradeColor;
    case WeaponGradeType::Fine: return FineGradeColor;
    case WeaponGradeType::Rare: return RareGradeColor;
    case WeaponGradeType::Epic: return EpicGradeColor;
    case WeaponGradeType::Legendary: return LegendaryGradeColor;
    case WeaponGradeType::Myth: return MythGradeColor;
    }
    // Reached by numbers outside the enum, such as one cast from a wrong table entry.
    throw ArgumentOutOfRange("grade", "ResourcesConfig 不支持的品质类型。");
}

// There is no fallback to a neighbouring area: with three colours, index 3 throws. The reference
// leads into the list and holds while that is unchanged.
const AreaAtmosphereColorConfig& ResourcesConfig::GetMainSceneAreaAtmosphereColor(int areaIndex) const {
    if (MainSceneAreaAtmosphereColors.empty()) throw InvalidOperation("ResourcesConfig 未配置主场景区域氛围颜色。");
    if (areaIndex < 0 || size_t(areaIndex) >= MainSceneAreaAtmosphereColors.size())
        throw ArgumentOutOfRange("areaIndex", "ResourcesConfig 缺少对应区域的氛围颜色。");
    return MainSceneAreaAtmosphereColors[size_t(areaIndex)];
}
