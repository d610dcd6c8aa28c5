#pragma once

#include <string>

// 36 characters, lower case, with hyphens. It tells things apart, but is no secret. Seeded deals aren't disturbed.
std::string NewGuid();
