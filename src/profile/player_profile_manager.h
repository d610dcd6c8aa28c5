#pragma once

#include "foundation/core/singletons.h"
#include "profile/player_profile.h"
#include "profile/player_profile_config.h"

class AvatarDatabase;
struct CatalogItem;
class FrameDatabase;
class IRandomNameGenerationStrategy;

// Decides where a player without a name is asked for one: once, at the place that an A/B variable names.
class PlayerProfileOnBoardingController : public Trackable {
public:
    NESTED_NAMED_ENUM(OnBoardingPlace, profileFirstOpen, lobbyOpenFtue, tournamentUnlock);
    static constexpr const char* ON_BOARDING_COMPLETE_FLAG = "pf:onboardingComplete";
    static constexpr const char* ON_BOARDING_ABTEST_DEFAULT = "";

    PlayerProfileOnBoardingController();

    static bool OnBoardingAvailable();
    bool CanShowOBordingProfileInPlace(OnBoardingPlace place) const;
    static void SetOnBoardingComplete();

private:
    void SetABTestData();

    std::string onBoardingType;
};

// Holds the player's profile, and changes it on the back end. Every call is static, and answers also where there is no
// manager: the player has no name then, and is never asked for one.
class PlayerProfileManager : public Singleton<PlayerProfileManager> {
public:
    NESTED_NAMED_ENUM(ChangeNameResult, Success, LengthRestrictionsCheckFailed, NotEnoughCoins, PurchaseError,
                      ProfanityCheckFailed, UnknownError, SameName, DeviceOffline);
    using OnBoardingPlace = PlayerProfileOnBoardingController::OnBoardingPlace;
    using NameHandler = std::function<void(ChangeNameResult)>;

    static constexpr const char* CUSTOMIZATION_AVATAR_ITEM_TAG = "CustomizationAvatarItem";
    static constexpr const char* CUSTOMIZATION_FRAME_ITEM_TAG = "CustomizationFrameItem";
    static constexpr const char* PORTRAIT_USER_DATA_KEY = "playerPortraitData";
    static constexpr const char* NAME_CHANGED_FREE_FLAG = "pf:nameChangedFree";
    static constexpr const char* ENTER_NAME_COUNT = "pf: enterRandonNAmeCount";
    static constexpr const char* ChangeNameItemId = "change.name";
    static constexpr std::size_t MinNameLength = 3, MaxNameLength = 14;  // in characters

    static inline Global<Event<>> ProfileUpdated;

    static void WorkAroundInitialization();
    void OnCreated() override;

    static const PlayerProfile& CurrentPlayerProfile() { return *currentPlayerProfile; }
    static void SetCurrentPlayerProfile(PlayerProfile profile);
    static void RefreshPlayerProfile();  // from the mirror

    static const ::AvatarDatabase& AvatarDatabase();
    static const ::FrameDatabase& FrameDatabase();

    // Chosen at its first use; in debug mode, at every use.
    static const PlayerProfileConfig& Config();
    static bool IsPlayerProfileEnabled() { return Config().PlayerProfileEnabled; }
    static ::HudConfig HudConfig() { return Config().HudConfig; }
    static ProfileWindowTabState GetStateForTab(ProfileWindowTab tab);
    static int GetStatisticUnlockLevel(std::string_view statisticName);

    // Free once, then for gems. The handler is called once: inside the call if nothing had to be sent. A change that
    // was paid for and didn't come about makes the next one free.
    static void ChangeName(std::string_view newName, NameHandler handler, bool ignoreFreeChangeAvailability);
    static bool FreeNameChangeAvailable();
    static bool CanBeShown(char32_t letter);                         // some have no shape in any of our fonts
    static void SetNameAfterLogin(std::string_view newName);         // only for a player who has none
    static std::string GetRandomName();                              // from the built-in list
    static IRandomNameGenerationStrategy& NameGenerationStrategy();  // reads its words at the first call
    static int RendomNameShowDialogCount();
    static void SetRendomNameShowDialogCount(int count);

    static bool CanShowNameOnBoarding(OnBoardingPlace place);
    static void SetOnBoardingComplete() { PlayerProfileOnBoardingController::SetOnBoardingComplete(); }

    static void ChangePortrait(PlayerPortrait newPortrait, std::function<void(bool)> handler);

    static bool IsAvatarCustomizationItem(const CatalogItem* item);
    static bool IsFrameCustomizationItem(const CatalogItem* item);
    static bool CheckForNullCatalogItem(const CatalogItem* item);

private:
    Routine AfterCreated();
    void OnAccountInfoUpdated();

    static inline Global<PlayerProfile> currentPlayerProfile;
    std::optional<PlayerProfileOnBoardingController> _playerProfileOnBoardingController;
};
