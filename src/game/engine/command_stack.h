#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

class HeartsGame;

// One change that can be taken back. Its first Do notes what it needs to undo itself, and to do the same again
// (`redo`) without computing or animating anything.
template <class T>
class Command {
public:
    explicit Command(float delay = 0) : _delay(delay) {}
    virtual ~Command() = default;

    virtual void Do(T& input, bool redo) = 0;
    virtual void Undo(T& input) = 0;

    float Delay() const { return _delay; }  // seconds, from reaching the head of the queue
    bool HasExecuted() const { return _hasExecuted; }
    void SetHasExecuted(bool hasExecuted) { _hasExecuted = hasExecuted; }

private:
    float _delay;
    bool _hasExecuted = false;
};

using GameCommand = Command<HeartsGame>;

// What is done and undone as one. Always held by a shared_ptr.
class CommandGroup : public std::enable_shared_from_this<CommandGroup> {
public:
    CommandGroup(std::vector<std::shared_ptr<GameCommand>> commands, std::vector<std::string> tags);

    // Commands that have run before are redone at once; the others join the game's queue.
    void Do(HeartsGame& game);
    // Takes back those that have run, last first. They still count as executed.
    void Undo(HeartsGame& game);
    bool HaveAllCommandsExecuted() const;
    bool HasTag(std::string_view tag) const;

    const std::vector<std::shared_ptr<GameCommand>> Commands;
    const std::vector<std::string> Tags;
};

using CommandGroups = std::vector<std::shared_ptr<CommandGroup>>;

// A game's whole history. The top of each stack is its last element.
class CommandStack {
public:
    void Do(std::shared_ptr<CommandGroup> group, HeartsGame& game);
    void Undo(HeartsGame& game);
    void Redo(HeartsGame& game);

    const CommandGroups& UndoStack() const { return undoStack; }
    const CommandGroups& RedoStack() const { return redoStack; }

private:
    CommandGroups undoStack, redoStack;
};
