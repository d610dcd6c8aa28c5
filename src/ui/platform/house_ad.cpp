#include "engine/motion/idle.h"
#include "foundation/audio/sound_manager.h"
#include "services/ads/house_ads.h"
#include "ui/house/house.h"
#include "ui/platform/platform_window.h"

using namespace house;
using services::HouseAds;

namespace {

constexpr const char* kCardId = "idHouseAd";
constexpr const char* kBannerId = "idHouseBanner";
constexpr float kBannerHeight = services::MaxSdkUtils::GetAdaptiveBannerHeight(-1);
constexpr int kBannerOrder = 100;  // over the table, under every dialog

void AddHouseTag(SceneObject& parent, const Box& box) {
    Image& tag = AddPicture(parent, "sale_tag_blue", box);
    tag.pictureScale = box.size.y / tag.sprite.Size().y;
    Box inside = Box::Fill({26, 4});
    inside.position = {-6, 3};
    AddText(tag.Object(), "HOUSE AD", type::Title(box.size.y * 0.38f).Colored(Color::White()), inside);
}

// A tip over the whole screen, where an interstitial or a video would be. It can be closed when its countdown is over;
// a video also before, without its reward.
class HouseAdCard : public PlatformWindow {
public:
    static void Build(SceneObject& root) {
        auto& card = root.Add<HouseAdCard>();
        SceneObject& screen = ModalScreen(root, {.shade = color::Ink}).Object();
        root.Get<Canvas>()->sortingLayer = kPlatformLayer;
        root.Add<KeepAwake>();
        AddPicture(screen, HouseAds::Get().background, Box::Fill()).mode = Image::Mode::Covering;
        card.BuildTip(screen);
        card.BuildCorner(AddSafeArea(screen));

        SceneObject& note = AddNightPanel(screen, {{1100, 64}, {10, 64}, anchor::Bottom}).Object();
        AddText(note, "Our own card, where an ad would be. Nothing is being sold.",
                type::Body(32).Colored(color::OnNight), {{840, 56}, {108, 2}});
        AddHouseTag(note, {{244, 76}, {102, -3}, anchor::Left});
    }

    static void Show(const HouseAds::Tip& tip, bool isVideo, std::function<void(bool)> closed) {
        HouseAdCard& card = *Templates::Instantiate<HouseAdCard>(kCardId);
        card._title->SetPlainText(tip.title);
        card._text->SetPlainText(tip.text);
        card._picture->sprite = tip.picture;
        card._isVideo = isVideo;
        card._breakOff->SetActive(isVideo);
        card.completionHandler = [&card, closed = std::move(closed)] { closed(card._isOver); };
        card.StartRoutine(card.CountDown());
    }

    void OnCreated() override {
        Object().KeepAcrossLoads();
        TakeBackKey([this] { Leave(); });
        SoundManager::PlaySound("DialogOpen");
        Tween::Scale(_paper, 1, 0.45f).With(Ease::OutBack).InRealTime();
        Tween::Turn(_picture->Object(), -3, 1.6f).With(Ease::InOutSine).Forever(Loop::ThereAndBack).InRealTime();
        PresentableCanvas::OnCreated();
    }

    // Who closes the game instead of the card has watched the video all the same.
    void OnQuit() override {
        if (_isVideo && _isOver) PresentableCanvas::Dismiss();
    }

private:
    void BuildTip(SceneObject& screen) {
        SceneObject& paper = AddPaperPanel(screen, {{1120, 280}, {0, -204}, anchor::Top}).Object();
        paper.SetScale(0.8f);
        _paper = paper;
        AddPlaque(paper, HouseAds::Get().heading, {{500, 60}, {76, 0}, anchor::Top})
            .SetStyle(type::Title(32).Colored(color::Gold));
        _title = AddText(paper, "", type::Title(76), {{820, 92}, {76, -90}, anchor::Top});
        _text = AddText(paper, "", type::Body(), {{820, 108}, {76, -190}, anchor::Top});
        _picture = AddPicture(paper, {}, {{300, 280}, {50, 0}, anchor::Left});
        _picture->Object().SetAngle(4);
    }

