// Logins, links, and what an account says about itself.

#include "engine/system/assets.h"
#include "engine/system/unicode.h"
#include "services/cloud/player.h"
#include "services/cloud/request.h"
#include "services/cloud/secrets.h"
#include "services/cloud/social_token.h"
#include "services/cloud/tables.h"
#include "services/cloud/title_files.h"
#include "services/cloud/tournament_calendar.h"
#include "services/service_settings.h"

namespace services::cloud {
namespace {

using enum CloudErrorCode;

constexpr std::size_t kShortestDisplayName = 3, kLongestDisplayName = 25, kLongestToken = 4096;

// An account may have many devices, but one user of each social kind.
const Schema linksSchema("links",
                         {
                             R"(CREATE TABLE links (
        kind TEXT NOT NULL, identity TEXT NOT NULL, account TEXT NOT NULL REFERENCES accounts,
        PRIMARY KEY (kind, identity)
    ) STRICT, WITHOUT ROWID)",
                             "CREATE UNIQUE INDEX one_social_link ON links (account, kind) WHERE kind <> 'device'",
                         });

struct LinkKind {
    const char* name;
    const char* member;  // of a request, that proves who it is
    std::string (*tokenOf)(const std::string&);
    CloudErrorCode whenClaimed;

    bool IsSocial() const { return tokenOf != nullptr; }
};

constexpr LinkKind kDevice{"device", "CustomId", nullptr, LinkedDeviceAlreadyClaimed};
constexpr LinkKind kFacebook{"facebook", "AccessToken", FacebookTokenOf, LinkedAccountAlreadyClaimed};
constexpr LinkKind kApple{"apple", "IdentityToken", AppleTokenOf, LinkedIdentifierAlreadyClaimed};

std::string IdentityIn(const Json& request, const LinkKind& kind) {
    const std::string proof = Text(request, kind.member, kLongestToken);
    if (!kind.IsSocial()) return Digest(proof);
    const std::string prefix = kind.tokenOf("");
    if (!proof.starts_with(prefix) || proof == prefix) throw Refusal(InvalidToken, "The token is not valid");
    return proof.substr(prefix.size());
}

std::optional<std::string> OwnerOf(const LinkKind& kind, const std::string& identity) {
    const auto row = FirstRow("SELECT account FROM links WHERE kind = ? AND identity = ?", {kind.name, identity});
    return row ? std::optional(TextIn(*row, 0)) : std::nullopt;
}

std::optional<std::string> IdentityOf(const Player& player, const LinkKind& kind) {
    const auto row = FirstRow("SELECT identity FROM links WHERE account = ? AND kind = ?", {player.Id(), kind.name});
    return row ? std::optional(TextIn(*row, 0)) : std::nullopt;
}

// Takes the place of whatever link stands in its way.
void Attach(const Player& player, const LinkKind& kind, const std::string& identity) {
    Run("INSERT OR REPLACE INTO links VALUES (?, ?, ?)", {kind.name, identity, player.Id()});
}

Json Profile(const Player& player) {
    Json profile = Json::Object{{"PlayerId", player.Id()}};
    if (const std::string name = player.DisplayName(); !name.empty()) profile.Set("DisplayName", name);
    return profile;
}

Json AccountInfo(const Player& player) {
    Json info = Json::Object{{"PlayFabId", player.Id()}, {"TitleInfo", Profile(player)}};
    if (const auto user = IdentityOf(player, kFacebook)) info.Set("FacebookInfo", Json::Object{{"FacebookId", *user}});
    if (const auto user = IdentityOf(player, kApple))
        info.Set("AppleAccountInfo", Json::Object{{"AppleSubjectId", *user}});
    return info;
}

Json StatisticsList(const Player& player) {
    const Json all = player.AllStatistics();
    Json list = Json::List();
    for (const auto& [name, value] : all.Members()) list.Add(Json::Object{{"StatisticName", name}, {"Value", value}});
    return list;
}

