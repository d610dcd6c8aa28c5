#include "services/social_sign_in.h"
#include "ui/house/house.h"
#include "ui/platform/platform_window.h"

using namespace house;
using services::PersonChooser;
using services::TestPerson;

namespace {

constexpr const char* kChooserId = "idPersonChooser";
constexpr float kFirstRow = 330, kRowPitch = 124, kBelowRows = 88;

// The window of the local sign-ins.
class PersonChooserDialog : public PlatformWindow {
public:
    static void Show(const std::vector<TestPerson>& people, PersonChooser::Answer answer) {
        PersonChooserDialog& dialog = *LoadTemplate<PersonChooserDialog>(kChooserId);
        for (const TestPerson& person : people) dialog.AddPerson(person);
        dialog._answer = std::move(answer);
    }

    static void Build(SceneObject& root) {
        auto& dialog = root.Add<PersonChooserDialog>();
        DialogPanel panel(root, {960, kFirstRow + kBelowRows});
        root.Get<Canvas>()->sortingLayer = kPlatformLayer;
        SceneObject& paper = panel.Object();
        dialog._panel = paper;
        panel.Emblem("sign_in_person");
        AddText(paper, "Sign in as", type::Title(76), Box::Band(90, 176, 80));
        AddText(paper, "These people live inside the game.\nNo password, and nothing is sent anywhere.", type::Body(32),
                Box::Band(84, 268, 80));
        const auto cancel = [&dialog] { dialog.Choose(std::nullopt); };
        panel.Buttons().Secondary("CANCEL").onClick.Add(&dialog, cancel);
        dialog.TakeBackKey(cancel);
    }

    void OnCreated() override {
        Object().KeepAcrossLoads();  // it may be asked for while the game starts
        PresentableCanvas::OnCreated();
    }

private:
    void AddPerson(const TestPerson& person) {
        const float top = kFirstRow + kRowPitch * static_cast<float>(_rows++);
        Image& row = AddRow(*_panel, {{780, 112}, {0, -top - 56}, anchor::Top});
        row.takesTouches = true;
        SceneObject& object = row.Object();
        AddAvatar(object, {{84, 84}, {74, -2}, anchor::Left}, person.picture);
        AddText(object, person.name, type::Name().Aligned(anchor::Left), {{520, 64}, {412, 0}, anchor::Left});
        AddPicture(object, "arrow_right", {{56, 56}, {-54, 0}, anchor::Right}, color::PaperEdge);
        MakeTappable(object).onClick.Add(this, [this, person] { Choose(person); });
        _panel->SetSize(Vertical, top + kRowPitch + kBelowRows);
    }

    void Choose(const std::optional<TestPerson>& person) {
        AnimateOut();
        if (const auto answer = std::exchange(_answer, nullptr)) answer(person);
    }

    Ref<SceneObject> _panel;
    PersonChooser::Answer _answer;
    int _rows = 0;
};

const Template chooserTemplate(kChooserId, PersonChooserDialog::Build);
const PersonChooser chooser(PersonChooserDialog::Show);
const Sample sample(kChooserId, [](SceneObject&) { services::SignInWithApple::Login([](const auto&) {}); });

}  // namespace
