/*
 * Shows a message while something runs and closes at a deadline in real time, by the number of the
 * wait, or no more once a restart is required. Each ShowWaiting takes a new number and replaces
 * the wait before it. EndWaiting closes the panel only if it still carries that number, so a late
 * answer can't end somebody else's wait.
 */
#include "game/screens/online/WaitPanel.h"

#include "engine/time/Time.h"
#include "engine/ui/Graphics.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(WaitPanel)

constexpr int AboveTheTutorial = 995;                    // whose hand would ask for taps that nothing takes

void WaitPanel::Init() {
    BasePanel::Init();
    _info = At<Label>("Root/Node/Text (Label)");
    ShowWaiting(_info->Text(), 10, {});
}

int WaitPanel::ShowWaiting(const std::string& message, double timeoutSeconds, Callback<> onTimeout) {
    if (_restartRequired) return 0;
    // Written as "not greater than 0" so that NaN is refused too.
    if (!(timeoutSeconds > 0) || !std::isfinite(timeoutSeconds)) throw ArgumentOutOfRange("timeoutSeconds", "等待兜底时间必须为有限正数。");
    _info->SetText(message);
    _onTimeout = std::move(onTimeout);
    _timeoutAt = Time::RealNow() + timeoutSeconds;
    _isWaiting = true;
    return wait = ++lastWait;
}

void WaitPanel::EndWaiting(int ended) {
    WaitPanel* const panel = UIRoot::Get<WaitPanel>();
    if (panel && panel->wait == ended) panel->CloseBtnCB();
}

void WaitPanel::ShowRestartRequired(const std::string& message) {
    _onTimeout = {};
    _isWaiting = false;
    _restartRequired = true;
    _info->SetText(message);
    SetCurrentSortLayer(AboveTheTutorial);
}

void WaitPanel::OnFrame() {
    if (!_isWaiting || Time::RealNow() < _timeoutAt) return;
    // Copied first, because Close empties _onTimeout.
    const Callback<> onTimeout = _onTimeout;
    CloseBtnCB();
    onTimeout();
}

void WaitPanel::CloseBtnCB() {
    if (!_restartRequired && UIRoot::Get<WaitPanel>() == this) BasePanel::CloseBtnCB();
}

void WaitPanel::Close() {
    _isWaiting = false;
    _onTimeout = {};
    BasePanel::Close();
}
