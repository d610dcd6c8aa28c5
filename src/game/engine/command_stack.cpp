/*
 * Runs groups of commands and moves them between two histories, one to undo from and one to redo
 * from. A group enters the undo stack before it runs, while commands on their first run only join
 * the game's queue. A group on that stack may therefore still have commands waiting.
 */
#include "game/engine/command_stack.h"

#include "game/engine/hearts_game.h"

namespace {

// Null if there is nothing to move.
std::shared_ptr<CommandGroup> MoveTop(CommandGroups& from, CommandGroups& to) {
    if (from.empty()) return nullptr;
    to.push_back(std::move(from.back()));
    from.pop_back();
    return to.back();
}

}  // namespace

CommandGroup::CommandGroup(std::vector<std::shared_ptr<GameCommand>> commands, std::vector<std::string> tags)
    : Commands(std::move(commands)), Tags(std::move(tags)) {}

void CommandGroup::Do(HeartsGame& game) {
    for (const auto& command : Commands) {
        // Asked of each command, since a group undone while part of it was queued holds both
        // kinds.
        if (command->HasExecuted()) {
            command->Do(game, true);
        } else {
            game.AddAction(shared_from_this(), *command, false, command->Delay());
        }
    }
}

void CommandGroup::Undo(HeartsGame& game) {
    for (auto command = Commands.rbegin(); command != Commands.rend(); ++command)
        if ((*command)->HasExecuted()) (*command)->Undo(game);
}

bool CommandGroup::HaveAllCommandsExecuted() const { return std::ranges::all_of(Commands, &GameCommand::HasExecuted); }

bool CommandGroup::HasTag(std::string_view tag) const { return std::ranges::find(Tags, tag) != Tags.end(); }

void CommandStack::Do(std::shared_ptr<CommandGroup> group, HeartsGame& game) {
    undoStack.push_back(group);
    // A new group starts from the present position, so what was undone before it no longer fits.
    redoStack.clear();
    group->Do(game);
}

void CommandStack::Undo(HeartsGame& game) {
    if (const auto group = MoveTop(undoStack, redoStack)) group->Undo(game);
}

void CommandStack::Redo(HeartsGame& game) {
    if (const auto group = MoveTop(redoStack, undoStack)) group->Do(game);
}
