// Whatever is measured says how far the player has come.
#include "game/online/SDKManager.h"
#include "tests/growth/GrowthTest.h"

using AnalyticsTest = GrowthTest;

// The sender's own PlayerLevel of "none" is heard as 1: the player's real progress replaces a
// parameter of the same name. The expected text also fixes the order of the parameters, capitals
// before small letters.
TEST_F(AnalyticsTest, EachEventTellsHowFarThePlayerIs) {
    const struct Service : Object {} service;
    std::string heard;
    SDKManager::EventSent().Add({&service, [&](const std::string& name, const SDKManager::EventParameters& parameters) {
        heard += name;
        for (const auto& [key, value] : parameters) heard += " " + key + "=" + value;
    }});
    SDKManager::SendEvent("UnlockArea", {{"ID", "2"}, {"PlayerLevel", "none"}});
    EXPECT_EQ(heard, "UnlockArea ID=2 PlayDays=1 PlayTimeMinutes=0 PlayerLevel=1 UnlockedArea=1");
}
