/*
 * Turns the club's remote variables into texts and numbers, and runs two things on them: a
 * promotion period with an end date, and a counter that spaces out banners. Both keep their state
 * in Preferences, so it carries over from one launch to the next, and both write the member and
 * the stored value together. Activate fixes the end date once and starts a routine that polls
 * until then and posts PromoDurationEndEvent. The two controllers ask for their variables at each
 * use, while ABTestSubscriptions copies them when it is made.
 */
#include "store/club/club_promo.h"

#include "analytics/variable_manager.h"
#include "backend/play_fab_manager.h"
#include "backend/title_data.h"
#include "engine/system/preferences.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/routine_host.h"
#include "foundation/logging/log_channels.h"
#include "foundation/util/date_utils.h"
#include "store/club/club_subscription_manager.h"
#include "store/club/dovrane_club_config.h"
#include "store/club/dovrane_club_visuals.h"

namespace {

using Variable = ABTestPredefinedVariable;

// A stored date counts tenths of a microsecond from the first day of the year 1.
constexpr LocalTime kFirstTick(kZeroDate.time_since_epoch());
// Duration counts milliseconds here. The default period of 1440 minutes is 86,400,000 of them, or
// 864,000,000,000 ticks, which is why the arithmetic needs 64 bits.
constexpr long long kTicksPerMillisecond = 10'000;

// A text that isn't a number counts as 0. For the promotion that means an end at the moment it
// begins, for the banner no spacing at all.
long long NumberOf(const IAbTestSubscriptions& variables, AbSubscriptionVariables variable) {
    return ParseInteger(variables.GetAbTestVariable(variable)).value_or(0);
}

}  // namespace

std::string PlayFabABTestSubscriptions::GetAbTestVariable(AbSubscriptionVariables subscriptionVariable) const {
    switch (subscriptionVariable) {
        case AbSubscriptionVariables::DovraneClubSubscriptionBasicID:
            return VariableManager::GetVariable(Variable::HeartsClubSubscriptionID,
                                                DEFAULT_DOVRANE_CLUB_SUBSCRIPTION_ID);
        case AbSubscriptionVariables::SubscriptionPromoDuration:
            return ToText(VariableManager::GetVariable(Variable::SubscriptionPromoDurationMinutes,
                                                       DEFAULT_SUBSCRIPTION_PROMO_DURATION));
        case AbSubscriptionVariables::DovraneClubBannerPeriod:
            return ToText(VariableManager::GetVariable(Variable::DovraneClubBannerDisplayCount,
                                                       DEFAULT_DOVRANE_CLUB_BANNER_PERIOD));
    }
    return {};
}

ABTestSubscriptions::ABTestSubscriptions() {
    const std::string id =
        VariableManager::GetVariable("dovraneClubSubscriptionConfigID", DEFAULT_DOVRANE_CLUB_SUBSCRIPTION_ID);
    const auto& configs = PlayFabManager::TitleData().dovraneClubSubscriptionConfig;
    // Missing title data and an id that isn't listed end alike, in a config made from the id
    // alone.
    const DovraneClubConfig* listed = configs ? configs->Find(id) : nullptr;
    const DovraneClubConfig config = listed ? *listed : DovraneClubConfig{id, {}, {}};
    DovraneClubSubscriptionBasicID = config.basicIAP;
    DovraneClubSubscriptionSaleNewID = config.newPlayerSale;
    DovraneClubSubscriptionSaleResubID = config.resubscriptionSale;
    SubscriptionPromoDuration =
        VariableManager::GetVariable(Variable::SubscriptionPromoDurationMinutes, DEFAULT_SUBSCRIPTION_PROMO_DURATION);
    DovraneClubBannerPeriod =
        VariableManager::GetVariable(Variable::DovraneClubBannerDisplayCount, DEFAULT_DOVRANE_CLUB_BANNER_PERIOD);
}

