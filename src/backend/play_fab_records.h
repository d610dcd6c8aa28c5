/*
 * Carries what the game and its back end exchange as plain values that read and write themselves
 * as JSON, and lets a coroutine wait for an answer. The optional members keep "not given" apart
 * from a real zero or an empty text. A waiting object is shared between the one who asks and the
 * one who answers: the answer is stored, then the flag is raised, and the waiter resumes once it
 * sees the flag.
 */
#pragma once

#include "engine/core.h"
#include "engine/system/json.h"
#include "services/cloud/cloud_error.h"

// The records of the back end that most of its callers meet.

using PlayFabError = services::CloudError;
using PlayFabErrorCode = services::CloudErrorCode;

using StringMap = OrderedMap<std::string, std::string>;
using CurrencyMap = OrderedMap<std::string, int>;   // balances by currency code
using StatisticMap = OrderedMap<std::string, int>;  // values by name

// An answer that says only that it went well.
struct EmptyResult {
    // Ignores its input, so whatever the body holds counts as success; a failure has to arrive
    // separately, as a PlayFabError.
    static EmptyResult FromJson(const Json&) { return {}; }
    Json ToJson() const { return Json::Object(); }
};

// One stack of an item in the player's inventory.
struct ItemInstance {
    std::string ItemId{}, ItemClass{};
    // Without a value there is no count at all, which differs from 0 uses left.
    std::optional<int> RemainingUses{};
    std::string ItemInstanceId{}, CatalogVersion{}, DisplayName{};
    std::string UnitCurrency{};  // empty unless it was bought
    unsigned UnitPrice = 0;
    std::optional<UtcTime> PurchaseDate{}, Expiration{};
    StringMap CustomData{};
    JSON_FIELDS(ItemId, ItemClass, RemainingUses, ItemInstanceId, CatalogVersion, DisplayName, UnitCurrency, UnitPrice,
                PurchaseDate, Expiration, CustomData)
};

NAMED_ENUM(UserDataPermission, Private, Public);

struct UserDataRecord {
    std::string Value{};
    UtcTime LastUpdated{};
    std::optional<UserDataPermission> Permission{};
    JSON_FIELDS(Value, LastUpdated, Permission)
};

using UserDataMap = OrderedMap<std::string, UserDataRecord>;

struct ExecuteCloudScriptRequest {
    std::string FunctionName{};
    Json FunctionParameter{};
    std::optional<bool> GeneratePlayStreamEvent{};
    JSON_FIELDS(FunctionName, FunctionParameter, GeneratePlayStreamEvent)
};

struct ScriptExecutionError {
    static constexpr const char* kNotLoggedIn = "NotLoggedInError";
    static constexpr const char* kRequestFailed = "CloudScriptHTTPRequestError";

    std::string Error{};  // the code
    std::string Message{}, StackTrace{};
    JSON_FIELDS(Error, Message, StackTrace)
};

struct ExecuteCloudScriptResult {
    Json FunctionResult{};
    std::optional<ScriptExecutionError> Error{};  // look here first
    Json Logs{};
    JSON_FIELDS(FunctionResult, Error, Logs)
};

struct WriteClientPlayerEventRequest {
    std::string EventName{};
    Json::Object Body{};
    JSON_FIELDS(EventName, Body)
};

// How a login ended.
struct PlayFabSigninResult {
    // Success is nothing but the absence of an error, so IsError and IsSuccess can't disagree.
    static PlayFabSigninResult ResultWithSuccess() { return {}; }
    static PlayFabSigninResult ResultWithError(PlayFabError error) { return {std::move(error)}; }

    bool IsError() const { return error.has_value(); }
    bool IsSuccess() const { return !error; }
    std::string ErrorMessage() const { return error ? error->ErrorMessage : ""; }
    // The key is written on success too, as {"error": null}.
    Json ToJson() const { return Json::Object{{"error", error ? Json(error->GenerateErrorReport()) : Json()}}; }

    std::optional<PlayFabError> error{};
};

// `co_await wait;`, then look at its error.
class WaitForPlayFabCompletion : public WaitObject {
public:
    bool KeepWaiting() const override { return !complete; }

    void Complete() { complete = true; }
    void Complete(PlayFabError failure) {
        // Stored before the flag is raised, so whoever sees complete finds the error in place.
        error = std::move(failure);
        Complete();
    }

    // Raised after success and failure alike, so it says nothing about the outcome.
    bool complete = false;
    std::optional<PlayFabError> error;
};

template <class T>
class WaitForPlayFabResult : public WaitForPlayFabCompletion {
public:
    using WaitForPlayFabCompletion::Complete;
    // The using line above keeps the base's overloads visible, which this one would otherwise
    // hide. After a failure the result stays empty.
    void Complete(T r) {
        result = std::move(r);
        Complete();
    }

    std::optional<T> result;
};
