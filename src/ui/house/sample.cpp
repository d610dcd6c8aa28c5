#include "ui/house/sample.h"

namespace house {
namespace {

std::vector<const Sample*>& Registered() {
    static std::vector<const Sample*> samples;
    return samples;
}

}  // namespace

Sample::Sample(std::string name, SceneObject::Builder show, float seconds)
    : name(std::move(name)), show(std::move(show)), seconds(seconds) {
    Registered().push_back(this);
}

const std::vector<const Sample*>& Sample::All() { return Registered(); }

}  // namespace house