    void BuildCorner(SceneObject& area) {
        const Box corner{{96, 96}, {-76, -76}, anchor::TopRight};
        _counter = AddNightPanel(area, corner).Object();
        _seconds = AddText(*_counter, "", type::Number(60).Colored(color::OnNight));

        StockButton& close = AddSymbolButton(area, ButtonKind::Paper, "close", corner);
        close.onClick.Add(this, &HouseAdCard::Leave);
        _close = close.Object();
        _close->SetName("CloseButton");
        _close->SetActive(false);

        StockButton& breakOff = AddButton(area, ButtonKind::Night, "SKIP, NO REWARD",
                                          {{340, kBarButton}, {-198, 156}, anchor::BottomRight});
        breakOff.onClick.Add(this, &HouseAdCard::Leave);
        _breakOff = breakOff.Object();
    }

    Routine CountDown() {
        const float length = _isVideo ? HouseAds::Get().rewardedSeconds : HouseAds::Get().interstitialSeconds;
        for (int left = static_cast<int>(std::ceil(length)); left > 0; --left) {
            _seconds->SetText(ToText(left));
            PopUp(_seconds->Object());
            co_await RealSeconds{1};
        }
        if (IsClosing()) co_return;
        _isOver = true;
        _counter->SetActive(false);
        _breakOff->SetActive(false);
        _close->SetActive(true);
        PopUp(*_close);
        Object().Get<KeepAwake>()->SetEnabled(false);
        if (_isVideo) SoundManager::PlaySound("ChallengeReplenish");
    }

    static void PopUp(SceneObject& object) {
        object.SetScale(0.6f);
        Tween::Scale(object, 1, 0.25f).With(Ease::OutBack).InRealTime();
    }

    void Leave() {
        if (_isOver || _breakOff->ActiveSelf()) AnimateOut();
    }

    Ref<SceneObject> _paper, _counter, _close, _breakOff;
    Ref<Label> _title, _text, _seconds;
    Ref<Image> _picture;
    bool _isVideo = false, _isOver = false;
};

// A tip on a strip at the top of the screen. It takes no touches.
class HouseBanner : public Component {
public:
    static void Build(SceneObject& root) {
        MakeScreen(root, kBannerOrder);
        SceneObject& strip = AddPicture(root, HouseAds::Get().bannerBackground,
                                        {{1160, kBannerHeight + 8}, {0, kBannerHeight}, anchor::Top})
                                 .Object();
        AddHouseTag(strip, {{232, 60}, {222, 3}, anchor::Left});
        auto& banner = root.Add<HouseBanner>();
        banner._strip = strip;
        banner._text = AddText(strip, "", type::Body(28), {{690, 72}, {104, 5}});
    }

    static void Set(const HouseAds::Tip* tip) {
        if (const Ref<HouseBanner> shown = SceneObject::Find<HouseBanner>()) shown->Object().Destroy();
        if (tip) Templates::Instantiate<HouseBanner>(kBannerId)->_text->SetPlainText(tip->text);
    }

    void OnCreated() override {
        Object().KeepAcrossLoads();
        Tween::MoveY(_strip, -_strip->Size().y / 2, 0.3f).InRealTime();
    }

private:
    Ref<SceneObject> _strip;
    Ref<Label> _text;
};

const Template cardTemplate(kCardId, HouseAdCard::Build);
const Template bannerTemplate(kBannerId, HouseBanner::Build);
const services::AdWindows windows(HouseAdCard::Show, HouseBanner::Set);

void ShowSample(std::size_t tip, bool isVideo) {
    HouseAdCard::Show(HouseAds::Get().tips.at(tip), isVideo, [](bool) {});
}

const Sample adSamples[] = {
    {kCardId, [](SceneObject&) { ShowSample(12, false); }, 0.8f},
    {"idHouseAd/over", [](SceneObject&) { ShowSample(9, false); }, 4},
    {"idHouseAd/video", [](SceneObject&) { ShowSample(2, true); }, 0.8f},
    {kBannerId, [](SceneObject&) { HouseBanner::Set(&HouseAds::Get().tips.at(18)); }},
};

}  // namespace
