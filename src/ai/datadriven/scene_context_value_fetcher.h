#pragma once

#include "ai/datadriven/data_driven_processor.h"
#include "ai/datadriven/playing_card.h"
#include "foundation/logging/log_utils.h"

// Every key and measure that a profile may name. What is absent reads 0; a value of the wrong kind throws. No seat of
// this game fills the keys for pegging, starters and discards.
class SceneContextValueFetcher : public IContextValueFetcher {
public:
    explicit SceneContextValueFetcher(std::shared_ptr<ILogger> logger = std::make_shared<BasicConsoleLogger>())
        : logger(std::move(logger)) {}

    float FetchValue(std::string_view contextKey, const MoveContext& context, std::string_view measure) const override;

private:
    static float GetMeasuredValue(float number, std::string_view measure);
    static int GetMeasuredValue(PlayingCard card, std::string_view measure, const MoveContext& context);
    int GetMeasuredValue(const PlayingCards& cards, std::string_view measure, const MoveContext& context) const;

    std::shared_ptr<ILogger> logger;
};
