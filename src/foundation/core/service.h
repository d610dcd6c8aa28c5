#pragma once

// Updated once a frame by the application's root.
class IService {
public:
    virtual ~IService();
    virtual void Update() = 0;
};
