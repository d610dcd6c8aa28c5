/*
 * Fills the pattern of a version 4 UUID with random digits; y takes only variant digits.
 */
#include "foundation/util/guid.h"

#include <random>

std::string NewGuid() {
    std::random_device entropy;
    std::string guid = "xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx";
    for (char& c : guid) {
        if (c == 'x') c = "0123456789abcdef"[entropy() % 16];
        if (c == 'y') c = "89ab"[entropy() % 4];
    }
    return guid;
}
