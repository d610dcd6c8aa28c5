#include "ui/platform/local_page.h"

#include "engine/system/assets.h"
#include "engine/system/system.h"
#include "engine/ui/layout.h"
#include "services/service_settings.h"
#include "ui/dialogs/presentable_canvas.h"
#include "ui/house/controls.h"
#include "ui/house/house.h"
#include "ui/platform/platform_window.h"

using namespace house;

namespace {

constexpr std::string_view kScheme = "local://pages/";
constexpr const char* kPageId = "idLocalPage";
constexpr float kTextWidth = 1040, kListHeight = 640, kGap = 20;

bool IsStoreAddress(std::string_view address) {
    return address.starts_with("market:") || address.starts_with("amzn:") || address.starts_with("itms-apps:");
}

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
        root.Get<Canvas>()->sortingLayer = kPlatformLayer;
        dialog._title = panel.Ribbon("");
        ScrollView& list = AddScrollList(panel.Object(), {{kTextWidth, kListHeight}, {0, -6}}, Vertical, kGap);
        dialog._board = panel.Object();
        dialog._list = list.Object();
        dialog._column = list.Content();
        panel.Buttons().Primary("OK").onClick.Add(&dialog, &LocalPage::CloseDialog);
        dialog.TakeBackKey([&dialog] { dialog.CloseDialog(); });
    }

    static void Show(const Page& page, Callback closed) {
        const Ref<LocalPage> dialog = Templates::Instantiate<LocalPage>(kPageId);
        dialog->Object().KeepAcrossLoads();
        dialog->completionHandler = std::move(closed);
        dialog->_title->SetText(page.title);
        float height = -kGap;
        TextStyle style = type::Body(34).Aligned(anchor::Left).Fitted(TextFit::Wrap);
        style.format.evenLines = false;
        for (const std::string& paragraph : page.paragraphs) {
            Label& label = AddText(*dialog->_column, paragraph, style, {});
            label.Object().SetSize({kTextWidth, label.PreferredHeight(kTextWidth)});
            height += label.Object().Size().y + kGap;
        }
        const float spare = kListHeight - height - kGap;
        if (spare < 0) {
            AddScrollbar(*dialog->_list->Get<ScrollView>());
            return;
        }
        for (const Ref<SceneObject>& part : {dialog->_board, dialog->_list})
            part->SetSize(Vertical, part->Size().y - spare);
    }

    void CloseDialog() override { AnimateOut(); }

private:
    Ref<Label> _title;
    Ref<SceneObject> _board, _list, _column;
};

const Template board(kPageId, LocalPage::Build);
const Sample pageSamples[] = {
    {kPageId, [](SceneObject&) { OpenLink("local://pages/rules"); }},
    {"idLocalPage/terms", [](SceneObject&) { OpenLink("local://pages/terms"); }},
    {"idLocalPage/privacy", [](SceneObject&) { OpenLink("local://pages/privacy"); }},
    {"idLocalPage/store", [](SceneObject&) { OpenLink("local://pages/store"); }},
    {"idLocalPage/survey", [](SceneObject&) { OpenLink("local://pages/survey"); }},
};

}  // namespace

bool IsLocalPage(std::string_view address) { return address.starts_with(kScheme); }

void OpenLink(const std::string& link, Callback closed) {
    const std::string storePage = services::SettingsOf("links")["storePage"].ToText();
    const std::string& address = IsStoreAddress(link) && !storePage.empty() ? storePage : link;
    if (!IsLocalPage(address)) {
        System::OpenUrl(address);
    } else if (const Page* page =
                   Assets::Load<OrderedMap<std::string, Page>>("pages").Find(address.substr(kScheme.size()))) {
        return LocalPage::Show(*page, std::move(closed));
    } else {
        Log::Error("There is no page " + address);
    }
    if (closed) closed();
}
