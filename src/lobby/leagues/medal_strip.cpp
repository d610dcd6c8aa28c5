#include "lobby/leagues/medal_strip.h"

#include "engine/system/unicode.h"
#include "engine/ui/layout.h"
#include "foundation/core/notification_manager.h"
#include "lobby/leagues/league_manager.h"
#include "lobby/lobby_pieces.h"
#include "ui/house/controls.h"

using namespace house;

namespace {

constexpr float kHeadWidth = 170, kSlotPitch = 54;
constexpr Vec2 kSlot{56, 67};
constexpr float kAbovePanel = 20;  // the emblems stand over its edge
constexpr float kNameMargin = 8, kNameGivesWay = 16;
constexpr float kCelebrationSeconds = 2;

SceneObject& AddRowOf(SceneObject& parent, std::string name) {
    SceneObject& row = AddBox(parent, std::move(name), {{0, ItemUnlockProgressBlock::kHeight}});
    row.SetPivot(anchor::Left);
    row.Add<HorizontalLayout>(0, anchor::Left);
    row.Add<SizeFitter>(SizeFitter::Fit::Width);
    return row;
}

}  // namespace

OneMedalInProgress& OneMedalInProgress::AddTo(SceneObject& row) {
    SceneObject& object = AddBox(row, "Slot", {{kSlotPitch, kSlot.y}});
    auto& slot = object.Add<OneMedalInProgress>();
    Image& glow = AddPicture(object, "glow", {{150, 150}, {0, 6}}, color::Gold);
    glow.additive = true;
    slot.back1 = glow.Object();
    slot.point = AddPicture(object, "medal_slot", {kSlot}).Object();
    slot.medal = AddPicture(object, "medal", {kSlot}).Object();
    return slot;
}

void OneMedalInProgress::ShowPoint() {
    point->SetActive(true);
    medal->SetActive(false);
    back1->SetActive(false);
}

void OneMedalInProgress::ShowMedal() {
    point->SetActive(false);
    medal->SetActive(true);
    back1->SetActive(false);
    iOpen = true;
}

void OneMedalInProgress::OpenMedal() {
    if (std::exchange(iOpen, true)) return;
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
    SceneObject& object = AddRowOf(parent, "League");
    auto& entry = object.Add<ItemUnlockProgress>();
    SceneObject& head = AddBox(object, "Head", {{kHeadWidth, ItemUnlockProgressBlock::kHeight}});
    entry._head = head.Add<CanvasGroup>();
    entry._emblem = LeagueEmblem::AddTo(head, {{84, 84}, {-4, 29}});
    entry.textNameLeague = AddText(head, "", type::Caption().Colored(color::OnNight), {{kHeadWidth + 8, 32}, {0, -26}});
    entry.parentForMedals = AddRowOf(object, "Medals");
    entry.parentForMedals->Get<HorizontalLayout>()->padding.right = 10;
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

float ItemUnlockProgress::GetPosXopenMedal() const {
    const int shown = std::min<int>(_openMedal, listOneMedalInProgress.size());
    return shown > 0 ? (shown - 0.5f) * kSlotPitch : 0;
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
    Layout::RebuildNow(Object());
    if (const auto current = Current())
        parent->SetAnchoredPosition({-ScrollToCentre(*scrollRect, FocusOf(*current)), 0});
    FadeAtEdges();
    UpdateHorizontalLayoutGroup();
}

void ItemUnlockProgressBlock::LeagueProgressUpdated(const Notification& n) {
    const auto* lpn = std::any_cast<LeagueProgressNotification>(&n.data);
    if (!lpn || lpn->medalsRemaining < 0) return;
    const Ref<ItemUnlockProgress> current = Current();
    if (current && current->_league.type == lpn->leagueType) {
        current->UpdateView(*lpn, *this);
        UpdateHorizontalLayoutGroup();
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

float ItemUnlockProgressBlock::FocusOf(const ItemUnlockProgress& entry) {
    return entry.Object().LocalPosition().x + kHeadWidth + entry.GetPosXopenMedal();
}

// The layout settles by itself within a frame or two.
void ItemUnlockProgressBlock::UpdateHorizontalLayoutGroup() {
    Timers::After(this, 0.04f, [this] { MoveToCurrentStatus(); });
}

void ItemUnlockProgressBlock::MoveToCurrentStatus() {
    Timers::After(this, 0.1f, [this] {
        const Ref<ItemUnlockProgress> current = Current();
        if (!current) return;
        tMove.Kill();
        tMove = GlideToCentre(*scrollRect, FocusOf(*current));
    });
}

// A league fades away rather than being cut in half.
void ItemUnlockProgressBlock::FadeAtEdges() const {
    const SceneObject& window = scrollRect->Object();
    for (const Ref<ItemUnlockProgress>& entry : listItemUnlockProgress) {
        const float x = parent->LocalPosition().x + entry->Object().LocalPosition().x + kHeadWidth / 2;
        const float inside = window.Size().x / 2 - std::abs(x);
        entry->_head->alpha = Clamp01((inside - 24) / 28);
        // A name is wider than its emblem. It gives way a little, and then goes first.
        Label& name = *entry->textNameLeague;
        const float overhang = std::max(0.0f, name.TextBounds().Width() / 2 + kNameMargin - inside);
        const float shift = std::min(overhang, kNameGivesWay);
        name.Object().SetAnchoredPosition({x < 0 ? shift : -shift, name.Object().AnchoredPosition().y});
        name.SetAlpha(Clamp01(1 - (overhang - shift) / kNameMargin));
    }
}
