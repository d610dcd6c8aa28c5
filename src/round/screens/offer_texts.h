#pragma once

#include "ui/house/buttons.h"

// The texts of a button that spends something: its name and how many are left, or "GET MORE" and a plus.
class OfferTexts {
public:
    OfferTexts() = default;
    // The button's text is the name.
    explicit OfferTexts(house::StockButton& button)
        : _name(button.Caption().Text()), _caption(button.Caption()), _badge(house::AddBadge(button.Object(), "+")) {}

    void Show(int amount) const { Show(amount, _name); }
    void Show(int amount, std::string_view name) const {
        _caption->SetText(amount < 1 ? "GET MORE" : name);
        _badge->SetText(amount < 1 ? "+" : std::to_string(amount));
    }

    // Neither the golden hand nor the undo is counted; they show this many.
    static constexpr int kUncounted = 42;

private:
    std::string _name;
    Ref<Label> _caption, _badge;
};
