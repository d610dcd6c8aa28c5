/*
 * Keeps the player's name and portrait in step with the back end, and serves the profile's config
 * and the portrait databases. A login, or news of the account, rebuilds the shared profile from
 * data mirrored locally. Changes go to the back end first and reach the profile through
 * SetCurrentPlayerProfile once they are stored, which raises ProfileUpdated. A change of name
 * passes ChangeName's local checks and becomes a NameChange, which renames at once or first checks
 * price and name and then buys. Names from a Facebook or Apple login take the same path, free of
 * charge.
 */
#include "profile/player_profile_manager.h"

#include "analytics/ombrix_analytics.h"
#include "analytics/variable_manager.h"
#include "backend/account_records.h"
#include "backend/authorization_manager.h"
#include "backend/catalog_records.h"
#include "backend/facebook_manager.h"
#include "backend/play_fab_data_store.h"
#include "backend/play_fab_manager.h"
#include "backend/title_data.h"
#include "engine/system/assets.h"
#include "engine/system/preferences.h"
#include "engine/system/unicode.h"
#include "engine/text/font.h"
#include "foundation/core/app_controller.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/storage_manager.h"
#include "foundation/logging/log_utils.h"
#include "profile/portrait_databases.h"
#include "profile/random_names.h"
#include "services/cloud/cloud_session.h"
#include "store/currency_manager.h"
#include "store/purchase_manager.h"

namespace {

using Manager = PlayerProfileManager;
using Result = Manager::ChangeNameResult;

constexpr const char* kName = "PlayerProfileManager";

const Template managerTemplate(kName, [](SceneObject& root) { root.Add<Manager>(); });

Global<std::optional<PlayerProfileConfig>> config;

struct PortraitDatabases {
    AvatarDatabase avatars;
    FrameDatabase frames;
    void Describe(JsonFields& fields) {
        fields("AvatarDatabase", avatars, JsonFields::Required)("FrameDatabase", frames, JsonFields::Required);
    }
};

Global<std::optional<PortraitDatabases>> databases;

// Reads both databases at the first call and keeps them, so the references handed out later point
// into databases.
const PortraitDatabases& Databases() {
    if (!*databases) databases = Assets::Load<Json>("client_values").As<PortraitDatabases>();
    return **databases;
}

// Asks nothing of the back end. Without a model the name is empty, and without a stored portrait
// Parse gets empty text.
PlayerProfile MirroredProfile() {
    const auto& model = PlayFabDataStore::playerProfile();
    return {model ? model->DisplayName : "",
            PlayerPortrait::Parse(PlayFabManager::GetUserDataByKey(Manager::PORTRAIT_USER_DATA_KEY).value_or(""))};
}

bool CanAfford(const CatalogItem& item) {
    return CurrencyManager::CurrentBalance() >=
           PurchaseManager::GetCurrencyCost(PurchaseManager::GemsCurrencyID, &item);
}

Result ResultOf(const PlayFabError& error) {
    return error.Error == PlayFabErrorCode::ProfaneDisplayName ? Result::ProfanityCheckFailed : Result::UnknownError;
}

// One change of name, from the local checks on. Each step hands a copy to the next.
struct NameChange {
    // Decides what a successful rename does to the flag of the free change: Nothing leaves it
    // alone, the other two set it.
    enum class Cost { Nothing, TheFreeChange, Gems };

    void Rename() const {
        // The lambdas copy the whole NameChange, because the one that ChangeName builds is a
        // temporary that may be gone when the answer comes.
        PlayFabManager::UpdateUserName(
            name, [*this](const UpdateUserTitleDisplayNameResult& result) { OnRenamed(result.DisplayName); },
            [*this](const PlayFabError& error) {
                const Result result = ResultOf(error);
                // A profane name uses up the free change as well. After a purchase the flag stays
                // cleared, so a player who paid can try another name for nothing.
                if (result == Result::ProfanityCheckFailed && cost == Cost::TheFreeChange) SetFreeChangeUsed(true);
                report(result);
            });
    }

    // Takes the name as the back end stored it, which may differ from the one sent, and keeps the
    // portrait held at that moment. The report comes last, so a handler already sees the new name.
    void OnRenamed(const std::string& stored) const {
        Manager::SetCurrentPlayerProfile({stored, Manager::CurrentPlayerProfile().Portrait()});
        if (cost != Cost::Nothing) SetFreeChangeUsed(true);
        Manager::SetOnBoardingComplete();
        report(Result::Success);
    }

