#include "engine/core/global.h"

#include <vector>

namespace engine {
namespace {

std::vector<GlobalBase*>& InUse() {
    static auto& globals = *new std::vector<GlobalBase*>;  // never ends, so that it is there for every static
    return globals;
}

}  // namespace

void GlobalBase::Adopt(void* value, void (*destroy)(void*)) {
    _value = value;
    _destroy = destroy;
    InUse().push_back(this);
}

void GlobalBase::ResetAll() {
    // A destructor may wake another global again; that one joins the list and ends in its turn.
    while (!InUse().empty()) {
        GlobalBase* global = InUse().back();
        InUse().pop_back();
        global->_destroy(std::exchange(global->_value, nullptr));
    }
}

}  // namespace engine
