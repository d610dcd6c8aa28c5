#pragma once

// Base of the configuration records that can come with the title data.
class PlayFabData {
public:
    virtual ~PlayFabData() = default;

    // After its members have been read.
    virtual void Initialize(bool /*newData*/) {}
};
