#include "store/club/club_dialogs.h"

#include "engine/text/rich_text.h"
#include "foundation/audio/sound_manager.h"
#include "foundation/core/notification_manager.h"
#include "store/club/benefits_controller.h"
#include "store/club/club_subscription_manager.h"
#include "store/club/subscription_manual_controller.h"
#include "store/store_manager.h"
#include "ui/house/house.h"

using namespace house;
using Club = SubscriptionManualController;

namespace {

constexpr const char* kName = "DOVRANE CLUB";
constexpr const char* kNoAds = "PLAY WITHOUT ADS";
constexpr const char* kDescription = "Get Exclusive Boosts for {0} days!";
constexpr const char* kBenefitIcons[] = {"club_no_ads", "club_fast_challenges", "club_more_xp"};
constexpr Color kBlush = Color::Hex(0xFFC9BC), kSky = Color::Hex(0x2A0E2E);

// That far below the top of its parent.
Box At(Vec2 size, float down, float right = 0) { return {size, {right, -down}, anchor::Top}; }

TextStyle NameStyle(float size) { return type::Outlined(size, color::MulberryDeep.WithAlpha(0), Color::Hex(0xFFDDB5)); }

TextStyle BenefitStyle(float size) {
    TextStyle style = type::Title(size).Colored(color::OnNight).Fitted(TextFit::Block);
    style.format.smallestSize = 26;
    style.format.evenLines = true;
    return style;
}

// It comes to where it stands from that far away, after the screen has faded in.
void SlideIn(SceneObject& piece, Vec2 from, int turn) {
    auto& group = piece.Add<CanvasGroup>();
    group.alpha = 0;
    const Vec2 place = piece.AnchoredPosition();
    piece.SetAnchoredPosition(place + from);
    Tween::Sequence(&piece)
        .Wait(0.12f + 0.08f * turn)
        .Append(Tween::Move(piece, place, 0.36f).With(Ease::OutBack))
        .Join(Tween::Fade(group, 1, 0.2f))
        .InRealTime();
}

void Float(SceneObject& piece, float height) {
    const float y = piece.AnchoredPosition().y;
    piece.SetAnchoredPosition({piece.AnchoredPosition().x, y - height});
    Tween::MoveY(piece, y + height, 1.6f).With(Ease::InOutSine).Forever(Loop::ThereAndBack).InRealTime();
}

const Template fullScreen({Club::kFullScreenOffer, "LocalOffer/Subscription/FullScreenSubscriptionV2"},
                          [](SceneObject& root) {
                              SubscriptionManualOffer::BuildFullScreenOffer(root, "", "JOIN NOW");
                          });
const Template resubscription({Club::kResubscriptionOffer, "LocalOffer/Subscription/FullScreenResubscriptionV2"},
                              [](SceneObject& root) {
                                  SubscriptionManualOffer::BuildFullScreenOffer(root, "WELCOME BACK", "JOIN AGAIN");
                              });
const Template dialog({Club::kDialogOffer, "LocalOffer/Subscription/DialogSubscriptionPromoV2"},
                      SubscriptionManualOffer::BuildDialogOffer);
const Template status({Club::kStatusDialog, "LocalOffer/Subscription/FullScreenSubscriptionStatusV2"},
                      SubscriptionManualStatusDialog::Build);

// The gallery has no club to fill these in.
SceneObject::Builder SampleOf(const char* id, SubscriptionType type, const char* figure) {
    return [=](SceneObject&) {
        SceneObject& root = *Templates::Instantiate(id);
        if (const auto offer = root.Get<SubscriptionManualOffer>()) offer->Initialize(type, {}, {});
        if (const auto member = root.Get<SubscriptionManualStatusDialog>()) member->Initialize(type);
        for (const Ref<Label>& label : root.GetAllBelow<Label>())
            label->SetText(Format(label->Text(), label->Text() == kDescription ? "30" : figure));
    };
}

const Sample samples[] = {
    {Club::kFullScreenOffer, SampleOf(Club::kFullScreenOffer, SubscriptionType::Basic, "$2.99")},
    {Club::kResubscriptionOffer, SampleOf(Club::kResubscriptionOffer, SubscriptionType::Intermediate, "$2.99")},
    {Club::kDialogOffer, SampleOf(Club::kDialogOffer, SubscriptionType::Basic, "$2.99")},
    {Club::kStatusDialog, SampleOf(Club::kStatusDialog, SubscriptionType::Basic, "30d")},
};

}  // namespace

