#pragma once

#include "tournament/screens/tournament_dialog.h"

class CrownScrollBuilder;
struct SeasonConfig;

// Each of these two fills the active season's theme, or its months, into the "{0}" of the label beside it.
class UISeasonNameLabel : public Component {
public:
    void OnCreated() override;
};

class UISeasonPeriodLabel : public Component {
public:
    void OnCreated() override;
};

// A season's picture, name and state, with the crown that the player holds or held in it.
class UISeasonItem : public Component {
public:
    static void Build(SceneObject& root);
    // A season without art removes its row.
    void SetupItem(const SeasonConfig& config);

private:
    void SetActiveSeasonState(const std::string& id, bool active);
    void SetCrownImage(const SeasonConfig& config);
    void SetStateText(const SeasonConfig& config);

    Ref<Image> seasonImage, activeSeasonImage, crownImage, _emptyPlace;
    Ref<SceneObject> activeSeasonBorderObject, activeSeasonArrowObject;
    Ref<Label> seasonNameLabel, seasonStateLabel;
};

// This season's crowns, and the seasons around it.
class UICrownSeasonDialog : public TournamentDialog {
public:
    static void Show();

    static void Build(SceneObject& root);
    void ShowHowToPlayDialog();

private:
    void SetupDialog();
    void CreateSeasonItems();
    void SetBottomText();
    static bool CheckForStartTimer();
    static bool CheckForFinishTimer();

    Ref<CrownScrollBuilder> crownScrollBuilder;
    Ref<SceneObject> bottonInfoTextRect, seasonAssetTransform;
    Ref<Label> infoTpurnamentText;
    Ref<CountdownTimer> countdownTimer;
};

// The crown with which the player ends a season.
class CrownSeasonEndDialog : public TournamentDialog {
public:
    static void Show(Callback callback, int crownLevel);

    static void Build(SceneObject& root);
    void CloseDialog() override { CloseAtOnce(); }

private:
    Ref<Image> crownImage;
};
