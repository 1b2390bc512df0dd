#pragma once
// The dictionary: which classes and late types there are, and who answers which interface for them. Libraries enter
// theirs while they are loaded, through the macros of registration.h. A library that is not loaded yet has an index
// beside it, so whatever is asked here loads the libraries that it takes.
#include <string>
#include <vector>

#include "system/component/identifiers.h"

class QORBaseUnknown;
class QORCommand;

namespace qor {
class Object;
// The interface, as the given extension or object has it.
using Face = QORBaseUnknown* (*)(Object*);
// Whether the object answers the interface now; asked at each query.
using Condition = int (*)(QORBaseUnknown*, const GUID*);
using CommandFactory = QORCommand* (*)(void* argument);
}  // namespace qor

enum ENUMTypeOfClass { Implementation = 1, DataExtension = 2, CodeExtension = 3, Interface = 7 };

// What is known of a class, an interface or a late type. There is one for each name, and it lasts as long as the
// program, so two types are the same when their pointers are.
struct QORMetaClass {
  std::string name, framework;
  ENUMTypeOfClass kind;
  QORMetaClass* base;
  GUID id;
  qor::Object* (*create)();  // null when nobody creates the class by name
  void SetExtensionOf(const char* type);
};

// Enters a class that extends these types; one that is known already is completed.
QORMetaClass* fct_RetrieveMetaObject(const char* name, ENUMTypeOfClass, QORMetaClass* base,
                                     std::vector<const char*> types, const char* framework, GUID = {},
                                     qor::Object* (*create)() = nullptr);
QORMetaClass* fct_FindMetaObject(const char* name);  // null when no library has it

// Enters that a class answers an interface, or how a command is made.
struct QORFillDictionary {
  QORFillDictionary(QORMetaClass* c, QORMetaClass* i, qor::Face, qor::Condition);
  QORFillDictionary(const char* commandClass, qor::CommandFactory);
};

namespace qor {
// A new object of a class or late type, null when there is none; the caller owns its reference.
QORBaseUnknown* CreateByName(const char* type);
// The function that makes a command of this class, null when there is none.
CommandFactory FindCommandFactory(const char* commandClass);

// A class that extends a late type, and the library that still has to be loaded for it (else an empty text).
struct Extender {
  std::string className, library;
};

// All classes that extend the type with an interface derived from the one given; loads nothing.
std::vector<Extender> FindExtenders(const char* type, const GUID& interfaceId);
}  // namespace qor
