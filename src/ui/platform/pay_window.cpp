// Stands in for the platform's own window, in which a purchase is paid for.

#include "foundation/audio/sound_manager.h"
#include "services/purchase_service.h"
#include "ui/dialogs/presentable_canvas.h"
#include "ui/house/house.h"

using namespace house;

namespace {

using Choice = services::PurchaseService::Choice;

constexpr const char* kTemplateId = "idPayWindow";

class PayWindow : public PresentableCanvas {
public:
    static void Build(SceneObject& root) {
        auto& window = root.Add<PayWindow>();
        root.Add<PlaySoundOnAwake>("DialogOpen");
        DialogPanel dialog(root, {960, 716});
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
        const Vec2 small(260, kBarButton + 8);
        offer(AddButton(panel, ButtonKind::Paper, "LET IT FAIL", {small, {-146, -562}, anchor::Top}), Choice::Fail);
        offer(AddButton(panel, ButtonKind::Paper, "PAY LATER", {small, {146, -562}, anchor::Top}), Choice::PayLater);
        ButtonRow buttons = dialog.Buttons();
        offer(buttons.Secondary("CANCEL"), Choice::Cancel);
        offer(buttons.Add(ButtonKind::Gold, "PAY"), Choice::Pay);
    }

    static void Show(const services::Product& product, std::function<void(Choice)> answer) {
        PayWindow& window = *Templates::Instantiate<PayWindow>(kTemplateId);
        window._question->SetText(Format("Buy for {0}?", product.metadata.localizedPriceString));
        window._product->SetText(product.metadata.localizedTitle);
        window._answer = std::move(answer);
    }

    void OnCreated() override {
        Object().KeepAcrossLoads();
        TakeBackKey([this] { CloseDialog(); });
        PresentableCanvas::OnCreated();
    }
    void CloseDialog() override { Answer(Choice::Cancel); }
    void Dismiss() override {
        Tell(Choice::Cancel);
        PresentableCanvas::Dismiss();
    }

private:
    void Answer(Choice choice) {
        AnimateOut();
        Tell(choice);
    }
    void Tell(Choice choice) {
        if (const auto answer = std::exchange(_answer, nullptr)) answer(choice);
    }

    Ref<Label> _question, _product;
    std::function<void(Choice)> _answer;
};

const services::PurchaseService::WindowMaker maker(PayWindow::Show);
const Template windowTemplate(kTemplateId, PayWindow::Build);
const Sample windowSample(kTemplateId, [](SceneObject&) {
    PayWindow::Show({{}, {"Pouch of Gems", "", "$1.99", "USD"}}, nullptr);
});

}  // namespace
