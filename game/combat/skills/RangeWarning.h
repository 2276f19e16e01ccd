// A red area on the ground that fills up: when it is full, the blow falls. It goes by itself.
#pragma once

#include "engine/object/Callback.h"
#include "engine/render/Renderer.h"

class RangeWarning : public Component {
    COMPONENT(RangeWarning, Component)
public:
    static constexpr float DefaultYOffset = 0.02f;       // above the ground, or it would flicker

    // None for an area without a size, or without time to be seen.
    static RangeWarning* CreateCircle(Vec3 center, float radius, float duration, float yOffset = DefaultYOffset);
    static RangeWarning* CreateSector(Vec3 center, Vec3 forward, float radius, float angle, float duration, float yOffset = DefaultYOffset);
    static RangeWarning* CreateRectangle(Vec3 start, Vec3 end, float width, float duration, float yOffset = DefaultYOffset);

    Listeners<RangeWarning&> OnCompleted{"RangeWarning.OnCompleted"};        // full, or stopped

    void Stop();
    void ResetProgress() { ShowProgress(0); }
    void StartProgress();
    float Progress() const { return progress; }
    void WaitWhenFull() { waitsWhenFull = true; }        // until it is stopped: what falls may be a frame late
    bool IsRunning() const { return isRunning; }

    void OnFrame() override;

private:
    enum class ShapeMode { Radial, Linear };             // as the material's _Mode
    static RangeWarning& Create(
        const char* name, Vec3 position, Quat rotation, std::shared_ptr<MeshData> mesh, ShapeMode mode, float size, float duration);
    void ShowProgress(float value);

    Ref<MeshRenderer> meshRenderer;
    float duration = 0, progress = 0;
    bool isRunning = false, waitsWhenFull = false;
};
