#pragma once

#include "foundation/logging/log_utils.h"

class IBreadcrumbController {
public:
    virtual ~IBreadcrumbController() = default;
    virtual void Initialize() = 0;
};

// Counts the news for the badges on buttons. There is none.
class BreadcrumbController : public IBreadcrumbController {
public:
    void Initialize() override { LogUtils::Log("Initialize Breadcrumb controller", "red"); }
};
