/*
 * Builds trees of nodes from template text and makes deep copies of them. Template::Load finds or
 * reads a file, TemplateBuilder turns its lines into a prototype, and the Instantiate functions
 * hand that prototype to Copier. Builder and copier both work in two passes, nodes and components
 * first and references afterwards, since a reference may point to something that is made later. A
 * file can need another one by a `use` section or by a setting that holds a template; both ways
 * pass through Reading, which stops circles. Parsed files and finished templates stay in static
 * maps for later requests.
 */
#include "engine/object/Template.h"

#include "engine/base/Guard.h"
#include "engine/object/Scene.h"
#include "engine/object/TextTree.h"
#include "engine/resources/Files.h"
#include "engine/ui/Rect.h"

#include <cctype>
#include <fmt/ranges.h>

// ---------------------------------------------------------------------------------------------------- copies

// Copies nodes first, then the settings of their components, so that references find their copies.
class Copier {
public:
    // The order matters: settings are copied while the tree is still on its own, then it gets its
    // parent or becomes a root, then its pose. Only after that do the OnMade calls run, so they
    // find the place and the settings complete. Activity is worked out last.
    static Node& Copy(Node& source, Node* parent, const std::function<void(Node&)>& pose) {
        Copier copier;
        std::unique_ptr<Node> made = copier.CopyTree(source);
        Node& copy = *made;
        copier.CopySettings(source, copy);
        if (parent) {
            if (parent->HoldsRects()) copy.MakeRect();
            parent->Adopt(std::move(made));
        } else {
            copy.scene = &Scenes::Current();
            copy.scene->roots.push_back(std::move(made));
        }
        if (pose) pose(copy);
        // The list holds Refs because one OnMade may destroy a component that still waits; its Ref
        // then reads as none and is passed over.
        for (const Ref<Component>& each : copier.waiting) if (each) Guarded(each->Type().name, [&] { each->OnMade(); });
        copy.UpdateActivity();
        return copy;
    }

private:
    std::unique_ptr<Node> CopyTree(Node& source) {
        std::unique_ptr<Node> copy = Node::Make(source.name);
        // Remembers which copy belongs to which source. CopySettings hands this map to every
        // field, so a reference to a node inside the tree can be turned to that node's copy.
        copies[&source] = copy.get();
        copy->layer = source.layer;
        copy->isActiveSelf = source.isActiveSelf;
        copy->localPosition = source.localPosition, copy->localRotation = source.localRotation, copy->localScale = source.localScale;
        if (source.rect) {
            copy->rect = std::make_unique<Rect>(*copy);
            copy->rect->TakePlace(*source.rect);
        }
        for (const auto& component : source.components) {
            if (component->isDoomed) continue;
            Component& made = *copy->components.emplace_back(component->Type().make());
            made.node = copy.get();
            made.isEnabled = component->isEnabled;
            copies[component.get()] = &made;
        }
        for (const auto& child : source.children) if (!child->isDoomed) copy->Adopt(CopyTree(*child));
        return copy;
    }

    void CopySettings(Node& source, Node& copy) {
        // Counts only what isn't doomed, just as CopyTree copied only that. Both passes must skip
        // the same components and children, or settings would land on the wrong copy. With a
        // doomed first component, the second one of the source belongs to index 0 of the copy.
        size_t next = 0;
        for (const auto& component : source.components) {
            if (component->isDoomed) continue;
            Component& made = *copy.components[next++];
            // Climbs from the component's own type through its bases, so that inherited fields are
            // copied too.
            for (const ComponentType* type = &made.Type(); type; type = type->base)
                for (const Field& field : type->fields) field.copy(made, *component, copies);
            made.OnCopy(*component);
            made.OnSettings();
        }
        next = 0;
        for (const auto& child : source.children) if (!child->isDoomed) CopySettings(*child, *copy.children[next++]);
        // Stands behind the recursion, which is what puts the components of children before those
        // of their parent.
        for (const auto& component : copy.components) if (component->Type().hooks & HookMade) waiting.push_back(component.get());
    }

    CopyMap copies;
    std::vector<Ref<Component>> waiting;                 // for OnMade, children first
};

Node& Instantiate(Node& source, Node* parent) { return Copier::Copy(source, parent, {}); }
Node& Instantiate(Node& source, Vec3 position, Quat rotation, Node* parent) {
    return Copier::Copy(source, parent, [&](Node& copy) { copy.SetPose(position, rotation); });
}
Node& Instantiate(const Template& source, Node* parent) { return Instantiate(source.Prototype(), parent); }
Node& Instantiate(const Template& source, Vec3 position, Quat rotation, Node* parent) {
    return Instantiate(source.Prototype(), position, rotation, parent);
}

// ---------------------------------------------------------------------------------------------------- reading

static std::set<std::string, std::less<>> kept;          // none: all
void Template::KeepOnly(std::set<std::string, std::less<>> componentNames) { kept = std::move(componentNames); }

