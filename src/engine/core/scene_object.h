#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/transform.h"

namespace engine {

enum class Keep { LocalValues, PlaceOnScreen };
enum class Among { Active, All };

// A node of the scene: a named rectangle with components and ordered children. The program owns it; everybody else
// holds it by Ref.
class SceneObject final : public Trackable, public Transform {
public:
    using Builder = std::function<void(SceneObject&)>;

    static SceneObject& Create(std::string name, Ref<SceneObject> parent = nullptr);
    // `build` works on a sleeping object, which is woken, whole, before this returns. Below a parent that is itself
    // being built, it wakes with that parent.
    static SceneObject& Build(std::string name, Ref<SceneObject> parent, const Builder& build);
    SceneObject& AddChild(std::string name) { return Create(std::move(name), this); }

    // Deactivates it and takes it from its parent now; OnDestroyed comes at the end of the frame.
    void Destroy();
    void DestroyNow();  // OnDestroyed too, inside the call
    void DestroyChildren();
    // Makes it a root that scene loads leave alone.
    void KeepAcrossLoads();

    const std::string& Name() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }
    std::string Path() const;

    bool ActiveSelf() const { return _activeSelf; }
    bool ActiveInHierarchy() const { return _activeInHierarchy; }
    void SetActive(bool active);

    // Placing, for templates: `root.AddChild("Title").Place({600, 120}, {0, -110}, anchor::Top)`.
    SceneObject& Place(Vec2 size, Vec2 position = {}, Vec2 anchorPoint = anchor::Centre);
    SceneObject& Stretch(float inset = 0);

    Ref<SceneObject> Parent() const { return _parent; }
    void SetParent(Ref<SceneObject> parent, Keep keep = Keep::LocalValues);  // it becomes the last child
    bool IsBelow(const SceneObject& other) const;                            // or is `other` itself
    int ChildCount() const { return static_cast<int>(_children.size()); }
    SceneObject& Child(int index) const { return *_children.at(index); }
    std::vector<Ref<SceneObject>> Children() const { return {_children.begin(), _children.end()}; }
    int SiblingIndex() const;
    void SetSiblingIndex(int index);  // clamped
    void SetAsFirstSibling() { SetSiblingIndex(0); }
    void SetAsLastSibling();

    // Views without a copy, for walks that change nothing in the tree. Components that were destroyed in this frame
    // are still listed.
    std::span<SceneObject* const> ChildSpan() const { return _children; }
    std::span<const std::unique_ptr<Component>> ComponentSpan() const { return _components; }
    static std::span<SceneObject* const> Roots();

    // On an object that is awake and active, the component is created and activated inside the call.
    template <std::derived_from<Component> T, class... Args>
    T& Add(Args&&... args) {
        auto component = std::make_unique<T>(std::forward<Args>(args)...);
        T& added = *component;
        // Only those that override a per-frame call are visited every frame.
        constexpr bool idle = requires {
            { &T::OnFrame } -> std::same_as<void (Component::*)()>;
        };
        constexpr bool idleLate = requires {
            { &T::OnLateFrame } -> std::same_as<void (Component::*)()>;
        };
        Attach(std::move(component), !idle, !idleLate);
        return added;
    }

    // Look-ups take a component class or an interface, and give the first match or none. Those that walk the tree
    // begin with this object.
    template <class T>
    Ref<T> Get() const {
        for (const auto& component : _components)
            if (T* found = dynamic_cast<T*>(component.get()); found && IsListed(*component)) return found;
        return nullptr;
    }
    template <class T>
    T& GetOrAdd() {
        const Ref<T> found = Get<T>();
        return found ? *found : Add<T>();
    }
    template <class T>
    Ref<T> GetAbove() const {
        for (const SceneObject* object = this; object; object = object->_parent)
            if (Ref<T> found = object->Get<T>()) return found;
        return nullptr;
    }
    template <class T>
    Ref<T> GetBelow(Among among = Among::Active) const {
        return First<T>(ComponentsBelow(among));
    }
    template <class T>
    std::vector<Ref<T>> GetAllBelow(Among among = Among::Active) const {
        return Every<T>(ComponentsBelow(among));
    }
    // Depth first, inactive ones too, this object left out. "Panel/Title" is a Title somewhere below a Panel.
    Ref<SceneObject> FindChild(std::string_view path) const;

    // Anywhere in the program, also what has not had its OnCreated yet.
    template <class T>
    static Ref<T> Find(Among among = Among::Active) {
        return First<T>(AllComponents(among));
    }
    template <class T>
    static std::vector<Ref<T>> FindAll(Among among = Among::Active) {
        return Every<T>(AllComponents(among));
    }
    static Ref<SceneObject> FindNamed(std::string_view name);  // an active one

    // Calls what its components expose under this name; false if none does.
    bool Send(std::string_view name);

private:
    friend class Component;
    friend class World;
    using Components = std::vector<Component*>;

    explicit SceneObject(std::string name) : _name(std::move(name)) {}

    template <class T>
    static Ref<T> First(const Components& components) {
        for (Component* component : components)
            if (T* found = dynamic_cast<T*>(component)) return found;
        return nullptr;
    }
    template <class T>
    static std::vector<Ref<T>> Every(const Components& components) {
        std::vector<Ref<T>> all;
        for (Component* component : components)
            if (T* found = dynamic_cast<T*>(component)) all.emplace_back(found);
        return all;
    }
    // While a destroyed object can still be read, so can its components.
    bool IsListed(const Component& component) const { return component.IsAlive() || !IsAlive(); }
    Components ComponentsBelow(Among among) const;
    void CollectComponents(Among among, Components& into) const;
    static Components AllComponents(Among among);

    bool IsAwake() const { return _activeInHierarchy && !_asleep; }
    void Attach(std::unique_ptr<Component> component, bool everyFrame, bool everyLateFrame);
    std::vector<SceneObject*>& Siblings() const;
    void Settle();
    void Inherit(Components& affected);
    void Doom();
    void End(bool tellNow);

    std::string _name;
    std::vector<std::unique_ptr<Component>> _components;
    bool _activeSelf = true, _activeInHierarchy = true;
    bool _building = false, _asleep = false;  // itself; itself or anything above
    bool _kept = false, _doomed = false;
};

}  // namespace engine
