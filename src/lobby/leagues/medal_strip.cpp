#include "lobby/leagues/medal_strip.h"

#include "engine/system/unicode.h"
#include "engine/ui/layout.h"
#include "foundation/core/notification_manager.h"
#include "lobby/leagues/league_manager.h"
#include "lobby/lobby_pieces.h"
#include "ui/house/controls.h"

using namespace house;

namespace {

constexpr float kHeadWidth = 170, kBesideSlots = 8;
constexpr float kSlotPitch = 54, kTightPitch = 46;
constexpr Vec2 kSlot{56, 67};
constexpr float kAbovePanel = 20;  // the emblems stand over its edge
constexpr float kFadeWidth = 24;
constexpr float kCelebrationSeconds = 2;

float SlotsWidth(int slots, float pitch) { return slots > 0 ? kSlot.x + (slots - 1) * pitch + 2 * kBesideSlots : 0; }

}  // namespace

OneMedalInProgress& OneMedalInProgress::AddTo(SceneObject& row) {
    SceneObject& object = AddBox(row, "Slot", {kSlot, {}, anchor::Left});
    auto& slot = object.Add<OneMedalInProgress>();
    Image& glow = AddPicture(object, "glow", {{150, 150}, {0, 6}}, color::Gold);
    glow.additive = true;
    slot.back1 = glow.Object();
    slot.point = AddPicture(object, "medal_slot", {kSlot}).Object();
    slot.medal = AddPicture(object, "medal", {kSlot}).Object();
    return slot;
}

// Where they overlap, the medals lie on the slots.
void OneMedalInProgress::ShowPoint() {
    Object().SetAsFirstSibling();
    point->SetActive(true);
    medal->SetActive(false);
    back1->SetActive(false);
}

void OneMedalInProgress::ShowMedal() {
    Object().SetAsLastSibling();
    point->SetActive(false);
    medal->SetActive(true);
    back1->SetActive(false);
    iOpen = true;
}

void OneMedalInProgress::OpenMedal() {
    if (std::exchange(iOpen, true)) return;
    Object().SetAsLastSibling();
    for (const Ref<SceneObject>& part : {point, medal, back1}) part->SetActive(true);
    back1->SetScale(0);
    medal->SetScale(0.6f);
    Tween::Sequence(this)
        .Insert(0, Tween::Scale(back1, 1, 0.5f))
        .Insert(0, Tween::Scale(point, 0, 0.2f))
        .CallAt(0.2f, [this] { point->SetActive(false); })
        .Insert(0, Tween::Scale(medal, 1.4f, 0.4f))
        .Insert(0.4f, Tween::Scale(medal, 1, 0.4f))
        .Insert(kCelebrationSeconds, Tween::Scale(back1, 0, 0.4f))
        .Call([this] { back1->SetActive(false); })
        .InRealTime();
}

ItemUnlockProgress& ItemUnlockProgress::AddTo(SceneObject& parent) {
    SceneObject& object = AddBox(parent, "League", {{0, ItemUnlockProgressBlock::kHeight}});
    object.SetPivot(anchor::Left);
    object.Add<HorizontalLayout>(0, anchor::Left);
    object.Add<SizeFitter>(SizeFitter::Fit::Width);
    auto& entry = object.Add<ItemUnlockProgress>();
    SceneObject& head = AddBox(object, "Head", {{kHeadWidth, ItemUnlockProgressBlock::kHeight}});
    entry._head = head.Add<CanvasGroup>();
    entry._emblem = LeagueEmblem::AddTo(head, {{84, 84}, {-4, 29}});
    entry.textNameLeague = AddText(head, "", type::Caption().Colored(color::OnNight), {{kHeadWidth, 32}, {0, -26}});
    entry.parentForMedals = AddBox(object, "Medals", {{0, ItemUnlockProgressBlock::kHeight}});
    return entry;
}

void ItemUnlockProgress::Setup(const League& league, const League* nextLeague, bool isCurrentDif, int newOpenMedal) {
    _league = league;
    if (nextLeague) _nextLeague = *nextLeague;
    _isCurrentDif = isCurrentDif;
    _openMedal = newOpenMedal;
    _emblem.Show(league);
    textNameLeague->SetText(Unicode::ToUpper(league.Name()));
    CreateMedal(isCurrentDif ? MedalsToNext() : 0);
}

void ItemUnlockProgress::CreateMedal(int medals) {
    parentForMedals->SetActive(medals > 0);
    for (int i = std::ssize(listOneMedalInProgress); i < medals; ++i) {
        OneMedalInProgress& slot = *listOneMedalInProgress.emplace_back(OneMedalInProgress::AddTo(*parentForMedals));
        slot.index = i;
        i < _openMedal ? slot.ShowMedal() : slot.ShowPoint();
    }
}

