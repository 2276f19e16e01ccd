// Looks and texts that belong to no table: currencies, grades, the notice, the colours of the areas.
#pragma once

#include "engine/base/Maths.h"
#include "engine/time/Ease.h"
#include "game/core/GameTypes.h"

#include <array>
#include <map>
#include <string>
#include <vector>

struct CurrencyConfig {
    CurrencyType Type = CurrencyType::Gold;
    std::string Name, Description;
    WeaponGradeType Grade = WeaponGradeType::Common;
    std::string Icon;                                    // pictures; the last two fall back to the first
    std::string ManyIcon, FlyIcon;

    std::string ListTitle() const;
};
DESCRIBE(CurrencyConfig, (), (Type, Name, Description, Grade, Icon, ManyIcon, FlyIcon))

struct AreaAtmosphereColorConfig {
    Colour MainColor;
    Colour OverlayColor{1, 1, 1, 0.05f};
};
DESCRIBE(AreaAtmosphereColorConfig, (), (MainColor, OverlayColor))

struct ResourcesConfig {
    bool NoticeEnabled = false;
    std::string NoticeVersion = "1.0";
    std::string NoticeContent;
    Curve KnockbackHorizontalCurve{{{0, 0, 2, 2}, {1, 1, 0, 0}}};
    Curve KnockbackVerticalCurve{{{0, 0, 0, 0}, {0.5f, 1, 0, 0}, {1, 0, 0, 0}}};
    std::vector<CurrencyConfig> CurrencyConfigs;         // in the order of the currency list on the screen
    std::map<int, std::string> StudyIcon;
    std::vector<AreaAtmosphereColorConfig> MainSceneAreaAtmosphereColors;
    float AreaAtmosphereTransitionDuration = 0.5f;
    Colour CommonGradeColor, FineGradeColor, RareGradeColor, EpicGradeColor, LegendaryGradeColor, MythGradeColor;
    Colour DeathColor{0, 0, 0, 0};

    ResourcesConfig();

    using Version = std::array<int, 4>;
    static Version ParseNoticeVersion(const std::string& value);             // raises InvalidOperation
    bool HasNotice() const;                                                  // raises when the notice is broken

    // What is missing is logged, and answered with an empty text or none.
    const CurrencyConfig* GetCurrencyConfig(CurrencyType type) const;
    std::string GetCurrencyIcon(CurrencyType type) const;
    std::string GetCurrencyManyIcon(CurrencyType type) const;
    std::string GetCurrencyFlyIcon(CurrencyType type) const;
    std::string GetCurrencyName(CurrencyType type) const;                    // at worst the name in code

    Colour GetGradeColor(WeaponGradeType grade) const;
    const AreaAtmosphereColorConfig& GetMainSceneAreaAtmosphereColor(int areaIndex) const;
};
DESCRIBE(ResourcesConfig, (), (NoticeEnabled, NoticeVersion, NoticeContent, KnockbackHorizontalCurve, KnockbackVerticalCurve,
    CurrencyConfigs, StudyIcon, MainSceneAreaAtmosphereColors, AreaAtmosphereTransitionDuration, CommonGradeColor, FineGradeColor,
    RareGradeColor, EpicGradeColor, LegendaryGradeColor, MythGradeColor, DeathColor))
