#pragma once

#include "table/cards/hand.h"
#include "ui/statemachine/state_machine.h"

// A state that belongs to a hand.
class HandState : public State {
public:
    explicit HandState(::Hand& hand) : hand(hand) {}

    ::Hand& Hand() const { return *hand; }

private:
    Ref<::Hand> hand;
};
