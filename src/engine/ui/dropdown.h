#pragma once

#include "engine/ui/button.h"

namespace engine {

class Label;
class ScrollView;

// A choice among texts. A tap opens the list over everything else; a tap beside the list closes it.
class Dropdown : public Control, public IPointerClickHandler {
public:
    struct Parts {
        Ref<Label> caption;  // shows the chosen text
        // Each dresses an object that has its size already. Rows are as high as the drop-down itself.
        std::function<void(SceneObject& list)> dressList;
        std::function<void(Button& row, const std::string& text, bool chosen)> dressRow;
    };
    void SetParts(Parts parts);

    const std::vector<std::string>& Options() const { return _options; }
    void AddOptions(const std::vector<std::string>& options);
    void ClearOptions();  // the index is 0 again, without an event

    int Value() const { return _value; }
    std::string ChosenText() const;  // empty without options
    void SetValue(int index);        // clamped
    void SetValueWithoutNotify(int index);

    Event<int> onValueChanged;

    void OnDeactivated() override;
    void OnPointerClick(const PointerData&) override;

private:
    void Open();
    void BuildList(SceneObject& list);
    void Close();

    Parts _parts;
    std::vector<std::string> _options;
    int _value = 0;
    Ref<SceneObject> _popup;
};

}  // namespace engine
