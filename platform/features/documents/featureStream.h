#pragma once
// The features of a container as bytes. Values point from container to container, so all containers of a document are
// read together: first the start-ups, then the other features, then what they hold.
#include <string>
#include <string_view>

#include "features/records/Container.h"

namespace features {
std::string WriteFeatures(const Container&);
bool ReadStartUps(Container&, std::string_view bytes);  // false when one waits for a start-up of another container
void ReadInstances(Container&, std::string_view bytes);
void ReadValues(Container&, std::string_view bytes);
}  // namespace features
