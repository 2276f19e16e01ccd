#include "engine/ui/Canvas.h"

#include "engine/ui/Screen.h"

COMPONENT_TYPE(Canvas)

static std::vector<Canvas*>& Running() {
    static std::vector<Canvas*> canvases;
    return canvases;
}

const std::vector<Canvas*>& Canvas::All() { return Running(); }

Listeners<>& CanvasesWillDraw() {
    static Listeners<> listeners("CanvasesWillDraw");
    return listeners;
}

Node& Canvas::MakeScreen(std::string_view name) {
    Node& node = Node::Create(name);
    node.SetActive(false);                               // so that the canvas knows what it is when it is created
    node.Add<Canvas>().isScreen = true;
    node.SetActive(true);
    return node;
}

Canvas* Canvas::Of(const Node& node) { return node.GetInParents<Canvas>(); }

Canvas& Canvas::RootCanvas() const {
    const Canvas* root = this;
    while (const Node* above = root->GetNode().Parent()) {
        const Canvas* next = Of(*above);
        if (!next) break;
        root = next;
    }
    return const_cast<Canvas&>(*root);
}

int Canvas::TotalOrder() const {
    const Node* above = GetNode().Parent();
    const Canvas* around = above && !overridesSorting ? Of(*above) : nullptr;
    return order + (around ? around->TotalOrder() : 0);
}

// In the world a canvas that nobody turned faces the camera, or lies on the ground with its upper edge to the north.
// Its place on it counts along it, so a bubble "above" stands above on the picture.
void Canvas::OnCreate() {
    Node& node = GetNode();
    for (int i = 0; i < node.ChildCount(); i++) node.Child(i).MakeRect();
    if (isScreen || (node.Parent() && (node.Parent()->GetRect() || Of(*node.Parent()))) || !(node.LocalRotation() == Quat{})) return;
    const Quat lean = Quat::FromDegrees({order < 0 ? 90.f : 45.f, 0, 0});
    if (node.GetRect()) node.SetLocalPosition(lean * node.LocalPosition());
    node.SetLocalRotation(lean);
}

void Canvas::OnEnable() {
    Running().push_back(this);
    if (isScreen) Screen::FitRoots();
    if (Rect* rect = GetNode().GetRect()) rect->MarkArrangement();
}

void Canvas::OnDisable() { std::erase(Running(), this); }
