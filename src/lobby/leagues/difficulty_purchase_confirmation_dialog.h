#pragma once

#include "lobby/leagues/league.h"
#include "lobby/leagues/league_emblem.h"
#include "ui/dialogs/presentable_canvas.h"

namespace engine {
class Button;
}

// Sells the medals that are missing for the next league. It stays open until they are bought or the player leaves.
class DifficultyPurchaseConfirmationDialog : public PresentableCanvas {
public:
    using Bought = std::function<void(bool)>;
    static constexpr const char* TemplateId = "idDifficultyPurchaseConfirmationDialog";
    static void Build(SceneObject& root);

    // `openMedal` have been collected already. The callback, which may be empty, comes when the dialog has closed.
    static void Show(const League& league, const League* nextLeague, int openMedal, Bought callback);
    void UpdateCurrencyCost(int currencyCost);  // of one medal

    void CloseDialog() override { AnimateOut(); }
    void Dismiss() override;

private:
    void Init(const League& league, int openMedal, Bought callback);
    int MissingMedals() const;
    void BuyDifficulty();
    void Purchase();
    static void GrantMedals(int count, Ref<DifficultyPurchaseConfirmationDialog> dialog);

    LeagueEmblem _emblem;
    Ref<Label> difficultyText, difficultyPriceText;
    Ref<Button> buyButton;
    League _league;
    int _openMedalCount = 0;
    Bought _callback;
    bool _probing = false, _difficultyBought = false;
};