SceneObject& ClubDialog::BuildFullScreen(std::string heading) {
    SceneObject& screen = ModalScreen(Object(), {.shade = kSky}).Object();
    AddPicture(screen, "club_back", Box::Fill()).mode = Image::Mode::Covering;
    SceneObject& scene = AddBox(screen, "Scene", {{1440, 1080}});
    AddArtwork(scene, 260, {410, -26});

    SceneObject& column = AddBox(scene, "Column", {{760, 1080}, {-310, 0}});
    AddText(column, std::move(heading), type::Title(46).Colored(color::Gold), At({740, 60}, 76));
    AddText(column, kName, NameStyle(96), At({750, 110}, 160));
    _descriptionLabel = AddText(column, kDescription, type::Body(42).Colored(kBlush), At({740, 60}, 252));
    std::vector<Ref<Label>> labels;
    for (int row = 0; row < 3; ++row) {
        SceneObject& plaque = AddNightPanel(column, At({670, 120}, 386 + 148.0f * row, 26)).Object();
        AddPicture(plaque, kBenefitIcons[row], {{156, 156}, {12, 2}, anchor::Left});
        labels.emplace_back(AddText(plaque, "", BenefitStyle(42).Aligned(anchor::Left), {{530, 104}, {44, 2}}));
        SlideIn(plaque, {-90, 0}, row);
    }
    KeepBenefitLabels(labels);

    _closeButton =
        AddSymbolButton(AddSafeArea(screen), ButtonKind::Paper, "close", {{88, 88}, {-76, -76}, anchor::TopRight});
    _closeButton->Object().SetName("CloseButton");
    return column;
}

SceneObject& ClubDialog::BuildPanel() {
    DialogPanel dialogPanel(Object(), {1220, 830});
    SceneObject& panel = dialogPanel.Object();
    SceneObject& banner = AddPicture(panel, "club_banner_back", At({1140, 399}, 220)).Object();
    AddArtwork(banner, 116, {301, -6});
    AddText(banner, kName, NameStyle(82), {{640, 100}, {-210, 32}});
    _descriptionLabel = AddText(banner, kDescription, type::Body(40).Colored(color::OnNight), {{640, 56}, {-210, -50}});
    std::vector<Ref<Label>> labels;
    for (int place = 0; place < 3; ++place) {
        SceneObject& tile = AddBox(panel, "Benefit", At({364, 162}, 545, 380.0f * (place - 1)));
        tile.Add<Surface>("panel_royal", Surface::Shadow());
        AddPicture(tile, kBenefitIcons[place], {{124, 124}, {0, 4}, anchor::Top});
        labels.emplace_back(AddText(tile, "", BenefitStyle(30), {{place == 1 ? 336.0f : 250.0f, 80}, {0, -22}}));
        SlideIn(tile, {0, -30}, place);
    }
    KeepBenefitLabels(labels);
    _closeButton = dialogPanel.CloseButton();
    return panel;
}

void ClubDialog::AddArtwork(SceneObject& parent, float size, Vec2 position) {
    const Vec2 square(size, size);
    SceneObject& artwork = AddBox(parent, "Artwork", {square, position});
    _basicPart = AddPicture(artwork, "club_emblem", {square}).Object();
    _basicPart->SetName("Basic");
    _intermediatePart = AddBox(artwork, "Intermediate");
    AddPicture(*_intermediatePart, "laurel_left", {square * 0.86f, Vec2(-0.33f, -0.06f) * size});
    AddPicture(*_intermediatePart, "laurel_right", {square * 0.86f, Vec2(0.33f, -0.06f) * size});
    AddPicture(*_intermediatePart, "club_emblem", {square * 0.84f});
    AddPicture(*_intermediatePart, "crown_gold", {square * 0.44f, {0, 0.54f * size}});
    Float(artwork, size / 32);
}

void ClubDialog::KeepBenefitLabels(const std::vector<Ref<Label>>& labels) {
    labels[0]->SetText(kNoAds);
    _rechargeLabel = labels[1];
    _experienceLabel = labels[2];
}

void ClubDialog::OnCreated() {
    _closeButton->onClick.Add(this, &ClubDialog::CloseDialog);
    SoundManager::PlaySound("DialogOpen");
    TakeBackKey([this] { CloseDialog(); });
    PresentableCanvas::OnCreated();
}

void ClubDialog::SetupDialogByType(SubscriptionType type) {
    _basicPart->SetActive(type == SubscriptionType::Basic);
    _intermediatePart->SetActive(type != SubscriptionType::Basic);
}