    // First half of a paid change: a missing item or too few gems ends it before anything is sent.
    // The item is kept by pointer until the answer, so it has to outlive the request.
    void CheckPrice(const CatalogItem* item) const {
        if (!item) return report(Result::PurchaseError);
        if (!CanAfford(*item)) return report(Result::NotEnoughCoins);
        // Nobody pays for a name that the back end won't take.
        PlayFabManager::Session().Send("CheckDisplayName", Json::Object{{"DisplayName", name}},
                                       [*this, item](const services::CloudAnswer& answer) {
                                           answer.error ? report(ResultOf(*answer.error)) : Buy(*item);
                                       });
    }

    // Checks the balance a second time, as gems may have been spent elsewhere while the name was
    // being checked.
    void Buy(const CatalogItem& item) const {
        // The purchase would give no answer.
        if (!CanAfford(item)) return report(Result::NotEnoughCoins);
        // Clearing the flag has to come before Rename: OnRenamed sets it again on success, and if
        // the rename fails it is still clear, which is what makes the next change free.
        const auto onBought = [*this](bool success) {
            if (!success) return report(Result::PurchaseError);
            SetFreeChangeUsed(false);  // until the name has changed, the player is owed one
            Rename();
        };
        PurchaseManager::PurchaseItemByGems("", item.ItemId, 1, "profile", "", onBought, nullptr, false);
    }

    static void SetFreeChangeUsed(bool used) { PlayFabManager::SetFlag(Manager::NAME_CHANGED_FREE_FLAG, used); }

    std::string name;
    Cost cost;
    Manager::NameHandler report;
};

const IAccountInfo& Links() { return AuthorizationManager::Instance().AccountInfo(); }

// Whoever signs in names the player only once the account is linked to them: it may go no further than a look.
void FacebookManagerOnLoginCompleted(const FacebookManager::UserProfile& facebookProfile) {
    if (!Links().LoginedToFacebook()) return;
    Manager::SetOnBoardingComplete();
    Manager::SetNameAfterLogin(facebookProfile.first_name.empty() ? facebookProfile.name : facebookProfile.first_name);
}

}  // namespace

// If analytics isn't ready, the variable is read once it is. Until then onBoardingType equals no
// place's name, so the player isn't asked.
PlayerProfileOnBoardingController::PlayerProfileOnBoardingController() {
    if (Ombrix::Analytics::IsReady()) {
        SetABTestData();
    } else {
        Ombrix::Analytics::onInitializationComplete->Add(this, &PlayerProfileOnBoardingController::SetABTestData);
    }
}

void PlayerProfileOnBoardingController::SetABTestData() {
    onBoardingType = Ombrix::Analytics::GetVariable("userNameOnboardingVariant", ON_BOARDING_ABTEST_DEFAULT);
}

bool PlayerProfileOnBoardingController::OnBoardingAvailable() {
    return !PlayFabManager::GetFlag(ON_BOARDING_COMPLETE_FLAG) && Manager::CurrentPlayerProfile().IsNameDefault();
}

// The variable holds a place by its enumerator's name, letter for letter: renaming an
// OnBoardingPlace breaks the match with values already in use.
bool PlayerProfileOnBoardingController::CanShowOBordingProfileInPlace(OnBoardingPlace place) const {
    return OnBoardingAvailable() && EnumName(place) == onBoardingType;
}

void PlayerProfileOnBoardingController::SetOnBoardingComplete() {
    PlayFabManager::SetFlag(ON_BOARDING_COMPLETE_FLAG, true);
}

void PlayerProfileManager::WorkAroundInitialization() {
    Templates::Instantiate(kName);
    LogUtils::Log("Initialize PlayerProfile", "red");
}

// A second manager destroys itself before it registers anything, so handlers are added once and
// the first one's state stays.
void PlayerProfileManager::OnCreated() {
    if (Instance()) return Object().Destroy();
    Singleton::OnCreated();
    StartRoutine(AfterCreated());
    Object().KeepAcrossLoads();
}