void ItemUnlockProgress::UpdateMedal() {
    for (const Ref<OneMedalInProgress>& slot : listOneMedalInProgress) {
        if (slot->index < _openMedal) {
            slot->OpenMedal();
        } else if (slot->iOpen) {  // the account has fewer than this device thought
            Tween::KillAll(slot.Get());
            slot->iOpen = false;
            slot->point->SetScale(1);
            slot->ShowPoint();
        }
    }
}

void ItemUnlockProgress::UpdateView(const LeagueProgressNotification& lpn,
                                    ItemUnlockProgressBlock& itemUnlockProgressBlock) {
    _openMedal = lpn.medalCount;
    UpdateMedal();
    if (lpn.medalsRemaining > 0 || !nextItemUnlockProgress) return;
    _isCurrentDif = false;
    nextItemUnlockProgress->_isCurrentDif = true;
    Timers::After(this, kCelebrationSeconds, [this, &itemUnlockProgressBlock] {
        HandOver();
        itemUnlockProgressBlock.UpdateHorizontalLayoutGroup();
    });
}

void ItemUnlockProgress::HandOver() {
    parentForMedals->SetActive(false);
    nextItemUnlockProgress->CreateMedal(nextItemUnlockProgress->MedalsToNext());
    PopUp(*nextItemUnlockProgress->parentForMedals);
}

void ItemUnlockProgress::Arrange(float headWidth, float slotPitch) {
    _head->Object().SetSize(Horizontal, headWidth);
    parentForMedals->SetSize(Horizontal, SlotsWidth(std::ssize(listOneMedalInProgress), slotPitch));
    for (const Ref<OneMedalInProgress>& slot : listOneMedalInProgress)
        slot->Object().SetAnchoredPosition({kBesideSlots + kSlot.x / 2 + slot->index * slotPitch, 0});
}

Ref<OneMedalInProgress> ItemUnlockProgress::GetNextOpenMedal() const {
    return _openMedal >= 0 && _openMedal < std::ssize(listOneMedalInProgress) ? listOneMedalInProgress[_openMedal]
                                                                              : nullptr;
}

ItemUnlockProgressBlock& ItemUnlockProgressBlock::AddTo(SceneObject& parent, const Box& box) {
    SceneObject& panel = AddNightPanel(parent, box).Object();
    panel.SetName("MedalStrip");
    auto& strip = panel.Add<ItemUnlockProgressBlock>();
    ScrollView& view =
        AddScrollList(panel, {{-20, kAbovePanel}, {0, kAbovePanel / 2}, anchor::Centre, {1, 1}}, Horizontal, 0);
    view.Content()->Get<HorizontalLayout>()->padding.top = kAbovePanel;
    view.onValueChanged.Add(&strip, [&strip](Vec2) { strip.FadeAtEdges(); });
    strip.mainRectTransform = panel;
    strip.scrollRect = view;
    strip.parent = view.Content();
    return strip;
}

void ItemUnlockProgressBlock::Setup(const IUserInfo*) {
    NotificationManager::AddObserver(LeagueManager::LeagueProgressUpdated, this,
                                     &ItemUnlockProgressBlock::LeagueProgressUpdated);
    NotificationManager::AddObserver(LeagueManager::LeagueFullUpdated, this,
                                     [this](const Notification&) { InstItemUnlockProgress(); });
    InstItemUnlockProgress();
}

void ItemUnlockProgressBlock::DestroyOld() {
    for (const Ref<ItemUnlockProgress>& entry : std::exchange(listItemUnlockProgress, {}))
        if (entry) entry->Object().Destroy();
}

void ItemUnlockProgressBlock::InstItemUnlockProgress() {
    DestroyOld();
    const LeagueInfo info = LeagueManager::Info();
    const std::vector<League>& leagues = LeagueManager::LeagueDefinitions().Leagues();
    for (const League& league : leagues) {
        ItemUnlockProgress& entry = ItemUnlockProgress::AddTo(*parent);
        const bool current = info.current() && info.current()->type == league.type;
        entry.Setup(league, &league == &leagues.back() ? nullptr : &league + 1, current, current ? info.medalCount : 0);
        if (!listItemUnlockProgress.empty()) listItemUnlockProgress.back()->nextItemUnlockProgress = entry;
        listItemUnlockProgress.emplace_back(entry);
    }
    Arrange();
    if (Current()) parent->SetAnchoredPosition({-ScrollToCentre(*scrollRect, RestingCentre()), 0});
    FadeAtEdges();
}

