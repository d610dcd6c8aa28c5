#pragma once

#include <limits>

#include "engine/ui/button.h"

namespace engine {

class Label;

// One line of text to type into. Editing begins with a press; Enter, Escape or a press elsewhere ends it.
class TextField : public Control, public ISelectHandler, public ITypingHandler {
public:
    // The label is put on one line, from the left. It fills its parent, which should be a mask: a long text slides in
    // it. The caret is a child of the label. The placeholder is active while there is no text.
    void SetParts(Ref<Label> label, Ref<SceneObject> caret, Ref<SceneObject> placeholder = nullptr);

    const std::string& Text() const { return _text; }
    void SetText(std::string text);  // neither filtered nor limited
    // The same, but typing replaces it, unless a key has moved the caret or deleted a letter before.
    void Suggest(std::string text);

    bool IsEditing() const { return _editing; }
    void BeginEditing() { Input::Select(Object()); }

    int characterLimit = std::numeric_limits<int>::max();
    std::function<bool(char32_t)> acceptsCharacter;  // without one, all but control characters

    Event<const std::string&> onValueChanged;
    Event<const std::string&> onEndEdit;  // also when nothing has changed
    Event<> onSubmit;                     // after onEndEdit, if Enter has ended the editing

    void OnFrame() override;
    void OnDeactivated() override;
    void OnPointerDown(const PointerData& pointer) override;
    void OnSelect() override;
    void OnDeselect() override;
    void OnTyped(std::string_view text) override;
    void OnKey(Key key) override;

private:
    void Submit();
    void Edit(std::string text, std::size_t caretAt);
    void MoveCaret(std::size_t to);
    float WidthUpTo(std::size_t end) const;

    Ref<Label> _label;
    Ref<SceneObject> _caret, _placeholder;
    std::string _text;
    std::size_t _caretAt = 0;  // bytes
    double _caretMovedAt = 0;
    bool _editing = false, _isSuggestion = false;
};

}  // namespace engine
