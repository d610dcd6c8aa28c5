#pragma once

#include "game/rules/transition_settings.h"
#include "table/transitions/transition_factory.h"

// A developer's tool for tuning card moves without a rebuild: writes their timings into the player's folder, and reads
// edited files back into a factory. A file that is missing or faulty changes nothing; curves are never touched.
class TransitionFactoryLogger {
public:
    // The factory must be initialised, and outlive this.
    explicit TransitionFactoryLogger(TransitionFactory& factory) : transitionFactory(factory) {}

    static std::string GetFileName(std::string_view name);
    static void SaveTransition(std::string_view name, const SmoothTransitionSettings& settings);
    static std::optional<SmoothTransitionSettings> LoadTransition(std::string_view name);

    void SaveDealTransition() const { SaveTransition(dealFileName, Kinds().dealFlip.settings); }
    void SaveSendPassTransition() const { SaveTransition(sendPassFileName, Kinds().sendPass.settings); }
    void SaveReceivePassTransition() const { SaveTransition(receivePassFileName, Kinds().receivePass.settings); }
    void SaveLocalPlayTransition() const { SaveTransition(localPlayFileName, Kinds().localPlay.settings); }
    void SaveOpponentPlayTransition() const { SaveTransition(opponentPlayFileName, Kinds().opponentPlay.settings); }
    void SaveTrickWonTransition() const { SaveTransition(trickWonFileName, Kinds().trickWon.settings); }

    void LoadDealTransition() { LoadInto(Kinds().dealFlip, dealFileName); }
    void LoadSendPassTransition() { LoadInto(Kinds().sendPass, sendPassFileName); }
    void LoadReceivePassTransition() { LoadInto(Kinds().receivePass, receivePassFileName); }
    void LoadLocalPlayTransition() { LoadInto(Kinds().localPlay, localPlayFileName); }
    void LoadOpponentPlayTransition() { LoadInto(Kinds().opponentPlay, opponentPlayFileName); }
    void LoadTrickWonTransition() { LoadInto(Kinds().trickWon, trickWonFileName); }

private:
    static constexpr std::string_view dealFileName = "dealFlip";
    static constexpr std::string_view sendPassFileName = "send_pass";
    static constexpr std::string_view receivePassFileName = "receive_pass";
    static constexpr std::string_view localPlayFileName = "local_play";
    static constexpr std::string_view opponentPlayFileName = "opponent_play";
    static constexpr std::string_view trickWonFileName = "trick_won";

    TransitionSettingsAsset& Kinds() const { return *transitionFactory.settings; }
    static void LoadInto(CardTransitionSettingsAsset& entry, std::string_view name);

    TransitionFactory& transitionFactory;
};
