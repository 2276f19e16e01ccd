// A model on the graphics card, and where it is to be drawn next.
#pragma once

#include "engine/render/Gpu.h"
#include "engine/render/ModelData.h"

struct MeshData;

// As the shader toy.glsl reads it.
struct ModelInstance {
    float firstNode, hasMovingParts, line, grey;
    float tint[3], presence;
    float light[3], band;
    float embers, bandPhase, perHeight, foot;            // embers below 0: a light that rises, along the axis `bandPhase`
};

class ModelShape {
public:
    ModelShape(const ModelMesh& mesh, const std::vector<Colour>& palette);
    explicit ModelShape(const MeshData& mesh);

    // The same one for the same model in the same colours.
    static std::shared_ptr<ModelShape> Find(const ModelData& model, int grade, const std::string& area,
                                            const std::vector<std::string>& colours);
    static const std::vector<ModelShape*>& All();
    ~ModelShape();
    bool IsAlive() const { return triangles.IsAlive(); }
    float Height() const { return height; }

    // To be drawn by the next camera: seen, throwing a shadow, or both. Those partly gone are drawn by themselves.
    void Add(const ModelInstance& instance, bool isSeen, bool hasShadow);
    void AddHidden(const ModelInstance& instance) { hidden.push_back(instance); }         // shows where something stands before it
    bool HasHidden() const { return !hidden.empty(); }
    bool HasFadingShadow() const { return !groups[true].both.empty() || !groups[true].shadows.empty(); }
    bool IsMoving() const { return isMoving; }
    void Send();
    void DrawSeen(bool isFading) const;
    void DrawShadows(bool isFading) const;
    void DrawHidden() const;
    void Clear();

private:
    Shape triangles;
    float height = 1;
    int solid = 0, whole = 0;                            // indices without and with the outline
    struct Group { std::vector<ModelInstance> seen, both, shadows; int first = 0; };
    Group groups[2];                                     // whole ones, fading ones
    std::vector<ModelInstance> hidden, sent;
    bool isMoving = false;                               // somebody, not scenery
};
