#include "lobby/leagues/league_info.h"

#include "lobby/leagues/league_manager.h"

LeagueInfo::LeagueInfo(LeagueType lt, int medals) : LeagueInfo(LeagueManager::GetLeagueId(lt)) { medalCount = medals; }

LeagueInfo::LeagueInfo(std::string current)
    : currentId(std::move(current)), nextId(LeagueManager::FindNextLeagueId(currentId)) {}

const League* LeagueInfo::current() const { return LeagueManager::LeagueWithId(currentId); }
const League* LeagueInfo::next() const { return LeagueManager::LeagueWithId(nextId); }
