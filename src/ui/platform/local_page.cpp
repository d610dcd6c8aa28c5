#include "ui/platform/local_page.h"

#include "engine/system/assets.h"
#include "engine/system/system.h"
#include "engine/ui/layout.h"
#include "ui/dialogs/presentable_canvas.h"
#include "ui/house/controls.h"
#include "ui/house/house.h"

using namespace house;

namespace {

constexpr std::string_view kScheme = "local://pages/";
constexpr const char* kTemplateId = "idLocalPage";
constexpr float kTextWidth = 1040;

struct Page {
    std::string title;
    std::vector<std::string> paragraphs;
    JSON_FIELDS(title, paragraphs)
};

class LocalPage : public PresentableCanvas {
public:
    static void Build(SceneObject& root) {
        auto& dialog = root.Add<LocalPage>();
        DialogPanel panel(root, {1220, 840});
        dialog._title = panel.Ribbon("");
        ScrollView& list = AddScrollList(panel.Object(), {{kTextWidth, 640}, {0, -6}}, Vertical, 20);
        AddScrollbar(list);
        dialog._column = list.Content();
        panel.Buttons().Primary("OK").onClick.Add(&dialog, &LocalPage::CloseDialog);
        dialog.TakeBackKey([&dialog] { dialog.CloseDialog(); });
    }

    static void Show(const Page& page, Callback closed) {
        const Ref<LocalPage> dialog = Templates::Instantiate<LocalPage>(kTemplateId);
        dialog->completionHandler = std::move(closed);
        dialog->_title->SetText(page.title);
        TextStyle style = type::Body(34).Aligned(anchor::Left).Fitted(TextFit::Wrap);
        style.format.evenLines = false;
        for (const std::string& paragraph : page.paragraphs) {
            Label& label = AddText(*dialog->_column, paragraph, style, {});
            label.Object().SetSize({kTextWidth, label.PreferredHeight(kTextWidth)});
        }
    }

    void CloseDialog() override { AnimateOut(); }

private:
    Ref<Label> _title;
    Ref<SceneObject> _column;
};

const Template board(kTemplateId, LocalPage::Build);
const Sample boardSample(kTemplateId, [](SceneObject&) { OpenLink("local://pages/rules"); });

}  // namespace

void OpenLink(const std::string& address, Callback closed) {
    if (!address.starts_with(kScheme)) {
        System::OpenUrl(address);
    } else if (const Page* page =
                   Assets::Load<OrderedMap<std::string, Page>>("pages").Find(address.substr(kScheme.size()))) {
        return LocalPage::Show(*page, std::move(closed));
    } else {
        Log::Error("There is no page " + address);
    }
    if (closed) closed();
}
