#include "tutorial/tips.h"

#include "foundation/audio/audio_manager.h"
#include "tutorial/host_pieces.h"
#include "ui/house/pop.h"
#include "ui/house/sample.h"

using namespace house;

namespace {

// Keeps the tips between the trick and the screen's side, whatever the window.
class TipPlace : public Component {
public:
    void OnCreated() override {
        Screen::OnResized().Add(this, &TipPlace::Arrange);
        Arrange();
    }

private:
    void Arrange() {
        const bool narrow = Screen::Aspect() < 1.7f;
        const float width = narrow ? 400 : 600;
        Object().Place({width, 192}, {-28 - width / 2, -108}, anchor::Right);
        for (const auto& label : Object().GetAllBelow<Label>(Among::All)) label->format.size = narrow ? 32 : 40;
    }
};

template <class Tip>
void ShowTip(SceneObject& screen) {
    Ref<Tip> tip;
    SceneObject::Build("Tips", screen,
                       [&](SceneObject& root) { tip = BaseTip::AddTo<Tip>(BaseTip::AddPlace(root.Stretch())); });
    tip->Open(5, {});
}

void ShowPlainText(SceneObject& screen) {
    OneTipsText::AddTo(BaseTip::AddPlace(screen)).SetText("The player with the fewest points wins");
}

const Sample tipSamples[] = {{"Tutorial/OneTipsText", ShowPlainText},
                             {"Tutorial/OneTipHighestCardTakesTheTrick", ShowTip<OneTipHighestCardTakesTheTrick>},
                             {"Tutorial/OneTipShowNoHaveStartSuit", ShowTip<OneTipShowNoHaveStartSuit>}};

}  // namespace

SceneObject& BaseTip::AddPlace(SceneObject& screen) {
    return AddSafeArea(screen).AddChild("Tips").Add<TipPlace>().Object();
}

void BaseTip::Build(std::string_view words) {
    _canvasGroup = Object().Stretch().Add<CanvasGroup>();
    back = AddBox(Object(), "Back");
    text = host::AddNightTip(*back, std::string(words));
    Object().SetActive(false);
}

void BaseTip::SetText(std::string_view str) { text->SetText(str); }

void BaseTip::SetAnchorY(float y) { back->SetAnchoredPosition({0, y}); }

void BaseTip::Open(float timeToHide, Callback onComplete) {
    Complete();
    OpenInCenter(Object(), *Object().Parent());
    AwaitToHide(timeToHide, std::move(onComplete));
    AudioManager::Play(eAudioTypes::FTUE_prompt_appear_chimes);
}

void BaseTip::AwaitToHide(float timeToHide, Callback onComplete) {
    _onComplete = std::move(onComplete);
    _awaiter.Cancel();
    _awaiter = Timers::After(this, timeToHide, [this] { CloseTip(); });
}

void BaseTip::ForceClose() {
    if (!_awaiter.IsPending()) return;
    _awaiter.Cancel();
    CloseTip();
}

void BaseTip::CloseTip() {
    PopShut(_canvasGroup, [this] {
        Object().SetActive(false);
        Complete();
    });
}

void BaseTip::Complete() {
    if (const Callback onComplete = std::exchange(_onComplete, {})) onComplete();
}

void OneTipShowNoHaveStartSuit::Build(std::string_view words) {
    BaseTip::Build(words);
    text->Object().SetOffsets({112, 19}, {-20, -13});
    SceneObject& disc = AddPicture(*back, "page_dot", {{92, 92}, {66, 3}, anchor::Left}, color::Paper).Object();
    suitImg = AddPicture(disc, "suit_clubs", {{54, 54}}, color::Night);
}

void OneTipShowNoHaveStartSuit::SetSuit(std::string_view suit) {
    struct Picture {
        const char *suit, *sprite;
        Color ink;
    };
    constexpr Picture kPictures[] = {{"C", "suit_clubs", color::Night},
                                     {"D", "suit_diamonds", color::Red},
                                     {"S", "suit_spades", color::Night},
                                     {"H", "suit_hearts", color::Red}};
    for (const Picture& picture : kPictures) {
        if (picture.suit != suit) continue;
        suitImg->sprite = picture.sprite;
        suitImg->color = picture.ink;
    }
}

OneTipsText& OneTipsText::AddTo(SceneObject& place) {
    auto& view = AddBox(place, "OneTipsText").Add<OneTipsText>();
    view.back = AddBox(view.Object().Add<CanvasGroup>().Object(), "Back");
    view.text = host::AddNightTip(*view.back, "");
    return view;
}

void OneTipsText::SetText(std::string_view str) { text->SetPlainText(str); }
