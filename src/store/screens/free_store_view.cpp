#include "store/screens/free_store_view.h"

#include "foundation/audio/sound_manager.h"
#include "foundation/util/date_utils.h"
#include "store/free_store_manager.h"
#include "store/offers/perk_manager.h"
#include "store/screens/store_cards.h"
#include "ui/house/house.h"

using namespace house;

namespace {

constexpr const char* kGardenVariant = "idFreeStoreView_Garden";
constexpr float kPlaqueLine = -336;

// Whole days are not shown.
std::string TimeLeftText(const ActivePerk& perk) { return FormatDate(UtcTime(perk.TimeLeft()), "HH:mm:ss"); }

SceneObject& AddOffer(SceneObject& panel, float x, Sprite window, Sprite picture) {
    SceneObject& offer = AddRow(panel, {{474, 612}, {x, -430}, anchor::Top}).Object();
    AddPicture(offer, window, {{438, 321}, {0, -178}, anchor::Top});
    AddPicture(offer, picture, {{380, 330}, {0, -142}, anchor::Top});
    return offer;
}

Label& AddDescription(SceneObject& offer) { return AddText(offer, "", type::Name(42), Box::Band(60, 426, 20)); }

StockButton& AddWatchButton(SceneObject& offer) {
    return AddButton(offer, ButtonKind::Gold, "WATCH", {{380, kTileButton}, {0, 78}, anchor::Bottom});
}

Ref<FreeStoreView> ShowSample(std::shared_ptr<ActivePerk> perk) {
    const auto view = Templates::Instantiate<FreeStoreView>(kGardenVariant);
    view->Init(3, std::move(perk));
    return view;
}

const Template gardenVariant(kGardenVariant, FreeStoreView::Build);
const Sample gardenSample(kGardenVariant, [](SceneObject&) { ShowSample(nullptr); });
const Sample doubledSample("FreeStoreWhileDoubled", [](SceneObject&) {
    const auto perk = std::make_shared<ActivePerk>();
    perk->expiryDate = Clock::UtcNow() + std::chrono::seconds(2538);
    ShowSample(perk);
});

}  // namespace

void FreeStoreView::Build(SceneObject& root) {
    auto& view = root.Add<FreeStoreView>();
    root.Add<PlaySoundOnAwake>("DialogOpen");
    DialogPanel panel(root, {1100, 800});
    view.BuildGemOffer(AddOffer(panel.Object(), -253, "store_window_large", "gems_3"));
    view.BuildExperienceOffer(AddOffer(panel.Object(), 253, "store_window_night", "xp_double"));
    panel.Ribbon("FREE STORE");
    view._dismissButton = panel.CloseButton();
}

void FreeStoreView::BuildGemOffer(SceneObject& offer) {
    _gemsCountText = AddAmountPlaque(offer, "gem", {{220, 74}, {0, kPlaqueLine}, anchor::Top});
    _earnGemsText = AddDescription(offer);
    StockButton& watch = AddWatchButton(offer);
    watch.SetSymbol("watch", {54, 54});
    _watchForGemsButton = watch;
}

void FreeStoreView::BuildExperienceOffer(SceneObject& offer) {
    SceneObject& example = AddNightPanel(offer, {{380, 74}, {0, kPlaqueLine}, anchor::Top}).Object();
    AddText(example, "50 XP", type::Number(38).Colored(color::OnNightSoft), {{130, 60}, {-110, 2}});
    AddPicture(example, "arrow_right", {{40, 40}, {-24, 2}});
    AddText(example, "100 XP", type::Number(45).Colored(color::Gold), {{170, 60}, {86, 2}});
    _expExpampleContainer = example;

    _timerContainer = AddNightPanel(offer, {{288, 74}, {20, kPlaqueLine}, anchor::Top}).Object();
    AddPicture(*_timerContainer, "countdown_clock", {{107, 107}, {0, 6}, anchor::Left});
    _timeLeftText = AddText(*_timerContainer, "", type::Number(46).Colored(color::Gold), {{220, 60}, {22, 2}});

    _doubleExpDescription = AddDescription(offer);
    StockButton& watch = AddWatchButton(offer);
    _watchIcon = watch.SetSymbol("watch", {54, 54}).Object();
    _watchForExpButton = watch;
}

void FreeStoreView::OnCreated() {
    _watchForGemsButton->onClick.Add(this, [this] { WatchForGemsClicked.Invoke(); });
    _watchForExpButton->onClick.Add(this, [this] { WatchForExpClicked.Invoke(); });
    _dismissButton->onClick.Add(this, &FreeStoreView::CloseDialog);
    TakeBackKey([this] { CloseDialog(); });
    PresentableCanvas::OnCreated();
}

void FreeStoreView::OnFirstFrame() {
    if (!IsClosing()) AnimateIn();
}

void FreeStoreView::Init(int gemsCount, std::shared_ptr<ActivePerk> boostExpPerk) {
    _earnGemsText->SetText(Format("Earn {0} Gems!", gemsCount));
    _gemsCountText->SetText(Format("+{0}", gemsCount));
    SetBonusExpState(std::move(boostExpPerk));
    UpdateTimer();
}

void FreeStoreView::SetBonusExpState(std::shared_ptr<ActivePerk> boostExpPerk) {
    _boostExpPerk = std::move(boostExpPerk);
    const bool isRunning = _boostExpPerk != nullptr;
    _doubleExpDescription->SetText(isRunning ? ExpActiveDescription : ExpNotActiveDescription);
    _expExpampleContainer->SetActive(!isRunning);
    _watchForExpButton->SetInteractable(!isRunning);  // which also greys its text and silences it
    _watchIcon->SetActive(!isRunning);
    _timerContainer->SetActive(isRunning);
}

void FreeStoreView::UpdateTimer() {
    if (_boostExpPerk) _timeLeftText->SetText(TimeLeftText(*_boostExpPerk));
}

void FreeStoreView::CloseDialog() {
    if (IsClosing()) return;
    AnimateOut();
    DialogClosed.Invoke();
}

void DoubleExpTimer::AddTo(SceneObject& parent, const Box& box) {
    SceneObject::Build("DoubleExpTimer", parent, [&box](SceneObject& holder) {
        Label& label = AddPlaque(holder.Stretch(), "", box);
        SceneObject& plaque = *label.Object().Parent();
        // What runs out; the free store itself stays open.
        AddPicture(plaque, "xp_double", {{76, 66}, {22, 0}, anchor::Left});
        label.Object().SetOffsets({58, 6}, {-10, -2});
        plaque.SetActive(false);
        holder.Add<DoubleExpTimer>()._timer = label;
    });
}

void DoubleExpTimer::OnFrame() {
    const std::shared_ptr<ActivePerk> perk = FreeStoreManager::XpBonusPerk();
    const bool isShown = perk && FreeStoreManager::FreeStoreEnabled();
    _timer->Object().Parent()->SetActive(isShown);
    if (isShown) _timer->SetText(TimeLeftText(*perk));
}
