#pragma once

#include <deque>

#include "engine/core.h"
#include "engine/draw/sprite.h"

namespace engine {
class Canvas;
class Image;
class Label;
}  // namespace engine

// A line of text that slides in from the top of the screen, rests, and slides back.
class ToasterMessageView : public Component {
public:
    static ToasterMessageView& AddTo(SceneObject& screen);
    // Over a game, a toast stops below the banner ad.
    static float GetOffsetIfBannerActivated(float visibleYOffset);

    // The icon is a picture, or what a function builds, or nothing.
    void Show(std::string_view text, Sprite icon, const SceneObject::Builder& iconTemplate, Callback completionHandler);
    void SetupView(std::string_view text, Sprite icon, const SceneObject::Builder& iconTemplate);
    void PlayAnimation(Callback completionHandler);

private:
    Ref<Image> _iconContainer;
    Ref<Label> _text;
    float _animationDuration = 0.3f, _pauseDuration = 1, _visibleYOffset = -13;
};

// Shows toasts one after another, over everything, in every scene.
class ToasterMessagesController : public Component {
public:
    struct ToasterMessage {
        std::string Text;
        Sprite Icon{};
        SceneObject::Builder IconTemplate{};
    };

    static constexpr const char* kTemplate = "Prefabs/ToasterMessages";  // with the scheduler; once for the application
    static void Build(SceneObject& root);

    void OnCreated() override { Object().KeepAcrossLoads(); }
    void EnqueueMessage(ToasterMessage message);

private:
    void ProcessQueue();
    void ShowMessage(const ToasterMessage& message);

    Ref<ToasterMessageView> _messageView;
    Ref<Canvas> _canvas;
    bool _isShowingMessage = false;
    std::deque<ToasterMessage> _messagesQueue;
};

// Decides what is worth a toast.
class ToasterMessagesScheduler : public Component {
public:
    explicit ToasterMessagesScheduler(ToasterMessagesController& controller) : _controller(controller) {}
    void OnCreated() override;

private:
    Ref<ToasterMessagesController> _controller;
};
