/*
 * Shows the latest log entries on a layer over the game, with a key that shows or hides them. New
 * entries and presses of the key only mark the display as stale; late in the frame it is then
 * rebuilt once, however many entries came in. Entries are stored while the list is hidden too, so
 * they are there when it opens.
 */
#include <deque>

#include "debug/form.h"
#include "ui/house/house.h"

using namespace house;

namespace {

// The last few log entries over the game, the newest at the bottom. No scene has one; put it where it is needed.
class InAppConsole : public Component {
public:
    static void Build(SceneObject& root) {
        auto& overlay = root.Add<InAppConsole>();
        MakeScreen(root).sortingLayer = kLayer;
        overlay._boxes = AddBox(root, "Messages");
        overlay._button = console::AddKey(AddBox(root, "Switch", {{100, 100}, {-50, 50}, anchor::BottomRight}), "show");
    }

    void OnCreated() override {
        Log::OnEntry().Add(this, &InAppConsole::OnLogMessage);
        _button->onClick.Add(this, [this] {
            hidden = !hidden;
            _isStale = true;
        });
    }

    void OnLateFrame() override {
        // The mark is cleared before drawing, so an entry logged during the rebuild causes another
        // one in a later frame.
        if (std::exchange(_isStale, false)) OnImmediateGui();
    }

private:
    static constexpr int kLayer = 9;
    static constexpr std::size_t kMostMessages = 10;
    static constexpr float kWidth = 1280, kLineHeight = 18;

    struct Message {
        std::string condition, stackTrace;
        LogKind type;
    };

    void OnLogMessage(const LogEntry& entry) {
        debugMessages.push_front({entry.text, entry.source, entry.kind});
        if (debugMessages.size() > kMostMessages) debugMessages.pop_back();
        _isStale = true;
    }

    void OnImmediateGui() {
        console::CaptionOf(*_button).SetText(hidden ? "show" : "hide");
        _boxes->DestroyChildren();
        if (hidden) return;
        float bottom = 0;
        for (const Message& message : debugMessages) {
            // One line for the text and one for each line of the trace: a trace of three gives 4 *
            // 18 = 72. The next older message starts where this one ends.
            const float height = static_cast<float>(Split(message.stackTrace, '\n').size() + 1) * kLineHeight;
            const Box place{{kWidth, height}, {kWidth / 2, bottom + height / 2}, anchor::BottomLeft};
            const Color ink = message.type == LogKind::Error     ? Color{1, 0, 0, 1}
                              : message.type == LogKind::Warning ? Color{1, 0.92156863f, 0.015686275f, 1}
                                                                 : Color::White();
            AddText(AddPicture(*_boxes, nullptr, place, color::Fade).Object(),
                    message.condition + "\n" + message.stackTrace,
                    console::Lettering().Sized(16).Fitted(TextFit::Overflow).Colored(ink));
            bottom += height;
        }
    }

    // Has to agree with the caption "show" that Build gives the key, since that is only rewritten
    // once something goes stale.
    bool hidden = true;
    std::deque<Message> debugMessages;  // the newest first
    Ref<SceneObject> _boxes;
    Ref<Button> _button;
    bool _isStale = false;
};

const Template inAppConsole("InAppConsole", InAppConsole::Build);

}  // namespace
