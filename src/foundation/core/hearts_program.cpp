/*
 * Builds the options from one fixed name and HEARTS_VERSION, so its callers agree.
 */
#include "foundation/core/hearts_program.h"

ProgramOptions HeartsOptions() { return ProgramOptions::ForPlayer("hearts", HEARTS_VERSION); }
