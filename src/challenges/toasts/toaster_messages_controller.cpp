/*
 * Shows short messages one after another on a toast that slides in, waits and slides back. The
 * scheduler turns notifications into messages and hands them to the controller, which queues them.
 * The controller gives the front message to the single view, whose finished animation calls back
 * for the next. The canvas is enabled only while a message is being shown.
 */
#include "challenges/toasts/toaster_messages_controller.h"

#include "analytics/system_info_manager.h"
#include "challenges/challenge_manager.h"
#include "engagement/ads/ad_manager.h"
#include "foundation/core/app_controller.h"
#include "foundation/core/notification_manager.h"
#include "foundation/util/extensions.h"
#include "ui/house/house.h"

namespace {

constexpr int kOverEverything = 30000;
constexpr float kWidth = 560, kRestingY = 130, kTextBesideIcon = 46;

// A horn that is blown once.
void BuildRechargedIcon(SceneObject& icon) {
    icon.Add<Image>("toast_icon").mode = Image::Mode::Fitted;
    Tween::Turn(icon, 12, 0.2f).Delay(0.3f).Loops(4, Loop::ThereAndBack).With(Ease::InOutSine).InRealTime();
}

const Template toasts(ToasterMessagesController::kTemplate, ToasterMessagesController::Build);
const house::Sample sample(
    ToasterMessagesController::kTemplate,
    [](SceneObject&) {
        // Goes straight to the controller, so the sample needs no challenge to be recharged.
        Templates::Instantiate<ToasterMessagesController>(ToasterMessagesController::kTemplate)
            ->EnqueueMessage({.Text = "CHALLENGE RECHARGED!", .IconTemplate = BuildRechargedIcon});
    },
    1.2f);

}  // namespace

ToasterMessageView& ToasterMessageView::AddTo(SceneObject& screen) {
    Label& text = house::AddToast(screen, "", {}, kWidth);
    text.format.alignment = anchor::Centre;
    // The label's parent is the whole toast. The view is added there so that its animation moves
    // text and icon together.
    SceneObject& toast = *text.Object().Parent();
    toast.SetPivot(anchor::Top);
    toast.SetAnchoredPosition({0, kRestingY});

    auto& view = toast.Add<ToasterMessageView>();
    view._text = text;
    // Relies on the icon's image being the toast's first child.
    view._iconContainer = toast.Child(0).Get<Image>();
    return view;
}

// Moves the toast's stop further down by the banner's height, but only during a game with banners
// activated. With an offset of -20 and a height of 100 it stops at -120, or at -170 on a very wide
// screen.
float ToasterMessageView::GetOffsetIfBannerActivated(float visibleYOffset) {
    if (!AdManager::CheckBannersActivated() ||
        AppController::State() != AppController::ApplicationState::GameInProgress)
        return visibleYOffset;
    // 1920 by 1080 is about 1.78 and does not count as very wide; 2340 by 1080 is about 2.17 and
    // does.
    const bool isVeryWide = Screen::Size().x / Screen::Size().y > 1.8f;
    return visibleYOffset - AdManager::GetBannerHeight() * (isVeryWide ? 1.5f : 1);
}

void ToasterMessageView::Show(std::string_view text, Sprite icon, const SceneObject::Builder& iconTemplate,
                              Callback completionHandler) {
    SetupView(text, icon, iconTemplate);
    PlayAnimation(std::move(completionHandler));
}

void ToasterMessageView::SetupView(std::string_view text, Sprite icon, const SceneObject::Builder& iconTemplate) {
    // Either kind of icon is enough, and both may be given: the template is then built as a child
    // of the sprite's image.
    const bool hasIcon = icon || iconTemplate;
    _text->SetPlainText(text);
    _text->Object().SetAnchoredPosition({hasIcon ? kTextBesideIcon : 0, _text->Object().AnchoredPosition().y});

    SceneObject& area = _iconContainer->Object();
    // The view is reused, so an icon built for the previous message has to go first.
    area.DestroyChildren();
    area.SetActive(hasIcon);
    // With a template alone, the area must stay active for its child to show, while its own image
    // is switched off because it has no sprite.
    _iconContainer->SetEnabled(bool(icon));
    _iconContainer->sprite = icon;
    if (iconTemplate) SceneObject::Build("Icon", area, iconTemplate).Stretch();
}

void ToasterMessageView::PlayAnimation(Callback completionHandler) {
    // Read before moving, as this is where the toast returns to. A start in mid-slide would take
    // the wrong place for it, which is why messages must not overlap.
    const float restingY = Object().AnchoredPosition().y;
    Tween::Sequence(this)
        .Append(Tween::MoveY(Object(), GetOffsetIfBannerActivated(_visibleYOffset), _animationDuration))
        .Wait(_pauseDuration)
        .Append(Tween::MoveY(Object(), restingY, _animationDuration).With(Ease::InQuad))
        .InRealTime()
        .OnComplete([completionHandler] { EventExtensions::SafeInvoke(completionHandler); });
}

void ToasterMessagesController::Build(SceneObject& root) {
    auto& controller = root.Add<ToasterMessagesController>();
    // The scheduler is given the controller, so the controller has to exist first.
    root.Add<ToasterMessagesScheduler>(controller);
    controller._canvas = house::MakeScreen(root, kOverEverything);
    controller._canvas->SetEnabled(false);
    controller._messageView = ToasterMessageView::AddTo(root);
}

void ToasterMessagesController::EnqueueMessage(ToasterMessage message) {
    _messagesQueue.push_back(std::move(message));
    // While a message is showing, the new one just waits; the end of the animation will fetch it.
    if (!_isShowingMessage) ProcessQueue();
}

// Runs when a message arrives at an idle controller and after each animation. With A and B
// enqueued together, A is shown at once, its end shows B, and B's end finds the queue empty, hides
// the canvas and makes the controller idle again.
void ToasterMessagesController::ProcessQueue() {
    _isShowingMessage = !_messagesQueue.empty();
    _canvas->SetEnabled(_isShowingMessage);
    if (!_isShowingMessage) return;
    ShowMessage(_messagesQueue.front());
    // Removed only after Show has returned, because the view is given references into this
    // message.
    _messagesQueue.pop_front();
}

void ToasterMessagesController::ShowMessage(const ToasterMessage& message) {
    _messageView->Show(message.Text, message.Icon, message.IconTemplate,
                       Bind(this, &ToasterMessagesController::ProcessQueue));
}

void ToasterMessagesScheduler::OnCreated() {
    NotificationManager::AddObserver(
        ChallengeManager::ChallengeCompletedNotification, this, [this](const Notification& completed) {
            // A skipped challenge also sends this notification but gets no toast.
            if (!completed.Data<ActiveChallenge*>()->Skipped())
                _controller->EnqueueMessage({.Text = "CHALLENGE COMPLETED!", .Icon = "challenge_done"});
        });
    NotificationManager::AddObserver(ChallengeManager::ChallengeChargeCompletedNotification, this, [this](const auto&) {
        _controller->EnqueueMessage({.Text = "CHALLENGE RECHARGED!", .IconTemplate = BuildRechargedIcon});
    });
    Ombrix::SystemInfoManager::OnCopiedToClipboard->Add(
        this, [this](const std::string&) { _controller->EnqueueMessage({.Text = "Copied to clipboard!"}); });
}
