/*
 * Turns what happens on screen into calls to a set of clerks, who write into shared books. The
 * clerks are made at each start and dropped at each end, while the books stay for the next run.
 * After a frame, newly opened windows are announced first and then the clerks get their turn; a
 * tap reaches them only when its control reports that it was used. An audit lets the clerks add
 * their complaints before the books are compared with the game.
 */
#include "season/ledger.h"

#include "backend/play_fab_manager.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "foundation/core/notification_manager.h"
#include "season/ledger_books.h"
#include "table/game_hearts_manager.h"

namespace season {
namespace {

// Tells which objects of a list weren't there the last time.
class Newcomers {
public:
    template <class F>
    void Among(std::span<SceneObject* const> objects, F onNew) {
        // Usually nothing has changed, and this leaves without copying the list.
        if (std::ranges::equal(objects, _known, {}, {}, &Ref<SceneObject>::Get)) return;
        const auto before = std::exchange(_known, {objects.begin(), objects.end()});
        for (const Ref<SceneObject>& object : _known)
            if (std::ranges::count(before, object.Get(), &Ref<SceneObject>::Get) == 0) onNew(*object);
    }

private:
    std::vector<Ref<SceneObject>> _known;
};

}  // namespace

// Known only in this file, which is why the destructor is defaulted here: unique_ptr needs the
// complete type to delete it. The clerks hold a reference to the books, so the books are declared
// first and destroyed last.
struct Ledger::Office {
    Books books;
    std::vector<std::unique_ptr<Clerk>> clerks;
    Newcomers dialogs, windowsOverTable;
};

Ledger::Ledger() : _office(std::make_unique<Office>()) {}
Ledger::~Ledger() = default;

void Ledger::OnStart() {
    for (const auto make :
         {MakeTableClerk, MakeExperienceClerk, MakeMedalClerk, MakeShopClerk, MakeGiftClerk, MakeTournamentClerk})
        _office->clerks.push_back(make(_office->books));
    // At login the books turn to that player's account; until then the counts go to an account
    // without an owner.
    NotificationManager::AddObserver(PlayFabManager::StateChangedNotification, this, [this](const Notification&) {
        if (PlayFabManager::IsLoggedIn()) _office->books.SwitchTo(PlayFabManager::PlayFabId());
    });
}

void Ledger::AfterFrame() {
    const auto announce = [this](SceneObject& window) {
        for (const auto& clerk : _office->clerks) clerk->OnOpened(window);
    };
    _office->dialogs.Among(SceneObject::Roots(), announce);
    // Windows over the table are children of its canvas and not roots, so they need a list of
    // their own.
    if (const auto table = GameHeartsManager::Instance(); table && table->canvas2D)
        _office->windowsOverTable.Among(table->canvas2D->Object().ChildSpan(), announce);
    for (const auto& clerk : _office->clerks) clerk->AfterFrame();
}

// A tap counts once the control has taken it, with what the control says at that moment.
void Ledger::OnTap(SceneObject& control, std::string_view) {
    const Ref<Control> tapped = control.Get<Control>();
    if (!tapped) return;
    // Without this, a control tapped twice would hold two handlers, and one use would be counted
    // twice.
    tapped->onUsed.RemoveOwner(this);
    tapped->onUsed.Add(this, [this, &control] {
        const std::string words = Join(TextsOn(control), " ");
        for (const auto& clerk : _office->clerks) clerk->OnUsed(control, words);
    });
}

void Ledger::OnEnd(bool isKilled) {
    for (const auto& clerk : _office->clerks) clerk->OnEnd(isKilled);
    // The clerks write their last entries above, and go while the program they listen to still
    // stands.
    _office->clerks.clear();
}

bool Ledger::AwaitsDelivery() const { return !_office->books.Current().undelivered.empty(); }

std::vector<std::string> Ledger::Audit() {
    for (const auto& clerk : _office->clerks) clerk->BeforeAudit();
    return _office->books.Compare();
}

}  // namespace season
