#include "tournament/screens/htp_leaderbord_dialog.h"

#include "engine/system/assets.h"
#include "engine/system/unicode.h"
#include "engine/ui/layout.h"
#include "foundation/audio/sound_manager.h"
#include "foundation/core/constants.h"
#include "game/rules/card_data.h"
#include "tournament/crowns/crown_scroll_asset.h"
#include "ui/house/card_picture.h"

using namespace house;

namespace {

constexpr const char* kHowToPlayId = "idCrownHowToPlayDialog";
constexpr float kWindowWidth = 920, kWindowTop = 100, kWindowHeight = 360;

const Template howToPlayTemplate(kHowToPlayId, HTPLeaderbordDialog::Build);

void DrawPodium(SceneObject& window) {
    struct Step {
        float x, height;
        const char* avatar;
    };
    int place = 0;
    for (const auto& [x, height, avatar] :
         {Step{0, 190, "avatar_fox"}, Step{-202, 146, "avatar_hare"}, Step{202, 118, "avatar_badger"}}) {
        Image& column =
            AddPicture(window, "column", {{184, height}, {x, 6 + height / 2}, anchor::Bottom}, color::Places[place]);
        column.pictureScale = 184.0f / 270;
        AddText(column.Object(), ToText(++place), type::Number(60), Box::Band(60, 74));
        AddAvatar(column.Object(), {{124, 124}, {0, 56}, anchor::Top}, avatar);
    }
}

void DrawGoldenHearts(SceneObject& window) {
    int place = -1;
    for (const char* id : {"2C", "QS", "AH"}) {
        AddCard(window, CardCatalog::Find(id), 236, {-206.0f + 76 * place, -10}).Object().SetAngle(-12.0f * place);
        ++place;
    }
    for (const Box& heart :
         {Box{{52, 52}, {14, -16}}, Box{{66, 66}, {72, 24}}, Box{{82, 82}, {142, 50}}, Box{{212, 212}, {290, 12}}})
        AddPicture(window, "heart_gold", heart);
}

void DrawCrowns(SceneObject& window) {
    const CrownScrollAsset& art = CrownScrollAsset::Get();
    AddPicture(window, "halo", {{340, 340}, {250, 0}}, color::GoldLight);
    struct Crown {
        int level;
        float x, width;
    };
    for (const auto& [level, x, width] :
         {Crown{0, -330, 110}, {3, -180, 146}, {8, 6, 186}, {art.GetCrownCount(), 250, 270}})
        AddPicture(window, art.GetCrownSpriteBylevel(level), {{width, width}, {x, width * 0.4f - 120}});
}

void Illustrate(SceneObject& window, const std::string& picture) {
    if (picture == "podium") return DrawPodium(window);
    if (picture == "golden_hearts") return DrawGoldenHearts(window);
    if (picture == "crowns") return DrawCrowns(window);
    AddPicture(window, picture, {{300, 300}});
}

}  // namespace

void HTPLeaderbordDialog::Build(SceneObject& root) {
    auto& dialog = root.Add<HTPLeaderbordDialog>();
    DialogPanel panel = BuildPanel(root, {1220, 830}, 0.55f);
    SceneObject& paper = panel.Object();
    dialog._scaleParent = paper.Parent();
    panel.Ribbon("HOW TO PLAY", 760);
    const SceneObject& window = AddTournamentWindow(paper, kWindowWidth, kWindowTop);

    const Json::List& pages = Assets::Load<Json>("tournaments")["texts"]["howToPlay"].Items();
    SceneObject& views = AddBox(paper, "Pages");
    SceneObject& circles =
        AddNightPanel(paper, {{48.0f + 40 * pages.size(), 48}, {0, -kWindowTop - kWindowHeight}, anchor::Top}).Object();
    circles.Add<HorizontalLayout>(16).padding.bottom = 4;
    for (const Json& page : pages) {
        SceneObject& view = AddBox(views, "Page");
        Illustrate(AddBox(view, "Picture", {window.Size(), window.AnchoredPosition(), anchor::Top}),
                   page["picture"].ToText());
        AddText(view, Unicode::ToUpper(page["title"].ToText()), type::Title(66), Box::Band(76, 532, 60));
        AddText(view, page["text"].ToText(), type::Body(), Box::Band(156, 648, 110));
        dialog._pages.push_back({view.Add<CanvasGroup>(), AddPicture(circles, "dot", {{24, 24}})});
    }

    const auto addArrow = [&](const char* symbol, float x, void (HTPLeaderbordDialog::*turn)()) -> StockButton& {
        const Box box{{96, 96}, {x, window.AnchoredPosition().y}, anchor::Top};
        StockButton& arrow = AddSymbolButton(paper, ButtonKind::Night, symbol, box).Silent();
        arrow.onClick.Add(&dialog, turn);
        return arrow;
    };
    dialog.btnPrev = addArrow("arrow_left", -532, &HTPLeaderbordDialog::OpenPrev);
    dialog.btnNext = addArrow("arrow_right", 532, &HTPLeaderbordDialog::OpenNext);
    dialog.btnClose = panel.Buttons().Primary("CLOSE").Silent();
    dialog.btnClose->onClick.Add(&dialog, &HTPLeaderbordDialog::CloseDialog);
    dialog.FirstOpen();
}

void HTPLeaderbordDialog::Show(Callback callback) {
    const auto dialog = LoadTemplate<HTPLeaderbordDialog>(kHowToPlayId);
    dialog->completionHandler = std::move(callback);
    dialog->Open();
}

void HTPLeaderbordDialog::OnFirstFrame() {
    if (Constants::isLowAspectRatio()) _scaleParent->SetScale(0.8f);
}

void HTPLeaderbordDialog::FirstOpen() {
    for (const Page& page : _pages) page.view->alpha = &page == &_pages.front();
    Tween::Tint(*_pages.at(0).circle, selectImgColor, timeSwap).InRealTime();
    btnClose->SetInteractable(false);
    ShowArrowsOf(0);
}

void HTPLeaderbordDialog::TurnTo(int page) {
    if (_turning.IsPending() || page < 0 || page >= std::ssize(_pages)) return;
    SwapTwoViews(_pages[_current], _pages[page]);
    ShowArrowsOf(page);
    SoundManager::PlaySound("GeneralUiClick");
    _turning = Timers::After(this, timeSwap, [this, page] {
        _current = page;
        if (page == std::ssize(_pages) - 1) OpenBtnClose();
    });
}

void HTPLeaderbordDialog::SwapTwoViews(const Page& from, const Page& to) {
    Tween::Sequence(this)
        .Append(Tween::Fade(from.view, 0, timeSwap / 2))
        .Append(Tween::Fade(to.view, 1, timeSwap / 2))
        .Insert(0, Tween::Tint(*from.circle, Color::White(), timeSwap))
        .Insert(0, Tween::Tint(*to.circle, selectImgColor, timeSwap))
        .InRealTime();
}

void HTPLeaderbordDialog::ShowArrowsOf(int page) {
    for (const auto& [arrow, leadsOn] : {std::pair{btnPrev, page > 0}, {btnNext, page < std::ssize(_pages) - 1}}) {
        // Until CLOSE opens up, the way on is the green one.
        const bool isTheWayOn = arrow == btnNext && !btnClose->Interactable();
        arrow->SetKind(!leadsOn ? ButtonKind::Off : isTheWayOn ? ButtonKind::Go : ButtonKind::Night);
        arrow->SetInteractable(leadsOn);
    }
}

void HTPLeaderbordDialog::OpenBtnClose() {
    btnClose->SetInteractable(true);
    TakeBackKey([this] { CloseDialog(); });
}
