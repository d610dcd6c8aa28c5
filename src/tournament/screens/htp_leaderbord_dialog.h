#pragma once

#include "tournament/screens/tournament_dialog.h"

// How to play in a tournament, page by page. It can be closed once the last page has been reached.
class HTPLeaderbordDialog : public TournamentDialog {
public:
    static void Show(Callback callback = {});

    static void Build(SceneObject& root);
    void OnFirstFrame() override;
    void CloseDialog() override { CloseAtOnce(); }
    void OpenNext() { TurnTo(_current + 1); }
    void OpenPrev() { TurnTo(_current - 1); }

private:
    struct Page {
        Ref<CanvasGroup> view;
        Ref<Image> circle;
    };
    static constexpr float timeSwap = 0.3f;
    static constexpr Color selectImgColor = house::color::Gold;

    void FirstOpen();
    void TurnTo(int page);
    void SwapTwoViews(const Page& from, const Page& to);
    void ShowArrowsOf(int page);
    void OpenBtnClose();

    std::vector<Page> _pages;
    int _current = 0;
    TimerHandle _turning;
    Ref<house::StockButton> btnNext, btnPrev, btnClose;
    Ref<SceneObject> _scaleParent;
};
