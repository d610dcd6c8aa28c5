/*
 * Gives the interface's virtual destructor its one definition, outside the header.
 */
#include "foundation/core/service.h"

IService::~IService() = default;
