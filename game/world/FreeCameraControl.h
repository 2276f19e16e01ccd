// The camera of the main scene. It follows the hero, or looks at what a presentation shows, and fades what stands in between.
#pragma once

#include "engine/object/Node.h"
#include "engine/time/Tween.h"

class Camera;
class Collider;
class OcclusionObstacle;

enum class FreeCameraType : int { Normal, Focus, TopFocus, ForgeFocus };

class FreeCameraControl : public Component {
    COMPONENT(FreeCameraControl, Component, Target, OcclusionRadius, OcclusionTargetOffset, OcclusionRestoreDelay, SmoothCameraFollow,
              SmoothCameraFollowStrength, PosOffsets, AngleOffsets)
public:
    static FreeCameraControl* Inst() { return inst.Get(); }                  // the last one created

    Ref<Node> Target;
    FreeCameraType PlayerView = FreeCameraType::Normal;  // of the hero, while a screen shows him from elsewhere
    Camera* CurrentCamera() const { return cam.Get(); }
    Vec3 GetPlayerPosition() const { return Target->Position(); }
    Vec3 PosOffset() const;                              // of the camera from its target
    Vec3 AngleOffset() const;

    // ---- what it looks at. Each way there begins with the present view; no time is at once.
    void SwitchCamMode(FreeCameraType newMode, float time);
    void SwitchFollowTarget(Node* target, FreeCameraType cameraType, float time);
    void RestorePlayerTarget(float time);
    void SnapToPlayer();

    // ---- to a place, while it follows nobody
    void StopFollow() { isMoving = true; }
    void MoveTo(Vec3 pos, float time, Callback<> cb);
    void StartFollow() { isMoving = false; }

    void ShakeCam();
    void SetCamShakeState(bool state);                   // without end, until told otherwise
    void SetDistanceScale(float scale);

    bool Check_WoldPointIsVisableInMainCamera_ByBonds(Vec3 center, float size) const;

    // ---- the layer "Outside": what isn't drawn while the hero is in a house
    void SetOutsideLayerVisible(bool visible);
    bool TryBeginOutsideLayerOverride();                 // shows it whatever houses ask for; false when it shows already
    void EndOutsideLayerOverride();

    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;
    void OnFrameEnd() override;
    void OnDisable() override;

private:
    void StartCameraTransition(float time);
    void RememberView();
    void Place(bool isSmooth);
    Vec3 OffsetOfView() const;
    void ApplyOutsideLayerVisible(bool visible);

    void RegisterOcclusionUpdate();
    void CheckOcclusion();
    void FindOcclusionHits();
    void RestoreOcclusionImmediately();

    static inline Ref<FreeCameraControl> inst;
    Ref<Camera> cam;
    Ref<Node> playerPoint, defaultTarget;

    FreeCameraType cameraType = FreeCameraType::Normal;
    std::vector<Vec3> PosOffsets{{0, 18.8f, -17.2f}, {0, 14, -14}, {0, 10, -18}, {0, 14, -18}};
    std::vector<Vec3> AngleOffsets{{45, 0, 0}, {45, 0, 0}, {45, 0, 0}, {45, 0, 0}};
    Vec3 oldPosOffset, oldAngleOffset;                   // where the running way began
    float scale = 1;                                     // how far it has come
    Tween change;
    bool isMoving = false;
    bool SmoothCameraFollow = false;
    float SmoothCameraFollowStrength = 10;

    bool isOutsideLayerOverridden = false, requestedOutsideLayerVisible = true;

    struct Occluder { Ref<OcclusionObstacle> obstacle; double missingSince; bool isHit; };   // missingSince -1: in the way
    float OcclusionRadius = 0.3f, OcclusionRestoreDelay = 0.15f;
    Vec3 OcclusionTargetOffset;
    std::vector<Collider*> occlusionHits;
    std::vector<Occluder> occluders;
    bool hasStartedOcclusion = false;
};
