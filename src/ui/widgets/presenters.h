#pragma once

#include "ui/dialogs/template_registry.h"
#include "ui/widgets/component_view.h"

// Binds a model to a view. It owns no scene object, and lives as long as its owner keeps it.
template <class TModel, class TView>
class BasePresenter : public Trackable {
public:
    void Setup(std::shared_ptr<TModel> model, Ref<TView> view) {
        SetModel(std::move(model));
        SetView(std::move(view));
        OnSetup();
    }
    void SetModel(std::shared_ptr<TModel> model) {
        _model = std::move(model);
        DoSetModel();
    }
    void SetView(Ref<TView> view) {
        if (_view.Token().State() != Life::Gone) _view->OnViewDestroy.Remove(this, &BasePresenter::OnViewDestroy);
        _view = std::move(view);
        if (_view) _view->OnViewDestroy.Add(this, &BasePresenter::OnViewDestroy);
        DoSetView();
    }
    Ref<TView> GetView() const { return _view; }

protected:
    virtual void DoSetModel() {}
    virtual void DoSetView() {}  // also for no view
    virtual void OnSetup() {}
    virtual void OnViewDestroy() {}

    std::shared_ptr<TModel> _model;
    Ref<TView> _view;
};

// A model that can be an element of a list.
class IChildModel {
public:
    virtual ~IChildModel() = default;
    virtual std::string GetType() const = 0;  // the name of its view's template
};

template <class T>
struct ElementsFactory {
    Ref<T> GetViewForType(const std::string& type) const { return TemplateRegistry::GetNewObjectByType<T>(type); }
    void ReleaseView(const Ref<T>&) const {}  // views are not pooled
};

template <class TChildModel, class TChildView>
struct ListElementsModel {
    std::vector<std::shared_ptr<TChildModel>> model;  // in display order
    ::ElementsFactory<TChildView> ElementsFactory;
};

// Gives each child model a view and a presenter whenever the list's view is set; earlier child views stay where they
// are. A child that can't be built throws, and those before it remain.
template <class TChildPresenter, class TChildModel, class TChildView>
class ListElementsPresenter : public BasePresenter<ListElementsModel<TChildModel, TChildView>, ListView> {
public:
    float count() const { return static_cast<float>(_listChildPresenter.size()); }
    Ref<SceneObject> GetObjectForSelectedFTUE() const { return ChildViewsList.empty() ? nullptr : ChildViewsList[0]; }

    std::vector<Ref<SceneObject>> ChildViewsList;
    float width = 0;

protected:
    using Children = std::vector<std::unique_ptr<TChildPresenter>>;

    void DoSetView() override {
        if (!this->_model) throw std::logic_error("a list presenter has no model");
        ForgetChildren();
        for (const auto& model : std::vector(this->_model->model)) BuildChild(model);
    }

    Children _listChildPresenter;

private:
    // A presenter is kept until its view has gone: that view's buttons still work, and one may be what rebuilds the
    // list.
    void ForgetChildren() {
        std::erase_if(_formerChildren, [](auto& child) { return child->GetView().Token().State() == Life::Gone; });
        std::ranges::move(std::exchange(_listChildPresenter, {}), std::back_inserter(_formerChildren));
        ChildViewsList.clear();
        width = 0;
    }

    void BuildChild(const std::shared_ptr<TChildModel>& model) {
        SceneObject& list = this->_view->Object();
        auto presenter = std::make_unique<TChildPresenter>();
        const Ref<TChildView> view = this->_model->ElementsFactory.GetViewForType(model->GetType());
        if (!view) throw std::runtime_error("no list element can be made of the template " + model->GetType());
        SceneObject& object = view->Object();
        object.SetParent(list);
        object.SetLocalPosition({});
        object.SetScale(1);
        object.SetLocalRotation({});
        presenter->Setup(model, view);
        _listChildPresenter.push_back(std::move(presenter));
        width += view->GetWidth();
        ChildViewsList.emplace_back(object);
    }

    Children _formerChildren;
};
