// Stands in for the platform's own window, in which a purchase is paid for.

#include "foundation/audio/sound_manager.h"
#include "services/purchase_service.h"
#include "services/service_settings.h"
#include "ui/house/house.h"
#include "ui/platform/platform_window.h"

using namespace house;

namespace {

using Choice = services::PurchaseService::Choice;

constexpr const char* kPayWindowId = "idPayWindow";

class PayWindow : public PlatformWindow {
public:
    static void Build(SceneObject& root) {
        auto& window = root.Add<PayWindow>();
        root.Add<PlaySoundOnAwake>("DialogOpen");
        const bool hasTestOutcomes = services::SettingsOf("purchases")["testOutcomes"].As<bool>();
        DialogPanel dialog(root, Vec2(960, hasTestOutcomes ? 716 : 600));
        root.Get<Canvas>()->sortingLayer = kPlatformLayer;
        SceneObject& panel = dialog.Object();
        dialog.Emblem("play_purse");
        Image& tag = AddPicture(panel, "sale_tag_blue", {{330, 92}, {140, -100}, anchor::TopLeft});
        AddText(tag.Object(), "PLAY MONEY", type::Outlined(38, Color::Hex(0x1B4A72), Color::White()),
                {{262, 70}, {-8, 9}});

        window._question = AddText(panel, "", type::Name(88), Box::Band(100, 200, 60));
        Image& row = AddRow(panel, {{560, 96}, {0, -324}, anchor::Top});
        window._product = AddText(row.Object(), "", type::Name(), Box::Fill({24, 8}));
        AddText(panel, "The price is only for show.\nNothing is charged, now or later.", type::Body(),
                Box::Band(104, 446, 70));

        const auto offer = [&window](StockButton& button, Choice choice) {
            button.onClick.Add(&window, [&window, choice] { window.Answer(choice); });
        };
        if (hasTestOutcomes) {
            const Vec2 small(260, kBarButton + 8);
            offer(AddButton(panel, ButtonKind::Paper, "LET IT FAIL", {small, {-146, -562}, anchor::Top}), Choice::Fail);
            offer(AddButton(panel, ButtonKind::Paper, "PAY LATER", {small, {146, -562}, anchor::Top}),
                  Choice::PayLater);
        }
        ButtonRow buttons = dialog.Buttons();
        offer(buttons.Secondary("CANCEL"), Choice::Cancel);
        offer(buttons.Add(ButtonKind::Gold, "PAY"), Choice::Pay);
    }

    static void Show(const services::Product& product, std::function<void(Choice)> answer) {
        PayWindow& window = *Templates::Instantiate<PayWindow>(kPayWindowId);
        window._question->SetText(Format("Buy for {0}?", product.metadata.localizedPriceString));
        window._product->SetText(product.metadata.localizedTitle);
        window._answer = std::move(answer);
    }

    void OnCreated() override {
        Object().KeepAcrossLoads();
        TakeBackKey([this] { Answer(Choice::Cancel); });
        PresentableCanvas::OnCreated();
    }

private:
    void Answer(Choice choice) {
        AnimateOut();
        if (const auto answer = std::exchange(_answer, nullptr)) answer(choice);
    }

    Ref<Label> _question, _product;
    std::function<void(Choice)> _answer;
};

const services::PurchaseService::WindowMaker maker(PayWindow::Show);
const Template windowTemplate(kPayWindowId, PayWindow::Build);
const Sample windowSample(kPayWindowId, [](SceneObject&) {
    PayWindow::Show({{}, {"Pouch of Gems", "", "$1.99", "USD"}}, nullptr);
});

}  // namespace
