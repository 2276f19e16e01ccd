// A view onto something larger: follows the finger, runs on by itself, and comes back when it was pulled too far.
#include "engine/time/Time.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Screen.h"

COMPONENT_TYPE(Scroll)

Scroll::Reach Scroll::Measure() const {
    const Node* view = content ? content->Parent() : nullptr;
    if (!view || !view->GetRect() || !content->GetRect()) return {};
    const Rect2 seen = view->GetRect()->Area(), all = content->GetRect()->Area();
    const Vec3 at = content->LocalPosition(), size = content->LocalScale();
    return {{all.w * size.x - seen.w, all.h * size.y - seen.h},
            {seen.x - (at.x + all.x * size.x), at.y + (all.y + all.h) * size.y - (seen.y + seen.h)}};
}

void Scroll::MoveBy(Vec2 units) {
    if (units == Vec2{}) return;
    Rect& rect = *content->GetRect();
    rect.SetAnchoredPosition(rect.AnchoredPosition() + units);
}

Vec2 Scroll::NormalisedPosition() const {
    const Reach reach = Measure();
    return {reach.room.x > 0 ? reach.hidden.x / reach.room.x : 0, reach.room.y > 0 ? 1 - reach.hidden.y / reach.room.y : 1};
}

void Scroll::SetNormalisedPosition(Vec2 position) {
    if (!content) return;
    const Reach reach = Measure();
    StopMoving();
    MoveBy({across ? reach.hidden.x - Clamp01(position.x) * std::max(0.f, reach.room.x) : 0,
            down ? (1 - Clamp01(position.y)) * std::max(0.f, reach.room.y) - reach.hidden.y : 0});
}

void Scroll::StopMoving() { velocity = recent = {}; }

// Beyond an edge it follows the finger more and more slowly.
static float Resisted(float hidden, float room, float step) {
    const float beyond = std::max({0.f, -hidden, hidden - std::max(0.f, room)});
    const bool isOutwards = hidden < 0 ? step < 0 : step > 0;
    return beyond > 0 && isOutwards ? step / (1 + beyond / 90) : step;
}

void Scroll::Drag(Vec2 pixels) {
    if (!content) return;
    const Vec2 units = pixels / Screen::UnitScale();
    const Reach reach = Measure();
    const Vec2 step{across ? -Resisted(reach.hidden.x, reach.room.x, -units.x) : 0,
                    down ? Resisted(reach.hidden.y, reach.room.y, units.y) : 0};
    MoveBy(step);
    recent += step;
}

// How far it has to go back to where nothing but the content shows.
static float Back(float hidden, float room) { return hidden < 0 ? -hidden : std::min(0.f, std::max(0.f, room) - hidden); }

// When the window changes its shape, what was shown at one end still is.
void Scroll::KeepPlace() {
    const Vec2 now = GetNode().GetRect()->Size(), before = std::exchange(view, now);
    if (before != now && before != Vec2{}) SetNormalisedPosition(place);
    place = NormalisedPosition();
}

void Scroll::OnFrame() {
    const float seconds = Time::RealDelta();
    if (!content || seconds <= 0) return;
    KeepPlace();
    if (isDragged) {
        velocity = Lerp(velocity, recent / seconds, Clamp01(seconds * 20));
        recent = {};
        return;
    }
    const Reach reach = Measure();
    const Vec2 back{across ? -Back(reach.hidden.x, reach.room.x) : 0, down ? Back(reach.hidden.y, reach.room.y) : 0};
    if (back == Vec2{} && velocity == Vec2{}) return;
    velocity = velocity * std::pow(0.12f, seconds);
    if (velocity.Length() < 12) velocity = {};
    const auto step = [&](float pull, float speed) {     // pulled back at once, whatever speed it had
        if (pull == 0) return speed * seconds;
        return std::abs(pull) < 0.5f ? pull : pull * (1 - std::exp(-14 * seconds));
    };
    MoveBy({step(back.x, velocity.x), step(back.y, velocity.y)});
    if (back.x != 0) velocity.x = 0;
    if (back.y != 0) velocity.y = 0;
}
