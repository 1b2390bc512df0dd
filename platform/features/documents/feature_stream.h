#pragma once
// The features of a container as bytes. Values point from container to container, so all containers of a document are
// read together: first the start-ups, then the other features, then what they hold.
#include <string>
#include <string_view>
#include <vector>

#include "features/records/Container.h"

namespace features {
// A late type as a file names it: itself and all types above it, up to the root.
std::vector<QORUnicodeString> NamesOfType(const QORMetaClass* type, const QORMetaClass* root);
QORMetaClass* TypeOfNames(const std::vector<QORUnicodeString>& names, QORMetaClass* root);

std::string WriteFeatures(const Container&);
bool ReadStartUps(Container&, std::string_view bytes);  // false when one waits for a start-up of another container
void ReadInstances(Container&, std::string_view bytes);
void ReadValues(Container&, std::string_view bytes);
bool HoldsDeclared(const Feature&);  // once all is read: start-ups of the document may come behind their instances
}  // namespace features
