// The command log, a record of a whole game for whoever hunts a fault. The game never reads it.

#include "engine/system/files.h"
#include "engine/system/json.h"
#include "game/engine/flow_commands.h"
#include "game/model/hearts_data_model.h"
#include "table/so_controller.h"

namespace {

// Declared early because Describe and the Properties overloads call each other: a
// PassToTrickCommand describes its PassCommand, which in turn describes each PassCardCommand.
Json Describe(const GameCommand& command);

template <class List, class F>
Json DescribeEach(const List& list, F describe) {
    Json::List items;
    for (const auto& item : list) items.push_back(describe(item));
    return items;
}

// Puts the type name beside the members in one flat object. An undosUsed of round 3 with 1 undo
// becomes an object with $type "Dictionary" and a member "3" of 1.
Json Typed(std::string type, const Json::Object& members) {
    Json object = Json::Object{{"$type", std::move(type)}};
    for (const auto& [name, value] : members) object.Set(name, value);
    return object;
}

template <class Value>
Json Dictionary(const OrderedMap<int, Value>& map) {
    return Typed("Dictionary", Json::From(map).Members());
}

// The commands that have properties.

Json::Object Properties(const PushStateCommand& c) { return {{"PushState", Json::From(c.PushState)}}; }
Json::Object Properties(const PopStateCommand& c) { return {{"PopState", Json::From(c.PopState)}}; }
Json::Object Properties(const AdvanceStateCommand& c) {
    return {{"PreviousState", Json::From(c.PreviousState)}, {"NextState", Json::From(c.NextState)}};
}
Json::Object Properties(const AdvanceToRoundCommand& c) { return {{"WasMoonShot", c.WasMoonShot}}; }
Json::Object Properties(const AdvanceToPassCommand& c) {
    // A nested command goes through Describe, not Properties, so it carries its own $type,
    // HasExecuted and Delay.
    return {{"AdvanceStateCommand", Describe(c.AdvanceStateCommand)}};
}
Json::Object Properties(const AdvanceToTrickCommand& c) {
    return {{"AdvanceStateCommand", Describe(c.AdvanceStateCommand)}};
}
Json::Object Properties(const PushPlayCommand& c) { return {{"PushStateCommand", Describe(c.PushStateCommand)}}; }
Json::Object Properties(const PassToTrickCommand& c) {
    return {{"PassCommand", Describe(c.PassCommand)},
            {"PreviousCurrentPlayerIndex", c.PreviousCurrentPlayerIndex},
            {"NewCurrentPlayerIndex", c.NewCurrentPlayerIndex}};
}
Json::Object Properties(const PlayEndCommand& c) {
    return {{"PlayCardCommand", Describe(c.PlayCardCommand)},
            {"PreviousCurrentPlayerIndex", c.PreviousCurrentPlayerIndex},
            {"CurrentPlayerIndex", c.CurrentPlayerIndex}};
}
Json::Object Properties(const ResetDeckCommand& c) { return {{"PlayedCards", Dictionary(c.PlayedCards)}}; }
Json::Object Properties(const TrickEndCommand& c) {
    return {{"TrickWinner", c.TrickWinner},
            {"Plays", Json::From(c.Plays)},
            {"Points", Json::From(c.Points)},
            {"PreviousCurrentPlayerIndex", c.PreviousCurrentPlayerIndex}};
}
Json::Object Properties(const TrickCollectCommand& c) {
    return {{"Cards", Json::From(c.Cards)},
            {"TrickWinner", c.TrickWinner},
            {"ShootTheMoonWinnerPrevScore", c.ShootTheMoonWinnerPrevScore},
            {"WasMoonShotThisTrick", c.WasMoonShotThisTrick}};
}
Json::Object Properties(const RoundEndCommand& c) { return {{"PointsForRound", Json::From(c.PointsForRound)}}; }
Json::Object Properties(const DealCommand& c) { return {{"PlayerHands", Dictionary(c.PlayerHands)}}; }
Json::Object Properties(const PassCardCommand& c) {
    return {{"FromPlayerID", c.FromPlayerID}, {"ToPlayerID", c.ToPlayerID}, {"CardIDs", Json::From(c.CardIDs)}};
}
Json::Object Properties(const PassCommand& c) {
    // Describe is passed by name here, so it has to remain a single function in this namespace:
    // with a second overload the compiler couldn't deduce F.
    return {{"PassCardCommands", DescribeEach(c.PassCardCommands, Describe)}};
}
Json::Object Properties(const PlayCardCommand& c) {
    return {{"PlayerID", c.PlayerID}, {"CardID", c.CardID}, {"WasHeartsBrokenThisTrick", c.WasHeartsBrokenThisTrick}};
}
Json::Object Properties(const BlockPointsCommand& c) { return {{"PointsBlocked", c.PointsBlocked}}; }
Json::Object Properties(const GoldenHandCommand& c) {
    return {{"PlayerHandsBefore", Dictionary(c.PlayerHandsBefore)},
            {"PlayerHandsAfter", Dictionary(c.PlayerHandsAfter)}};
}

template <class... Kinds>
Json::Object PropertiesAmong(const GameCommand& command) {
    // Each listed kind is compared with the exact runtime type, so at most one fills the members,
    // and the cast is valid when it does. A class derived from a listed kind doesn't match, and a
    // command of no listed kind leaves the members empty.
    Json::Object members;
    ((typeid(command) == typeid(Kinds) ? void(members = Properties(static_cast<const Kinds&>(command))) : void()), ...);
    return members;
}

Json Describe(const GameCommand& command) {
    // A command with properties needs both a Properties overload and a place in this list.
    // RoundStartCommand is not listed, so it is logged with just its type and the two members
    // added below.
    Json::Object members =
        PropertiesAmong<PushStateCommand, PopStateCommand, AdvanceStateCommand, AdvanceToRoundCommand,
                        AdvanceToPassCommand, AdvanceToTrickCommand, PushPlayCommand, PassToTrickCommand,
                        PlayEndCommand, ResetDeckCommand, TrickEndCommand, TrickCollectCommand, RoundEndCommand,
                        DealCommand, PassCardCommand, PassCommand, PlayCardCommand, BlockPointsCommand,
                        GoldenHandCommand>(command);
    members["HasExecuted"] = command.HasExecuted();
    members["Delay"] = command.Delay();
    // typeid on the reference gives the type of the actual command, not GameCommand.
    return Typed(TypeName(typeid(command)), members);
}

Json DescribeGroup(const std::shared_ptr<CommandGroup>& group) {
    // The group and its commands are dereferenced without a test, so neither may be null.
    const auto describe = [](const std::shared_ptr<GameCommand>& command) { return Describe(*command); };
    // A group without tags gets an empty Json value here rather than an empty list.
    return Typed("CommandGroup", {{"Tags", group->Tags.empty() ? Json() : Json::From(group->Tags)},
                                  {"Commands", DescribeEach(group->Commands, describe)}});
}

}  // namespace

void HeartsDataModel::Save(CommandGroups groups, std::string_view fileName) {
    // Returns before the groups are stored, so with the switch on, `commands` keeps what it held
    // before.
    if (SOController::inst().globalGameValue.fakeOptimization) return;
    // The groups are stored first because the log below is built from the member, not from the
    // parameter.
    commands = std::move(groups);

    Json log = Json::From(*this, {.typeNames = true, .enumNames = true});
    // Json::From writes what the model's Describe names, and that leaves out what is filled in
    // during play. These three maps and the commands are therefore set by hand, and a new field of
    // that sort would need a line here too.
    log.Set("goldenHandsUsed", Dictionary(goldenHandsUsed));
    log.Set("undosUsed", Dictionary(undosUsed));
    log.Set("pointBlockersUsed", Dictionary(pointBlockersUsed));
    log.Set("commands", DescribeEach(commands, DescribeGroup));
    // The guard covers turning the log into text and writing it, while the Json itself is built
    // outside. The file name is taken relative to the persistent folder.
    Guard("the command log", [&] { Files::Write(Files::PathOf(Folder::Persistent, fileName), log.Dump(true)); });
}