Routine PlayerProfileManager::AfterCreated() {
    // Made first, because CanShowNameOnBoarding dereferences it as soon as there is an instance.
    _playerProfileOnBoardingController.emplace();
    PlayFabManager::onLogin->Add(this, RefreshPlayerProfile);
    FacebookManager::OnLoginCompleted->Add(this, FacebookManagerOnLoginCompleted);
    NotificationManager::AddObserver(AuthorizationManager::UPDATE_ACCOUNT_INFO, this,
                                     [this](const Notification&) { OnAccountInfoUpdated(); });
    co_await NextFrame{};
    RefreshPlayerProfile();
}

// Compares before it sets, so that news which changes neither name nor portrait raises no
// ProfileUpdated. This has to precede the login names: SetNameAfterLogin looks at the current
// profile to see whether the player has a name.
void PlayerProfileManager::OnAccountInfoUpdated() {
    Log::Info(Format("[{0}] OnAccountInfoUpdated", kName));
    // It may be another account now, and one that has a name.
    if (const PlayerProfile profile = MirroredProfile(); profile != CurrentPlayerProfile())
        SetCurrentPlayerProfile(profile);
    if (FacebookManager::IsSignedIn()) FacebookManagerOnLoginCompleted(*FacebookManager::CurrentUser());
    const auto appleName = StorageManager::LocalValue<std::string>(StorageManager::AppleUserNameKey);
    if (appleName.empty() || !Links().LoginedToApple()) return;
    Log::Info(Format("[{0}] OnAccountInfoUpdated. SIWA name: {1}", kName, appleName));
    SetNameAfterLogin(appleName);
}

void PlayerProfileManager::SetCurrentPlayerProfile(PlayerProfile profile) {
    currentPlayerProfile = std::move(profile);
    ProfileUpdated->InvokeGuarded("PlayerProfileManager.ProfileUpdated");
}

void PlayerProfileManager::RefreshPlayerProfile() { SetCurrentPlayerProfile(MirroredProfile()); }

const AvatarDatabase& PlayerProfileManager::AvatarDatabase() { return Databases().avatars; }
const FrameDatabase& PlayerProfileManager::FrameDatabase() { return Databases().frames; }

// An id that the title data lacks gives a default config, which outside debug mode is then kept
// like any other. In debug mode each call replaces the value, so hold nothing inside it across
// calls.
const PlayerProfileConfig& PlayerProfileManager::Config() {
    if (*config && !AppController::IsDebug()) return **config;
    const std::string id = VariableManager::GetVariable("playerProfileConfigId", "ProfileEnabled_Default");
    const auto& configs = PlayFabManager::TitleData().playerProfileConfigs;
    return config->emplace(configs && configs->contains(id) ? configs->at(id) : PlayerProfileConfig());
}

ProfileWindowTabState PlayerProfileManager::GetStateForTab(ProfileWindowTab tab) {
    const ProfileWindowTabState* state = Config().TabsConfig.Find(tab);
    return state ? *state : ProfileWindowTabState::Hidden;
}

int PlayerProfileManager::GetStatisticUnlockLevel(std::string_view statisticName) {
    const int* level = Config().StatisticsUnlockLevel.Find(statisticName);
    return level ? *level : 1;
}

void PlayerProfileManager::ChangeName(std::string_view newName, NameHandler handler,
                                      bool ignoreFreeChangeAvailability) {
    Log::Info(Format("[{0}] ChangeName: {1}, ignoreFreeChangeAvailability: {2}", kName, newName,
                     ignoreFreeChangeAvailability));
    // Trimmed before it is measured: "  Al  " has 2 characters left and fails the minimum of 3.
    const std::string name = Unicode::Trim(newName);
    const std::size_t length = Unicode::Length(name);
    // Name() gives "Player" for an unnamed player, so typing that also ends here.
    if (name == CurrentPlayerProfile().Name()) return handler(Result::SameName);
    if (length < MinNameLength || length > MaxNameLength) return handler(Result::LengthRestrictionsCheckFailed);
    if (!PlayFabManager::IsLoggedIn()) return handler(Result::DeviceOffline);
    if (RandomNames::IsRejected(name)) return handler(Result::ProfanityCheckFailed);

    using enum NameChange::Cost;
    if (ignoreFreeChangeAvailability) return NameChange{name, Nothing, handler}.Rename();
    if (FreeNameChangeAvailable()) return NameChange{name, TheFreeChange, handler}.Rename();
    PurchaseManager::GetCatalogItem(ChangeNameItemId, [change = NameChange{name, Gems, handler}](
                                                          const CatalogItem* item) { change.CheckPrice(item); });
}

