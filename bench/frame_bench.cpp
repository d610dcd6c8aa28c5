#include "bench.h"
#include "engine/draw/renderer.h"
#include "game/rules/card_data.h"
#include "ui/house/card_picture.h"
#include "ui/house/house.h"

namespace {

using namespace house;

constexpr int kFramesPerDialog = 30, kWarmUpFrames = 30, kFrames = 1200;

// Every card flies and turns, a score counts, and twice a second a new dialog fades in.
class BusyTable : public Component {
public:
    void OnCreated() override {
        MakeScreen(Object());
        AddGarden(Object());
        for (const CardData& card : CardCatalog::Cards()) _cards.emplace_back(AddCard(Object(), &card, 244).Object());
        for (const Vec2 seat : {Vec2(-770, 184), Vec2(0, 448), Vec2(770, 184), Vec2(-826, -196)}) AddSeat(seat);
        AddSymbolButton(Object(), ButtonKind::Night, "menu", {{96, 96}, {76, -76}, anchor::TopLeft});
    }

    void OnFrame() override {
        float phase = Clock::GameTime();
        for (const Ref<SceneObject>& card : _cards) {
            phase += 0.37f;
            card->SetAnchoredPosition({700 * std::sin(phase), 340 * std::cos(phase * 1.3f)});
            card->SetAngle(phase * 40);
        }
        _score->SetText(type::OutOf(Clock::FrameCount() % 50, 50, 38, color::OnNightSoft));
        if (Clock::FrameCount() % kFramesPerDialog == 1) OpenDialog();
    }

private:
    void AddSeat(Vec2 centre) {
        SceneObject& plaque = AddNightPanel(Object(), {{232, 94}, centre - Vec2(0, 91)}).Object();
        AddText(plaque, "Clementine", type::Name(31).Colored(color::OnNight), Box::Band(34, 32, 12));
        _score = AddText(plaque, "17", type::Number(38).Colored(color::Gold), Box::Band(40, 66));
        AddAvatar(Object(), {{122, 122}, centre}, "avatar_hare");
        SceneObject& token = AddPicture(Object(), "heart_token", {{66, 66}, centre + Vec2(61, 32)}).Object();
        AddText(token, "6", type::Number(38).Colored(Color::White()));
    }

    void OpenDialog() {
        if (_dialog) _dialog->Destroy();
        _dialog = SceneObject::Build("Dialog", nullptr, [](SceneObject& root) {
            DialogPanel panel(root, {960, 450}, {.endEvent = ""});
            panel.Emblem("hearts_broken");
            panel.Title("FORFEIT?", color::RedOnPaper);
            panel.Text("Are you sure you want to forfeit the active game?");
            ButtonRow buttons = panel.Buttons();
            buttons.Secondary("CANCEL");
            buttons.Danger("FORFEIT");
        });
    }

    std::vector<Ref<SceneObject>> _cards;
    Ref<Label> _score;
    Ref<SceneObject> _dialog;
};

// The first frames, in which the pictures are made, aren't counted.
const bench::Measurement busyFrame("frame_busy", [] {
    const bench::ScratchHome home;
    Program program(home.Options());
    Screen::Resize(kReferenceSize);
    Renderer& renderer = bench::OpenWithoutRasteriser();
    SceneObject::Create("Table").Add<BusyTable>();

    std::vector<double> costs;
    for (int frame = 0; frame < kWarmUpFrames + kFrames; ++frame) {
        const std::optional<double> cost = bench::DrawnFrameCost(program, renderer, 1.0 / 60);
        if (cost && frame >= kWarmUpFrames) costs.push_back(*cost);
    }
    bench::Report("frame_busy_median_ms", bench::Percentile(costs, 0.5), "ms");
    bench::Report("frame_busy_p99_ms", bench::Percentile(costs, 0.99), "ms");
});

}  // namespace
