/*
 * Opens, shows and takes away the panels of the UI, with one manner for popups and another for
 * pages that slide up from below. Init prepares a panel. Destroy first stops its touches, then
 * runs Close, which may save, and removes the node, for the two special kinds only after a closing
 * tween. Showing, hiding, enabling and disabling each have UIRoot work out the player's pause
 * again.
 */
#include "game/ui/BasePanel.h"

#include "engine/animation/Animation.h"
#include "engine/time/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "game/actors/MainPlayer.h"
#include "game/core/DataContral.h"
#include "game/screens/hud/MainPanel.h"
#include "game/ui/FeatureEntry.h"
#include "game/ui/UIRoot.h"
#include "game/world/FreeControl.h"

COMPONENT_TYPE(BasePanel)
COMPONENT_TYPE(PopUpPanel)
COMPONENT_TYPE(BottomPanel)

void BasePanel::SetCurrentSortLayer(int layer) {
    currentSortLayer = layer;
    if (Canvas* canvas = GetNode().Get<Canvas>()) canvas->order = layer;
}

void BasePanel::Init() {
    FeatureEntry::InitializeIn(GetNode());
    // One sheet anywhere below is enough, and the flag is never taken back here.
    GetNode().ForEachBelow([this](Node& each) { hasSheet |= each.GetRect() && each.GetRect()->IsSheet(); });
}

bool BasePanel::HasEnterAnimation() const {
    const AnimationPlayer* player = GetNode().Get<AnimationPlayer>();
    return player && !player->playOnStart.empty();
}

void BasePanel::PlayEnterAnimation() {
    if (!HasEnterAnimation()) return;
    AnimationPlayer& player = GetNode().Need<AnimationPlayer>();
    // Set back to the first frame, so a clip that already ran starts over.
    if (ClipState* state = player.Play(player.playOnStart)) state->SetTime(0);
}

void BasePanel::CloseBtnCB() { UIRoot::Close(*this); }

void BasePanel::Close() { if (IsSave) DataContral::SaveData(); }

void BasePanel::Destroy() {
    StopTouches();
    Close();
    ::Destroy(GetNode());
}

void BasePanel::Hide() {
    GetNode().SetActive(false);
    UIRoot::RefreshPlayerPauseState();
}

void BasePanel::Show() {
    GetNode().SetActive(true);
    UIRoot::RefreshPlayerPauseState();
}

void BasePanel::OnEnable() { UIRoot::RefreshPlayerPauseState(); }
void BasePanel::OnDisable() { UIRoot::RefreshPlayerPauseState(); }

// Nothing on it answers any more, but its background still keeps taps from what lies below. Its buttons keep their colours:
// they would flash grey if they were disabled.
void BasePanel::StopTouches() {
    for (int i = 0; i < GetNode().ChildCount(); i++) {
        Node& part = GetNode().Child(i);
        // Only direct children are visited, as a group also covers what lies beneath it. The
        // background gets no group and just loses its listeners.
        if (part.name != "BackGround") part.GetOrAdd<CanvasGroup>().blocksTouches = false;
        else if (Button* button = part.Get<Button>()) button->onClick.Clear();
    }
}

// ---------------------------------------------------------------------------------------------------- popups

void PopUpPanel::Init() {
    BasePanel::Init();
    if (FreeControl* scene = FreeControl::Inst()) {
        // Input held while the popup opens is dropped, so the hero doesn't carry on with it.
        if (scene->Joystick) scene->Joystick->Reset();
        if (scene->Player) scene->Player->ResetInput();
    }
    Image& background = GetNode().Get("BackGround").Need<Image>();
    // Takes the designed opacity and leaves 0 in its place: a background of 0.7 starts clear and
    // fades back to 0.7.
    const float alpha = std::exchange(background.colour.a, 0.f);
    Tweens::Fade(background.GetNode(), alpha, 0.5f).SetEase(Ease::Linear).SetRealTime();
    if (!HasEnterAnimation()) Tweens::PunchScale(GetNode().Get("Root"), {0.1f, 0.1f, 0.1f}, 0.6f, 6, 1).SetRealTime();
}

void PopUpPanel::Destroy() {
    StopTouches();
    Close();
    Node& content = GetNode().Get("Root");
    // A punch from Init may still be running and would pull at the same scale as the shrinking
    // below.
    Tweens::StopAll(content);
    const Ref<Node> self = GetNode();
    GetNode().GetOrAdd<CanvasGroup>();
    Tweens::Fade(GetNode(), 0, 0.25f).SetEase(Ease::InQuad).SetRealTime();
    // Fade and shrink both last a quarter second, and the end of the shrink removes the node. The
    // Ref is checked because the node may be gone by then.
    Tweens::Scale(content, 0.5f, 0.25f).SetEase(Ease::InBack).SetRealTime().OnComplete({this, [self] { if (self) ::Destroy(*self); }});
}

// ---------------------------------------------------------------------------------------------------- pages from below

float BottomPanel::HiddenY() const { return -ShowScale() * UIRoot::Inst()->Root()->GetRect()->Size().y; }

void BottomPanel::Init() {
    BasePanel::Init();
    BackGroundBtn = GetNode().Get("BackGround").Need<Button>();
    BackGroundBtn->onClick.Add(Bind<&BottomPanel::BackGroundBtnCB>(this));
    // One layer above the main panel, which must therefore exist already.
    SetCurrentSortLayer(UIRoot::MainPanel->GetCurrentSortLayer() + 1);
}

void BottomPanel::Close() {
    BasePanel::Close();
    // StopTouches clears this too on the way through Destroy; here it also holds for a Close by
    // itself.
    BackGroundBtn->onClick.Clear();
}

void BottomPanel::Show() {
    BasePanel::Show();
    const Vec3 place = GetNode().LocalPosition();
    // Starts below the screen and slides up to local height 0: with a ShowScale of 1 and a root
    // 1000 high it starts at -1000. Sideways place and depth stay.
    GetNode().SetLocalPosition({place.x, HiddenY(), place.z});
    Tweens::LocalMoveAxis(GetNode(), 1, 0, 0.25f);
}

void BottomPanel::Destroy() {
    StopTouches();
    Close();
    // Ends a slide from Show that is still under way, or two tweens would set the same height.
    Tweens::StopAll(GetNode());
    const Ref<Node> self = GetNode();
    Tweens::LocalMoveAxis(GetNode(), 1, HiddenY(), 0.25f).OnComplete({this, [self] { if (self) ::Destroy(*self); }});
}