SubscriptionPromoDurationController::SubscriptionPromoDurationController(const IAbTestSubscriptions& variables)
    : _variables(variables) {
    // Without a readable date the ticks are 0, a moment long past, so PromoFinished gives false.
    // The division drops anything below a millisecond: 25,000 ticks become 2.
    const long long ticks = ParseInteger(Preferences::GetString(FINISH_PROMO_DATE)).value_or(0);
    finishPromoDate = kFirstTick + Duration(ticks / kTicksPerMillisecond);
    const LogChannel& log = SubscriptionLogicCommand::Instance();
    log.AddLog("SubscriptionPromoDurationController init");
    log.AddLog(ShowedEarlier() ? "finishPromoDate : " + GetFinishPromoDate() : "No local saved data");
}

bool SubscriptionPromoDurationController::ShowedEarlier() { return Preferences::HasKey(FINISH_PROMO_DATE); }

std::string SubscriptionPromoDurationController::GetFinishPromoDate() const { return FormatDate(finishPromoDate); }

void SubscriptionPromoDurationController::Activate() {
    // A stored date isn't moved, so calling this at every launch doesn't lengthen the period. A
    // member leaves before anything is stored, so a later call can still begin it.
    if (!ShowedEarlier()) {
        if (SubscriptionInfoController().IsSubscribed()) return;
        const std::chrono::minutes period(NumberOf(_variables, AbSubscriptionVariables::SubscriptionPromoDuration));
        SetFinishPromoDate(Clock::LocalNow() + period);
    }
    // One routine per controller is enough. If the stored date has already passed, it posts the
    // event without a wait.
    if (!_watch) _watch = RoutineHost::Instance().StartRoutine(CheckPromoDurationEnd());
}

Routine SubscriptionPromoDurationController::CheckPromoDurationEnd() {
    while (PromoFinished()) co_await Seconds{UpdateTimeDuration};
    PostPromoDurationEndEvent();
}

// Observers still see the planned end date, since FinishPromo replaces it with the present only
// after the event. The key stays in Preferences, which keeps Activate from beginning a second
// period.
void SubscriptionPromoDurationController::PostPromoDurationEndEvent() {
    NotificationManager::PostNotification(PromoDurationEndEvent);
    FinishPromo();
}

void SubscriptionPromoDurationController::SetFinishPromoDate(LocalTime date) {
    finishPromoDate = date;
    Preferences::SetString(FINISH_PROMO_DATE, ToText((date - kFirstTick).count() * kTicksPerMillisecond));
}

DovraneClubBannerPeriodController::DovraneClubBannerPeriodController(const IAbTestSubscriptions& variables)
    : _variables(variables), alreadyShownCount(Preferences::GetInt(SHOWN_BANNER_COUNTER)) {
    SubscriptionLogicCommand::Instance().AddLog("DovraneClubBannerPeriodController");
    SubscriptionLogicCommand::Instance().AddLog(Format("_alreadyShownCount : {0}", alreadyShownCount));
}

// With a period of 5 and a count of 0, four calls raise the count to 4 and return false; the fifth
// returns true and sets it back to 0. A period of 0 lets the banner through and leaves the count
// alone.
bool DovraneClubBannerPeriodController::CheckOnShow() {
    const long long period = NumberOf(_variables, AbSubscriptionVariables::DovraneClubBannerPeriod);
    if (period == 0) return true;
    const bool isDue = alreadyShownCount + 1LL >= period;
    SetCount(isDue ? 0 : alreadyShownCount + 1);
    return isDue;
}

void DovraneClubBannerPeriodController::ActivateBanner() {
    SetCount(VariableManager::GetVariable(Variable::SubscriptionPromoDurationMinutes, 0));
}

void DovraneClubBannerPeriodController::SetCount(int count) {
    alreadyShownCount = count;
    Preferences::SetInt(SHOWN_BANNER_COUNTER, count);
}
