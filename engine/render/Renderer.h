// What is drawn in the world.
#pragma once

#include "engine/object/Node.h"
#include "engine/render/Material.h"

class Camera;
struct ModelData;
struct MeshData;

class Renderer : public Component {
    COMPONENT(Renderer, Component, materials, castsShadow, outline)
public:
    bool castsShadow = true, outline = true;

    const std::vector<std::shared_ptr<Material>>& Materials() const { return materials; }
    void SetMaterials(std::vector<std::shared_ptr<Material>> value);
    // What this renderer changes of its materials, for all slots (-1) or one of them.
    const Properties& Overrides(int slot = -1) const;
    void SetOverrides(const Properties& value, int slot = -1);
    void SetOverride(PropertyId id, float value);
    void SetOverride(PropertyId id, Colour value);
    // An override of the slot, else of all slots, else the material's own value.
    Vec4 PropertyValue(PropertyId id, int slot, Vec4 otherwise = {}) const;
    virtual Box3 Bounds() const = 0;                     // in the world
    virtual Box3 LocalBounds() const = 0;                // from its node
    virtual Vec3 SurfacePoint(uint32_t any) const;       // somewhere on it, in the world
    bool IsVisible() const;                              // drawn by any camera in the last frame

    void OnEnable() override;
    void OnDisable() override;
    void OnCopy(const Component& source) override;

protected:
    friend class ModelPass;
    std::vector<std::shared_ptr<Material>> materials;
    std::vector<Properties> overrides;                   // 0: all slots, then one each
    int lastSeen = -1;
};

// A model of content/models. Its moving parts are nodes below this one, with the names of the file; they exist as soon as the
// settings are read, so that templates and code can hang things on them. However many parts: one renderer.
class ModelRenderer : public Renderer {
    COMPONENT(ModelRenderer, Renderer, model, grade, colours)
public:
    std::string model;                                   // "enemy_1001"
    int grade = -1;                                      // 0 to 5 for weapons
    std::vector<std::string> colours;                    // "coat=#FF0000": other values for the model's named colours

    void SetModel(const std::string& name, int grade = -1);
    const std::vector<Ref<Node>>& Parts() const { return parts; }
    const std::shared_ptr<const ModelData>& Data() const { return data; }
    Box3 Bounds() const override;
    Box3 LocalBounds() const override;
    Vec3 SurfacePoint(uint32_t any) const override;
    void OnSettings() override;

private:
    friend class ModelPass;
    void MakeParts();
    std::shared_ptr<const ModelData> data;
    std::vector<Ref<Node>> parts;
    std::shared_ptr<class ModelShape> shape;             // on the graphics card, once drawn
};

// A mesh made at run time, or a model that never moves its parts (scenery: drawn together with all others of its kind).
class MeshRenderer : public Renderer {
    COMPONENT(MeshRenderer, Renderer, model, grade, colours)
public:
    std::string model;
    int grade = -1;
    std::vector<std::string> colours;                    // as of a ModelRenderer
    void SetModel(const std::string& name, int grade = -1);
    void SetMesh(std::shared_ptr<MeshData> mesh);
    const std::shared_ptr<MeshData>& Mesh() const { return mesh; }
    Box3 Bounds() const override;
    Box3 LocalBounds() const override;
    Vec3 SurfacePoint(uint32_t any) const override;
    void OnSettings() override;
    void OnCopy(const Component& source) override;

private:
    friend class ModelPass;
    std::shared_ptr<MeshData> mesh;
    std::shared_ptr<const ModelData> data;
    std::shared_ptr<class ModelShape> shape;             // on the graphics card, once drawn
    int shapeVersion = 0;
    Ref<class GroundPaint> land;                         // that it stands in
    mutable Box3 bounds;                                 // in the world, while its node rests
    mutable uint32_t boundsMoves = 0;
};

struct MeshData {
    std::vector<Vec3> points, normals;
    std::vector<Colour> colours;
    std::vector<uint32_t> triangles;
    Box3 bounds;
    void RecalculateBounds();
    void Changed() { version++; }                        // after writing: sent to the graphics card again
    int version = 0;
};

// A picture in the world: on the ground, or facing the camera.
class SpriteRenderer : public Renderer {
    COMPONENT(SpriteRenderer, Renderer, picture, colour, size, facesCamera, fillsView, behind, order)
public:
    std::string picture;
    Colour colour;
    Vec2 size{1, 1};                                     // metres
    bool facesCamera = false;
    bool fillsView = false;                              // its colour alone, over all that is seen
    float behind = 0;                                    // metres further from the camera than its node
    int order = 0;
    Box3 Bounds() const override;
    Box3 LocalBounds() const override;
};

class LineRenderer : public Renderer {
    COMPONENT(LineRenderer, Renderer, width, startColour, endColour, isClosed, inWorld)
public:
    std::vector<Vec3> points;
    float width = 0.1f;
    Colour startColour, endColour;
    bool isClosed = false, inWorld = true;
    Box3 Bounds() const override;
    Box3 LocalBounds() const override;
    void OnCopy(const Component& source) override;
};

// Leaves a fading ribbon behind its node.
class TrailRenderer : public Renderer {
    COMPONENT(TrailRenderer, Renderer, width, colour, seconds, isEmitting)
public:
    float width = 0.3f, seconds = 0.25f;
    Colour colour;
    bool isEmitting = true;
    void Clear();
    Box3 Bounds() const override;
    Box3 LocalBounds() const override;
    void OnFrameEnd() override;

private:
    friend class FlatBatch;
    struct Point { Vec3 at, side; float age; };
    std::vector<Point> points;
};

Box3 Placed(const Box3& box, const Affine& pose);        // around the box after it was moved