void ItemUnlockProgressBlock::LeagueProgressUpdated(const Notification& n) {
    const auto* lpn = std::any_cast<LeagueProgressNotification>(&n.data);
    if (!lpn || lpn->medalsRemaining < 0) return;
    const Ref<ItemUnlockProgress> current = Current();
    if (current && current->_league.type == lpn->leagueType) {
        if (current->openMedal() == lpn->medalCount) return;  // a sync tells the same again
        current->UpdateView(*lpn, *this);
        if (lpn->medalsRemaining > 0) MoveToCurrentStatus();
    } else if (!LeagueManager::ReadyToLevelUp()) {  // else it is the league just completed, once more
        InstItemUnlockProgress();
    }
}

Ref<ItemUnlockProgress> ItemUnlockProgressBlock::Current() const {
    for (const Ref<ItemUnlockProgress>& entry : listItemUnlockProgress)
        if (entry->_isCurrentDif) return entry;
    return nullptr;
}

Ref<OneMedalInProgress> ItemUnlockProgressBlock::NextMedalPoint() const {
    const Ref<ItemUnlockProgress> current = Current();
    return current ? current->GetNextOpenMedal() : nullptr;
}

// Whole leagues fill the bar, the player's own and the next among them. Its slots close up if they must.
void ItemUnlockProgressBlock::Arrange() {
    _arrangedFor = scrollRect->Object().Size().x;
    const Ref<ItemUnlockProgress> current = Current();
    const int slots = current ? std::ssize(current->listOneMedalInProgress) : 0;
    _leaguesInView = std::max(2, static_cast<int>((_arrangedFor - SlotsWidth(slots, kTightPitch)) / kHeadWidth));
    const float roomForSlots = _arrangedFor - _leaguesInView * kHeadWidth - SlotsWidth(1, 0);
    const float pitch = slots > 1 ? std::min(kSlotPitch, roomForSlots / (slots - 1)) : kSlotPitch;
    const float headWidth = (_arrangedFor - SlotsWidth(slots, pitch)) / _leaguesInView;
    for (const Ref<ItemUnlockProgress>& entry : listItemUnlockProgress) entry->Arrange(headWidth, pitch);
    Layout::RebuildNow(Object());
}

void ItemUnlockProgressBlock::OnLateFrame() {
    if (!listItemUnlockProgress.empty() && scrollRect->Object().Size().x != _arrangedFor) UpdateHorizontalLayoutGroup();
}

// The player's league stays where it is on the screen, and then glides to its place.
void ItemUnlockProgressBlock::UpdateHorizontalLayoutGroup() {
    const Ref<ItemUnlockProgress> current = Current();
    const auto place = [&] { return current ? current->Object().LocalPosition().x : 0; };
    const float before = place();
    Arrange();
    parent->SetAnchoredPosition(parent->AnchoredPosition() + Vec2(before - place(), 0));
    MoveToCurrentStatus();
}

void ItemUnlockProgressBlock::MoveToCurrentStatus() {
    Timers::After(this, 0.1f, [this] {
        if (!Current()) return;
        tMove.Kill();
        tMove = GlideToCentre(*scrollRect, RestingCentre());
    });
}

// What the row's middle shows at rest. A completed league keeps its place until its slots have gone.
float ItemUnlockProgressBlock::RestingCentre() const {
    const auto& all = listItemUnlockProgress;
    const int leagues = std::ssize(all);
    const auto slots =
        std::ranges::find_if(all, [](const auto& entry) { return entry->parentForMedals->ActiveSelf(); });
    const int own = (slots != all.end() ? slots : std::ranges::find(all, Current())) - all.begin();
    const int first = std::max(0, std::min(own - (_leaguesInView - 1) / 2, leagues - _leaguesInView));
    return all[first]->Object().LocalPosition().x + _arrangedFor / 2;
}

// A league fades away rather than being cut.
void ItemUnlockProgressBlock::FadeAtEdges() const {
    const SceneObject& window = scrollRect->Object();
    for (const Ref<ItemUnlockProgress>& entry : listItemUnlockProgress) {
        const float halfHead = entry->_head->Object().Size().x / 2;
        const float x = parent->LocalPosition().x + entry->Object().LocalPosition().x + halfHead;
        const float cut = std::abs(x) + halfHead - window.Size().x / 2;
        entry->_head->alpha = Clamp01(1 - cut / kFadeWidth);
    }
}