void ClubDialog::SetupBenefitsTexts() {
    _rechargeLabel->SetText(Format("REDUCE CHALLENGE CHARGE TIME BY <color=#FFD306>{0}%</color>",
                                   BenefitsController::ChallengeTimerReduction() * 100));
    _experienceLabel->SetText(
        Format("<color=#FFD306>{0}%</color> XP POINT BOOST!", BenefitsController::ExpBonus() * 100));
}

void ClubDialog::SetDescriptionText() {
    if (const Ref<Club> club = Club::Current())
        _descriptionLabel->SetText(Format(kDescription, club->UsagePeriodInDays()));
}

// The offer.

void SubscriptionManualOffer::BuildFullScreenOffer(SceneObject& root, std::string heading, std::string callToAction) {
    auto& offer = root.Add<SubscriptionManualOffer>();
    SceneObject& column = offer.BuildFullScreen(std::move(heading));
    TextStyle price = type::Body(76).Colored(color::GoldLight);
    price.outline = {0.075f, color::MulberryDeep};
    offer._priceLabel = AddText(column, "<b>{0}</b>", price, At({560, 100}, 812));
    offer._subscribeButton =
        AddButton(column, ButtonKind::Gold, std::move(callToAction), At({560, 140}, 950)).Sparkling();
}

void SubscriptionManualOffer::BuildDialogOffer(SceneObject& root) {
    auto& offer = root.Add<SubscriptionManualOffer>();
    SceneObject& panel = offer.BuildPanel();
    offer._priceLabel = AddText(panel, "<b>{0}</b>", type::Body(66), At({560, 90}, 690));
    offer._subscribeButton = ButtonRow(panel).Add(ButtonKind::Gold, "JOIN NOW");
}

void SubscriptionManualOffer::OnCreated() {
    _subscribeButton->onClick.Add(this, &SubscriptionManualOffer::OnClickSubscribeButton);
    ClubDialog::OnCreated();
}

void SubscriptionManualOffer::Initialize(SubscriptionType type, Callback onSubscribe, Callback onComplete) {
    InitializeSale(type, std::move(onComplete));
    onClickSubscribe = std::move(onSubscribe);
    InitPrice();
    SetupBenefitsTexts();
    SetDescriptionText();
}

void SubscriptionManualOffer::InitializeSale(SubscriptionType type, Callback onComplete) {
    completionHandler = std::move(onComplete);
    SetupDialogByType(type);
}

void SubscriptionManualOffer::InitPrice() {
    const Ref<Club> club = Club::Current();
    if (!club || !club->CatalogItem()) return;
    _priceLabel->SetText(Format(_priceLabel->Text(), EscapeTags(StoreManager::PriceText(club->CatalogItem()->ItemId))));
}

void SubscriptionManualOffer::OnClickSubscribeButton() {
    if (IsClosing()) return;
    if (onClickSubscribe) onClickSubscribe();
    CloseDialog();
}

// The status.

void SubscriptionManualStatusDialog::Build(SceneObject& root) {
    auto& member = root.Add<SubscriptionManualStatusDialog>();
    SceneObject& column = member.BuildFullScreen("YOU ARE A MEMBER");
    SceneObject& plaque = AddNightPanel(column, At({510, 112}, 892, 0)).Object();
    AddPicture(plaque, "club_member_badge", {{156, 156}, {20, 0}, anchor::Left});
    member._expiryLabel = AddText(plaque, "{0} left", type::Title(66).Colored(color::Gold), {{380, 90}, {44, 2}});
    SlideIn(plaque, {-90, 0}, 3);
}

void SubscriptionManualStatusDialog::OnCreated() {
    NotificationManager::AddObserver(ClubSubscriptionManager::SubscriptionUpdateEvent, this,
                                     [this](const Notification&) { OnSubscriptionsUpdatedNotification(); });
    ClubDialog::OnCreated();
}

void SubscriptionManualStatusDialog::Initialize(SubscriptionType type) {
    SetupDialogByType(type);
    StartRoutine(CountDown(_expiryLabel->Text()));
    SetupBenefitsTexts();
    SetDescriptionText();
}

Routine SubscriptionManualStatusDialog::CountDown(std::string format) {
    while (SubscriptionInfoController().IsSubscribed()) {
        _expiryLabel->SetText(Format(format, Club::Current()->SubscribeTimeLeftAsString()));
        co_await RealSeconds{1};
    }
}

void SubscriptionManualStatusDialog::OnSubscriptionsUpdatedNotification() {
    if (!SubscriptionInfoController().IsSubscribed()) CloseDialog();
}
