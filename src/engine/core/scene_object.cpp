#include "engine/core/scene_object.h"

#include <limits>

#include "engine/core/world.h"

namespace engine {

SceneObject& SceneObject::Create(std::string name, Ref<SceneObject> parent) {
    SceneObject* above = parent.Token().IsEmpty() ? nullptr : &*parent;
    SceneObject& object = World::Current().Adopt(std::unique_ptr<SceneObject>(new SceneObject(std::move(name))));
    object._parent = above;
    object.Siblings().push_back(&object);
    object.Settle();
    if (above && above->_doomed) object.Destroy();
    return object;
}

SceneObject& SceneObject::Build(std::string name, Ref<SceneObject> parent, const Builder& build) {
    SceneObject& object = Create(std::move(name), std::move(parent));
    object._building = object._asleep = true;
    try {
        build(object);
    } catch (...) {
        object.Destroy();
        throw;
    }
    object._building = false;
    object.Settle();
    return object;
}

void SceneObject::Destroy() {
    if (_doomed) return;
    Doom();
    End(false);
}

void SceneObject::DestroyNow() {
    if (_doomed) return;
    Doom();
    End(true);
}

void SceneObject::DestroyChildren() {
    for (const Ref<SceneObject>& child : Children()) child->Destroy();
}

void SceneObject::KeepAcrossLoads() {
    if (_parent) SetParent(nullptr, Keep::PlaceOnScreen);
    _kept = true;
}

std::string SceneObject::Path() const { return _parent ? _parent->Path() + "/" + _name : _name; }

void SceneObject::SetActive(bool active) {
    if (std::exchange(_activeSelf, active) != active) Settle();
}

SceneObject& SceneObject::Place(Vec2 size, Vec2 position, Vec2 anchorPoint) {
    SetAnchor(anchorPoint);
    SetSizeDelta(size);
    SetAnchoredPosition(position);
    return *this;
}

SceneObject& SceneObject::Stretch(float inset) {
    SetAnchors(anchor::BottomLeft, anchor::TopRight);
    SetOffsets({inset, inset}, {-inset, -inset});
    return *this;
}

void SceneObject::SetParent(Ref<SceneObject> parent, Keep keep) {
    SceneObject* above = parent.Token().IsEmpty() ? nullptr : &*parent;
    if (_doomed) return;
    if (above && above->IsBelow(*this)) throw std::invalid_argument(Path() + " can't be put below itself");

    const Vec3 position = WorldPosition(), scale = WorldScale();
    const Quat rotation = WorldRotation();
    const Vec2 size = Size();
    std::erase(Siblings(), this);
    _parent = above;
    _kept = _kept && !above;
    Siblings().push_back(this);
    Invalidate();
    if (keep == Keep::PlaceOnScreen) {
        SetSize(size);
        SetWorldPosition(position);
        SetWorldRotation(rotation);
        SetWorldScale(scale);
    }
    if (above && above->_doomed) {
        Destroy();
    } else {
        Settle();
    }
}

bool SceneObject::IsBelow(const SceneObject& other) const {
    return this == &other || (_parent && _parent->IsBelow(other));
}

int SceneObject::SiblingIndex() const {
    const auto& siblings = Siblings();
    return static_cast<int>(std::ranges::find(siblings, this) - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
    auto& siblings = Siblings();
    if (std::erase(siblings, this) == 0) return;
    siblings.insert(siblings.begin() + std::clamp(index, 0, static_cast<int>(siblings.size())), this);
}

void SceneObject::SetAsLastSibling() { SetSiblingIndex(std::numeric_limits<int>::max()); }

std::span<SceneObject* const> SceneObject::Roots() { return World::Current().roots; }

Ref<SceneObject> SceneObject::FindChild(std::string_view path) const {
    const auto slash = path.find('/');
    for (SceneObject* child : _children) {
        if (child->_name == path) return child;
        if (slash != path.npos && child->_name == path.substr(0, slash))
            if (auto found = child->FindChild(path.substr(slash + 1))) return found;
        if (auto found = child->FindChild(path)) return found;
    }
    return nullptr;
}

Ref<SceneObject> SceneObject::FindNamed(std::string_view name) {
    for (const auto& object : World::Current().objects)
        if (object->_activeInHierarchy && object->_name == name) return object.get();
    return nullptr;
}

bool SceneObject::Send(std::string_view name) {
    bool heard = false;
    for (std::size_t i = 0; i < _components.size(); ++i)
        if (_components[i]->IsAlive() && _components[i]->Call(name)) heard = true;
    return heard;
}

SceneObject::Components SceneObject::ComponentsBelow(Among among) const {
    Components components;
    CollectComponents(among, components);
    return components;
}

void SceneObject::CollectComponents(Among among, Components& into) const {
    for (const auto& component : _components)
        if (IsListed(*component)) into.push_back(component.get());
    for (const SceneObject* child : _children)
        if (among == Among::All || child->_activeSelf) child->CollectComponents(among, into);
}

SceneObject::Components SceneObject::AllComponents(Among among) {
    Components components;
    for (const SceneObject* root : Roots())
        if (among == Among::All || root->_activeSelf) root->CollectComponents(among, components);
    return components;
}

void SceneObject::Attach(std::unique_ptr<Component> component, bool everyFrame, bool everyLateFrame) {
    Component& added = *_components.emplace_back(std::move(component));
    added._object = this;
    World::Current().Enlist(added, everyFrame, everyLateFrame);
    if (_doomed) added.DestroyComponent();
    added.CreateIfDue();
    added.ActivateIfDue();
}

std::vector<SceneObject*>& SceneObject::Siblings() const {
    return _parent ? _parent->_children : World::Current().roots;
}

// Brings the components in line with a change of activity. They may change it again meanwhile, so each one looks at
// the state of the moment; nothing is freed before the frame is over.
void SceneObject::Settle() {
    Components affected;
    Inherit(affected);
    for (Component* component : affected) component->DeactivateIfDue();
    for (Component* component : affected) component->CreateIfDue();
    for (Component* component : affected) component->ActivateIfDue();
}

void SceneObject::Inherit(Components& affected) {
    const bool active = _activeSelf && !_doomed && (!_parent || _parent->_activeInHierarchy);
    const bool asleep = _building || (_parent && _parent->_asleep);
    if (active == _activeInHierarchy && asleep == _asleep) return;
    _activeInHierarchy = active;
    _asleep = asleep;
    for (const auto& component : _components) {
        if (!active) component->StopAllRoutines();
        affected.push_back(component.get());
    }
    for (SceneObject* child : _children) child->Inherit(affected);
}

void SceneObject::Doom() {
    _doomed = true;
    Settle();
    std::erase(Siblings(), this);
}

void SceneObject::End(bool tellNow) {
    if (!IsAlive()) return;
    _doomed = true;
    for (std::size_t i = 0; i < _components.size(); ++i) {
        _components[i]->DeactivateIfDue();  // its turn may not have come yet, if another's OnDeactivated does this
        if (tellNow) _components[i]->TellDestroyed();
        _components[i]->DestroyComponent();
    }
    for (SceneObject* child : std::vector(_children))
        if (child->_parent == this) child->End(tellNow);  // unless an OnDestroyed has taken it elsewhere
    BeginEnd();
    World::Current().Discard(*this);
}

}  // namespace engine