// The templates that are being read, each for the one before it. One that needs itself would never be done.
class Reading {
public:
    // Raises before the path is pushed. The destructor doesn't run for an object whose constructor
    // raised, so pushes and pops stay even. With A and B open, asking for A again reports "A > B >
    // A".
    Reading(const std::string& path, const std::string& where) {
        const auto begun = std::find(open.begin(), open.end(), path);
        if (begun != open.end())
            throw FormatError(fmt::format("{0}: a template needs itself: {1} > {2}", where, fmt::join(begun, open.end(), " > "), path));
        open.push_back(path);
    }
    ~Reading() { open.pop_back(); }
    Reading(const Reading&) = delete;

private:
    static inline std::vector<std::string> open;
};

class TemplateBuilder {
public:
    static std::unique_ptr<Node> Build(const TextLine& file) {
        const TextLine& top = TopOf(file);
        TemplateBuilder builder;
        std::unique_ptr<Node> root = Node::Make(top.name);
        builder.Change(*root, top, *root);
        builder.ReadSettings();
        return root;
    }

    // Unlike Build, this works on a node that may have been set up long ago, so the components it
    // touched get OnSettings once more, after the references are in.
    static void ChangeLive(Node& node, const TextLine& line, Node& home) {
        TemplateBuilder builder;
        builder.Change(node, line, home);
        builder.ReadSettings();
        for (Component* component : builder.changed) component->OnSettings();
    }

private:
    // References may name nodes that stand further down, so settings are read when the whole tree is there.
    struct Setting { Component* component; const Field* field; Value value; Node* home; };
    // Values with an @, in the order of the text. Each keeps its own home, because lines from a
    // used template begin their paths at another node than the lines around them.
    std::vector<Setting> settings;
    std::vector<Component*> changed;

    void ReadSettings() {
        for (const Setting& setting : settings) {
            TemplateScope scope{setting.home};
            setting.field->read(*setting.component, setting.value, scope);
        }
    }

    static const TextLine& TopOf(const TextLine& file) {
        if (file.below.size() == 1) return file.below[0];
        // Points at the file when it is empty, else at the second node, the first one too many.
        throw FormatError((file.below.empty() ? file : file.below[1]).where + ": a template has one node at its top");
    }

    static const TextLine& Source(const std::string& path, const std::string& where) {
        // Change holds a reference into this map while nested templates add more entries. A
        // std::map never moves its entries, so that reference stays good; a vector wouldn't do
        // here.
        static std::map<std::string, TextLine> sources;
        const auto found = sources.find(path);
        if (found != sources.end()) return found->second;
        const std::string name = "templates/" + path + ".tree";
        const auto text = Files::Read(name);
        if (!text) throw FormatError(where + ": no template " + path);
        TextLine file = ReadTextTree(*text, name);
        // Called for its check alone: a file gets into the map only with exactly one top node, so
        // Change can take below[0] without asking.
        TopOf(file);
        return sources[path] = std::move(file);
    }

    // `home` is the root of the file that the line stands in.
    void Change(Node& node, const TextLine& line, Node& home) {
        // Used templates come in a pass of their own, so that the line's own sections win wherever
        // they stand: "off | use cells/Button" ends up off even if the template says "on".
        for (const std::string& section : line.sections) {                   // first everything that the template says
            if (!section.starts_with("use ")) continue;
            const std::string path = section.substr(4);
            // Lives until the end of this round and so covers everything the nested Change reads.
            const Reading reading(path, line.where);
            // The node is its own home here: an @ path in the used template begins at this node.
            // The name of the template's top line isn't taken over.
            Change(node, Source(path, line.where).below[0], node);
        }
        for (const std::string& section : line.sections) {
            const auto words = SplitOutside(section, ' ');
            const std::string& word = words[0];
            if (word == "use") continue;
            // The first word decides. A quoted text is short for a Label with that text, a capital
            // letter begins a component, and what is left over is taken as a place.
            if (word == "on" || word == "off") node.SetActive(word == "on");
            else if (word == "layer") SetLayer(node, Value{words.back(), line.where});
            else if (word[0] == '"') SetComponent(node, {"Label", "text=" + word}, line.where, home);
            else if (std::isupper(static_cast<unsigned char>(word[0]))) SetComponent(node, words, line.where, home);
            else SetPlace(node, section, line.where);
        }
        if (!node.rect)                                  // a model makes its parts: the lines below may name them
            for (const auto& component : node.components) component->OnSettings();
        const bool holdsRects = node.HoldsRects();
        for (const TextLine& child : line.below) {
            // A line that names a node already there changes it instead of adding one. This is how
            // the lines under a `use` adjust parts of the template.
            Node& made = ChildFor(node, child);
            if (holdsRects) made.MakeRect();
            Change(made, child, home);
        }
    }

    static Node& ChildFor(Node& node, const TextLine& line) {                // the child with that name or path
        if (Node* known = node.Find(line.name)) return *known;
        // For "Window/Title" the node Window must exist and Title is made in it. Without a slash,
        // npos + 1 is 0 and the whole name is kept.
        const size_t slash = line.name.rfind('/');
        Node* parent = slash == std::string::npos ? &node : node.Find(line.name.substr(0, slash));
        if (!parent) throw FormatError(line.where + ": no node " + line.name);
        Node& made = parent->Adopt(Node::Make(line.name.substr(slash + 1)));
        made.layer = parent->layer;
        return made;
    }