bool PlayerProfileManager::FreeNameChangeAvailable() { return !PlayFabManager::GetFlag(NAME_CHANGED_FREE_FLAG); }

// Fonts also list letters that leave no ink: a name of these looks like none.
bool PlayerProfileManager::CanBeShown(char32_t letter) {
    Typeface& own = Fonts::Get("Name");
    Typeface* const face = own.Has(letter) ? &own : Fonts::FallbackFor({&letter, 1});
    return face && face->Rasterise({letter}, 32).width > 0;
}

void PlayerProfileManager::SetNameAfterLogin(std::string_view newName) {
    Log::Info(Format("[{0}] SetNameAfterLogin: {1}", kName, newName));
    std::u32string letters = Unicode::Decode(newName);
    // Spaces leave no ink either, but they part the words, so they are spared.
    std::erase_if(letters, [](char32_t letter) { return letter != ' ' && !CanBeShown(letter); });
    // Fits the name to ChangeName's limits: 20 characters are cut to 14, and further down "Jo" is
    // filled up to "Jo0".
    std::string name = Unicode::Left(Unicode::Trim(Unicode::Encode(letters)), MaxNameLength);
    // The name is empty when no letter could be shown; padding it would call the player "000".
    if (!CurrentPlayerProfile().IsNameDefault() || name.empty()) return;
    while (Unicode::Length(name) < MinNameLength) name += '0';
    const auto logResult = [](Result result) {
        const std::string text = Format("SetNameAfterLogin result: {0}", result);
        result == Result::Success ? Log::Info(text) : Log::Error(text);
    };
    // True, so a name that the player didn't type costs neither gems nor the free change.
    ChangeName(name, logResult, true);
}

IRandomNameGenerationStrategy& PlayerProfileManager::NameGenerationStrategy() {
    static Global<std::optional<CsvResourceNameGenerationStrategy>> strategy;
    if (!*strategy) strategy->emplace("Profile/NameGeneration");
    return **strategy;
}

std::string PlayerProfileManager::GetRandomName() { return RandomNames::Draw(); }
int PlayerProfileManager::RendomNameShowDialogCount() { return Preferences::GetInt(ENTER_NAME_COUNT); }
void PlayerProfileManager::SetRendomNameShowDialogCount(int count) { Preferences::SetInt(ENTER_NAME_COUNT, count); }

bool PlayerProfileManager::CanShowNameOnBoarding(OnBoardingPlace place) {
    return Instance() && Instance()->_playerProfileOnBoardingController->CanShowOBordingProfileInPlace(place);
}

// The checks run from the local ones to the network: a locked part fails even if it is in use now,
// and an unchanged portrait succeeds offline, with nothing sent.
void PlayerProfileManager::ChangePortrait(PlayerPortrait newPortrait, std::function<void(bool)> handler) {
    if (newPortrait.Avatar().Unlockable.IsLocked() || newPortrait.Frame().Unlockable.IsLocked()) {
        Log::Error("Cannot update portrait. Either Avatar or frame is locked (or both)");
        return handler(false);
    }
    if (newPortrait == CurrentPlayerProfile().Portrait()) {
        Log::Info("New portrait is the same as the old one. Doing nothing...");
        return handler(true);
    }
    if (!PlayFabManager::IsLoggedIn()) {
        Log::Error("Cannot update portrait. Not logged in");
        return handler(false);
    }
    PlayFabManager::SetUserData({{PORTRAIT_USER_DATA_KEY, newPortrait.ToJson().Dump()}}, [=](bool success) {
        // With is applied to the profile of this moment, so a name that changed while the request
        // was under way is kept.
        if (success) SetCurrentPlayerProfile(CurrentPlayerProfile().With(newPortrait));
        handler(success);
    });
}

// True for an item that exists and has at least one tag; null gives false.
bool PlayerProfileManager::CheckForNullCatalogItem(const CatalogItem* item) { return item && !item->Tags.empty(); }

bool PlayerProfileManager::IsAvatarCustomizationItem(const CatalogItem* item) {
    return item && item->HasTag(CUSTOMIZATION_AVATAR_ITEM_TAG);
}

bool PlayerProfileManager::IsFrameCustomizationItem(const CatalogItem* item) {
    return item && item->HasTag(CUSTOMIZATION_FRAME_ITEM_TAG);
}