Json CombinedInfo(const Player& player, const Json& request) {
    const Json& wanted = request["InfoRequestParameters"];
    if (!wanted.IsNull() && !wanted.IsObject()) RefuseValue("InfoRequestParameters", "an object");
    Json info = Json::Object();
    if (Flag(wanted, "GetUserAccountInfo")) info.Set("AccountInfo", AccountInfo(player));
    if (Flag(wanted, "GetPlayerProfile")) info.Set("PlayerProfile", Profile(player));
    if (Flag(wanted, "GetUserData")) info.Set("UserData", player.AllData());
    if (Flag(wanted, "GetUserInventory")) info.Set("UserInventory", Json::From(player.Inventory()));
    if (Flag(wanted, "GetUserVirtualCurrency")) info.Set("UserVirtualCurrency", player.AllBalances());
    if (Flag(wanted, "GetPlayerStatistics")) info.Set("PlayerStatistics", StatisticsList(player));
    if (Flag(wanted, "GetTitleData")) {
        Json titleData = ShippedTitleData();
        titleData.Set("tournamentCrownsSeasonsConfig", Season::ListedAt(Clock::UtcNow()).Dump());
        info.Set("TitleData", std::move(titleData));
    }
    Json answer = Json::Object{{"PlayFabId", player.Id()}};
    answer.Set("InfoResultPayload", std::move(info));
    return answer;
}

template <const LinkKind& kind>
Json LogIn(const Json& request) {
    const Json titleId = Text(request, "TitleId");
    if (titleId != SettingsOf("backEnd")["titleId"] && titleId != SettingsOf("backEnd")["debugTitleId"])
        throw Refusal(InvalidTitleId, "There is no such title");
    const std::string identity = IdentityIn(request, kind);
    const std::optional<std::string> owner = OwnerOf(kind, identity);
    if (!Flag(request, "CreateAccount") && !owner) throw Refusal(AccountNotFound, "User not found");

    const Player player = owner ? Player(*owner) : Player::Create();
    if (!owner) Attach(player, kind, identity);
    Json answer = CombinedInfo(player, request);
    answer.Set("NewlyCreated", !owner);
    return answer;
}

template <const LinkKind& kind>
Json Link(Player& player, const Json& request) {
    const std::string identity = IdentityIn(request, kind);
    if (!Flag(request, "ForceLink")) {
        const std::optional<std::string> owner = OwnerOf(kind, identity);
        if (owner == player.Id() || (kind.IsSocial() && IdentityOf(player, kind)))
            throw Refusal(AccountAlreadyLinked, "The account is already linked");
        if (owner) throw Refusal(kind.whenClaimed, "It is linked to another account");
    }
    Attach(player, kind, identity);
    return {};
}

template <const LinkKind& kind>
Json Unlink(Player& player, const Json& request) {
    const auto identity = kind.IsSocial() ? IdentityOf(player, kind) : IdentityIn(request, kind);
    if (!identity || OwnerOf(kind, *identity) != player.Id())
        throw Refusal(AccountNotLinked, "The account has no such link");
    Run("DELETE FROM links WHERE kind = ? AND identity = ?", {kind.name, *identity});
    return {};
}

void RequireOwnAccount(const Player& player, const Json& request) {
    const std::string asked = OptionalText(request, "PlayFabId");
    if (!asked.empty() && asked != player.Id()) throw Refusal(NotAuthorized, "That is another player's");
}

// Some words are refused only on their own, because harmless names contain them.
struct RefusedWords {
    std::vector<std::string> anywhere, alone;
    JSON_FIELDS(anywhere, alone)
};

