#pragma once

#include "ui/house/buttons.h"

// One slide, and its dot.
struct CanvasGroupInfo {
    Ref<CanvasGroup> canvasGroupView;
    Ref<Image> circle;
};

// The three slides that explain the rules. Only its buttons act; closing it lets the game begin.
class TutorialFTUEModal : public Component {
public:
    static constexpr const char* kTemplate = "Tutorial/TutorialFTUEModal";

    static void Build(SceneObject& root);
    static Ref<TutorialFTUEModal> Open(SceneObject& parent);

    void OnFirstFrame() override;
    void OpenNext() { Turn(1, "rightArrow"); }
    void OpenPrev() { Turn(-1, "leftArrow"); }
    void Close();

private:
    void FirstOpen();
    void Turn(int by, std::string_view buttonText);
    void SwapTwoViews(const CanvasGroupInfo& hide, const CanvasGroupInfo& show);
    void ShowArrowsFor(int slide);
    void OpenBtnClose();
    void SendFtueAnalytics();
    static void SendAnalytics(int slide, std::string_view buttonText);
    int LastSlide() const { return static_cast<int>(listCanvasGroupView.size()) - 1; }

    Ref<CanvasGroup> fullCanvas;
    Ref<Image> _backdrop;
    std::vector<CanvasGroupInfo> listCanvasGroupView;
    Ref<house::StockButton> btnNext, btnPrev, btnClose;

    int currentOpenCanvasGroup = 0;
    TimerHandle _turning;
    bool _closing = false;
};
