#pragma once
// What the component model knows of classes: registered ones, and those of libraries that are not loaded yet. Every
// library has an index beside it, <Library>.dic, written after its link. The variable "QORLibraryPath" names one more
// folder with such libraries.
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "system/component.h"

namespace qor {
struct Pair {
  QORMetaClass* itf;
  Face face;
  Condition condition;
};

// A class that may answer an interface, in the order in which they are asked.
struct Candidate {
  QORMetaClass* extension;  // null: the object itself
  const Pair* pair;
  int step;  // of the walk through the types: a refusal ends the search behind its step
};

using Candidates = std::vector<Candidate>;

// All that may answer the interface for an object of this type. Loads the libraries that it takes. What is found is
// kept until the next registration.
const std::shared_ptr<const Candidates>& FindCandidates(QORMetaClass* type, const GUID& interfaceId);
const GUID* FindInterface(const char* name);
// Of a class or an interface; null when no library that is loaded has it.
QORMetaClass* FindMetaObject(const GUID& id);

// The type of an object that people or files name, such as a document by the ending of its file. It finds what extends
// that name, but stays apart from the types of the dictionary: else a file called "Jig.Sketch" would decide what a
// "Sketch" is.
QORMetaClass* TypeByName(const std::string& name, QORMetaClass* base);

// These load nothing: whether a library makes commands of the class, and all types that some class extends with exactly
// this interface.
bool HasCommandFactory(const char* commandClass);
std::set<std::string> FindExtendedTypes(const GUID& interfaceId);

// Catalogs are files of types that libraries make, several of them each a part perhaps. A library enters one of its
// functions for each, so that the index lists it.
void EnterCatalog(const char* file, const void* function);
// Loads the libraries that have a part in the catalog.
void LoadCatalog(const std::string& file);

// Loads all libraries that have an index, for those who list what there is.
void LoadAllLibraries();

// From now on only the libraries that the program links answer. For tests: their types may bear the names of real ones.
void ForgetIndexes();

// Writes the index of a library, which gets loaded for that; answers whether it worked.
bool WriteIndex(const char* library);
}  // namespace qor