bool IsProfane(const std::string& name) {
    // No blank can be typed, so a capital may begin a word too.
    std::string parted;
    for (const unsigned char c : name) {
        if (std::isupper(c) && !parted.empty() && std::islower(static_cast<unsigned char>(parted.back())))
            parted += ' ';
        parted += static_cast<char>(c);
    }
    std::string words = " " + Unicode::ToLower(name + " " + parted) + " ";
    std::ranges::replace_if(
        words, [](unsigned char c) { return c < 0x80 && !std::isalpha(c); }, ' ');
    const RefusedWords& refused = Assets::Load<RefusedWords>("cloud/refused_words");
    return std::ranges::any_of(refused.anywhere, [&](const std::string& word) { return Contains(words, word); }) ||
           std::ranges::any_of(refused.alone,
                               [&](const std::string& word) { return Contains(words, " " + word + " "); });
}

std::string AllowedNameIn(const Json& request) {
    const std::string name = Unicode::Trim(Text(request, "DisplayName"));
    // In UTF-16 units, as the game counts when it checks a name.
    std::size_t length = 0;
    for (const char32_t point : Unicode::Decode(name)) length += point > 0xFFFF ? 2 : 1;
    if (length < kShortestDisplayName || length > kLongestDisplayName ||
        std::ranges::any_of(name, [](unsigned char c) { return c < ' '; }))
        RefuseValue("DisplayName",
                    Format("one line of {0} to {1} characters", kShortestDisplayName, kLongestDisplayName));
    if (IsProfane(name)) throw Refusal(ProfaneDisplayName, "The name is not allowed");
    return name;
}

Json CheckName(Player&, const Json& request) { return Json::Object{{"DisplayName", AllowedNameIn(request)}}; }

Json Rename(Player& player, const Json& request) {
    const std::string name = AllowedNameIn(request);
    Run("UPDATE accounts SET display_name = ? WHERE id = ?", {name, player.Id()});
    return Json::Object{{"DisplayName", name}};
}

Json GetAccountInfo(Player& player, const Json& request) {
    RequireOwnAccount(player, request);
    return Json::Object{{"AccountInfo", AccountInfo(player)}};
}

Json GetCombinedInfo(Player& player, const Json& request) {
    RequireOwnAccount(player, request);
    return CombinedInfo(player, request);
}

Json GetUserData(Player& player, const Json& request) {
    RequireOwnAccount(player, request);
    return Json::Object{{"Data", player.AllData()}};
}

Json GetTags(Player& player, const Json& request) {
    RequireOwnAccount(player, request);
    return Json::Object{{"PlayFabId", player.Id()}, {"Tags", Json::From(player.Tags())}};
}

Json GetStatistics(Player& player, const Json&) { return Json::Object{{"Statistics", StatisticsList(player)}}; }

Json RegisterForPush(Player& player, const Json& request) {
    Run("UPDATE accounts SET push_token = ? WHERE id = ?",
        {Digest(Text(request, "DeviceToken", kLongestToken)), player.Id()});
    return {};
}

const Login logins[] = {
    {"LoginWithCustomID", LogIn<kDevice>},
    {"LoginWithFacebook", LogIn<kFacebook>},
    {"LoginWithApple", LogIn<kApple>},
};

const Request accountRequests[] = {
    {"LinkCustomID", Link<kDevice>},
    {"LinkFacebookAccount", Link<kFacebook>},
    {"LinkApple", Link<kApple>},
    {"UnlinkCustomID", Unlink<kDevice>},
    {"UnlinkFacebookAccount", Unlink<kFacebook>},
    {"CheckDisplayName", CheckName},
    {"UpdateUserTitleDisplayName", Rename},
    {"GetAccountInfo", GetAccountInfo},
    {"GetPlayerCombinedInfo", GetCombinedInfo},
    {"GetUserData", GetUserData},
    {"GetPlayerTags", GetTags},
    {"GetPlayerStatistics", GetStatistics},
    {"AndroidDevicePushNotificationRegistration", RegisterForPush},
    {"RegisterForIOSPushNotification", RegisterForPush},
    // No advertisement brought anybody here, so there is nothing to note.
    {"AttributeInstall", [](Player&, const Json&) { return Json(); }},
};

}  // namespace
}  // namespace services::cloud
