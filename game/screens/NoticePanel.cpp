/*
 * Puts the configured notice on show and then acknowledges it.
 */
#include "game/screens/NoticePanel.h"

#include "engine/ui/Controls.h"
#include "game/core/DataContral.h"
#include "game/core/ResourcesConfig.h"
#include "game/core/models/GameModel.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(NoticePanel)

void NoticePanel::Show() {
    const ResourcesConfig& config = DataContral::Config();
    // Checked before anything else, so without a notice nothing is shown or acknowledged.
    if (!config.HasNotice()) throw InvalidOperation("本版本未启用公告，不能打开公告界面。");
    At<Label>("Root/Info").SetText(config.NoticeContent);
    BasePanel::Show();
    // Comes last, so an exception while showing leaves the notice unacknowledged.
    DataContral::Game->AcknowledgeNotice();
}

