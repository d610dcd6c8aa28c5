#pragma once

#include "ui/house/pieces.h"

// One line or tile of statistics. It shows "-" until it is given a value.
class PlayerProfileStatisticText : public Component {
public:
    explicit PlayerProfileStatisticText(Ref<Label> value) : _value(std::move(value)) {}

    void SetState(bool state) { Object().SetActive(state); }
    void SetAmount(int amount);
    void SetAmount(double amount);    // with two decimals; NaN is 0
    void SetPercent(double percent);  // of a fraction; NaN is 0
    void SeString(std::string_view text);

private:
    Ref<Label> _value;
};

// A page of the profile window. It fills itself once.
class PlayerProfileInfo : public Component {
public:
    virtual void Initialize() = 0;

protected:
    // Under the name by which the configuration gives it a level.
    PlayerProfileStatisticText& Register(std::string statisticName, PlayerProfileStatisticText& text);
    // Shows the lines whose level the player has reached, and hides the others.
    void SetStatisticTextState() const;

private:
    OrderedMap<std::string, Ref<PlayerProfileStatisticText>> _lines;
};

// These three go on a page of 816 x 644.

class PlayerProfileInfoPanel : public PlayerProfileInfo {
public:
    static PlayerProfileInfo& AddTo(SceneObject& page);
    void Initialize() override;

private:
    void OnProfileUpdated();

    Ref<Label> playerName, playerPlayFabId, levelText;
};

class PlayerProfileGameStats : public PlayerProfileInfo {
public:
    static PlayerProfileInfo& AddTo(SceneObject& page);
    void Initialize() override;

private:
    Ref<PlayerProfileStatisticText> winRateText, totalGameText, gamesWonText, gamesLostText, winStreakText,
        bestWinStreakText, avgHandPointsText;
};

class PlayerProfileActivityStats : public PlayerProfileInfo {
public:
    struct Crowns {
        int points = 0;
        std::string text;  // "7/30"
    };

    static PlayerProfileInfo& AddTo(SceneObject& page);
    void Initialize() override;

    static Crowns GetCrownPoints();  // of all listed seasons
    static int GetTotalMedalCollected();

private:
    Ref<PlayerProfileStatisticText> medalsCollectedText, challengesCompletedGameText, dailyGoalsCompletedText,
        tourneyPointsCollectedText, avgTourneyScoreText, bestTourneyScoreText, tournamentsWonText,
        tournamentsSilverMedalText, tournamentBronzeMedalsText, bestLeaderboardScoreText, avgLeaderboardScoreText,
        crownPointsCollectedText, crownCollectedText;
    Ref<SceneObject> _list;
};

// On a page of 1120 x 644.
class PlayerProfileLeagueStat : public PlayerProfileInfo {
public:
    static PlayerProfileInfo& AddTo(SceneObject& page);
    void Initialize() override;

private:
    Ref<Label> leagueText;
    Ref<PlayerProfileStatisticText> medalCollectedText, gamesPlayedText, winRateText, bestWinRateText;
};