    static void SetLayer(Node& node, const Value& value) {
        const int layer = std::isdigit(static_cast<unsigned char>(value.text[0])) ? Layers::Numbered(value) : Layers::Find(value.Text());
        if (layer < 0) value.Fail("no layer " + value.text);
        node.SetLayer(layer, true);
    }

    void SetComponent(Node& node, const std::vector<std::string>& words, const std::string& where, Node& home) {
        const ComponentType* type = ComponentType::Find(words[0]);
        // Asked before the check for unknown types, so a component that is left out may even be
        // one that this program doesn't know.
        if (!kept.empty() && !kept.contains(words[0])) return;
        if (!type) throw FormatError(where + ": unknown component " + words[0]);
        // A component that the node already has is changed, not doubled, so a line can override
        // single settings of a used template.
        Component* component = node.FindComponentNamed(words[0]);
        if (!component) component = &node.AddComponent(*type);
        changed.push_back(component);
        for (size_t i = 1; i < words.size(); i++) {
            // A bare word counts as switched on: "wide" is read like "wide=true".
            const size_t equals = words[i].find('=');
            const std::string name = words[i].substr(0, equals);
            const Field* field = type->FindField(name);
            if (!field) throw FormatError(where + ": " + words[0] + " has no setting " + name);
            Value value{equals == std::string::npos ? "true" : words[i].substr(equals + 1), where + ": " + name};
            // Needs no other node, so it is replaced at once and can be read right here.
            if (value.text == "@name") value.text = home.name;
            // Looks for an @ anywhere in the text, since it may also stand inside a list. Such a
            // value waits until the whole tree is built.
            if (value.text.find('@') != std::string::npos) {
                settings.push_back({component, field, value, &home});
                continue;
            }
            TemplateScope scope{&home};
            field->read(*component, value, scope);
        }
    }

    // "left 20 300, top 0 88, turn 4": a place on a screen, across first; "at 1 0 3, turn 0 90 0": a place in the world.
    static void SetPlace(Node& node, const std::string& section, const std::string& where) {
        const auto phrases = SplitOutside(section, ',');
        for (size_t i = 0; i < phrases.size(); i++) {
            const auto words = SplitOutside(phrases[i], ' ');
            // A number that is left out becomes 0, or the value given as the second argument.
            const auto number = [&](size_t at, float otherwise = 0) {
                return at < words.size() ? float(Value{words[at], where}.Number()) : otherwise;
            };
            if (words[0] == "at") node.SetLocalPosition({number(1), number(2), number(3)});
            else if (words[0] == "turn")
                node.SetLocalDegrees(words.size() > 2 ? Vec3{number(1), number(2), number(3)} : Vec3{0, 0, number(1)});
            else if (words[0] == "scale") {
                // One number scales all three axes: "scale 2" gives 2, 2, 2. With two of them
                // depth stays 1: "scale 2 3" gives 2, 3, 1.
                node.SetLocalScale({number(1), number(2, number(1)), number(3, words.size() == 2 ? number(1) : 1)});
                if (node.rect) node.rect->covered = {node.localScale.x, node.localScale.y};
            } else node.MakeRect().Place(words, i == 0, phrases.size() == 1, where);
        }
    }
};

std::shared_ptr<const Template> Template::Parse(const std::string& text, const std::string& name) {
    const auto made = std::make_shared<Template>();
    made->name = name.substr(name.rfind('/') + 1);
    made->prototype = TemplateBuilder::Build(ReadTextTree(text, name + ".tree"));
    return made;
}

static std::shared_ptr<const Template> LoadFor(const std::string& where, const std::string& path) {
    // A file that wasn't found is kept as nullptr, so it isn't looked for again. A template that
    // raises while it is parsed leaves no entry and is read anew next time.
    static std::map<std::string, std::shared_ptr<const Template>> loaded;
    if (const auto found = loaded.find(path); found != loaded.end()) return found->second;
    // Scenes come in as "../scenes/Town": behind "templates" that is shortened to "scenes/Town".
    const std::string name = (std::filesystem::path("templates") / path).lexically_normal().generic_string();     // scenes lie beside them
    const auto text = Files::Read(name + ".tree");
    // Parsing may lead back into LoadFor through a setting that names a template; a circle raises
    // here instead of recursing without end.
    const Reading reading(path, where);
    return loaded[path] = text ? Template::Parse(*text, name) : nullptr;
}

std::shared_ptr<const Template> Template::Load(const std::string& path) { return LoadFor("templates/" + path + ".tree", path); }

void Template::Change(Node& node, const TextLine& line, Node& home) { TemplateBuilder::ChangeLive(node, line, home); }

Template::~Template() = default;

void ReadValue(const Value& value, TemplateRef& out, TemplateScope&) {
    // Only the bare word none gives an empty reference; any other text must lead to a template.
    out = value.text == "none" ? nullptr : LoadFor(value.where, value.Text());
    if (!out && value.text != "none") value.Fail("no template " + value.Text());
}
