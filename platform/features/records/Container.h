#pragma once
// A container holds features by number and other containers in order. Only features are undone: containers come, get
// their identifiers and go without a word to the journal.
#include <map>
#include <set>
#include <vector>

#include "features/records/Feature.h"

namespace features {
class Document;

class Container : public qor::Object {
 public:
  // A member container of the parent, if given. The type comes below the supertype; without one it stands alone.
  Container(Document* document, Container* parent, QORMetaClass* type)
      : document(document), parent(parent), type(type) {}

  ~Container() override;
  static QORMetaClass* MetaObject();  // "QORContainer", the root of all types of containers

  QORMetaClass* GetMetaObject() const override { return type; }

  int IsNull() const override { return closed; }

  // The engine's side: members come and go, and their names are kept in view with the numbers in those like "Solid.3".
  void Enter(Feature&);
  void Leave(Feature&);
  void CountName(const Feature&, int by);
  int NextNumber();                                                     // for a new feature
  std::vector<Feature*> FindNamed(const QORUnicodeString& name) const;  // in the order of creation
  int NextInNames(const QORUnicodeString& startUpName) const;           // above those in use
  bool UsesNumberOf(const Feature&) const;                              // somebody here is named with the same number

  void Close();  // breaks all links and lets go of all members; the last step when a document closes

  Document* document;  // null: a catalog
  Container* const parent;
  QORMetaClass* const type;
  int id = 0;  // in its document; links from other documents name it
  QORUnicodeString userId;
  std::vector<QORUnicodeString> projectFlags;  // read with it
  std::map<int, Ref<Feature>> features;        // the living
  std::vector<Ref<Container>> containers;
  std::vector<Ref<Container>> catalogs;  // opened here
  QORUnicodeString catalog;              // the file it stands for, when it is one
  std::vector<Feature*> startUps;
  std::vector<Feature*> early;  // features whose class declares them, by number
  int lastNumber = 0;           // numbers are never used again
  bool wasRead = false;         // from a file, and has got no new feature since
  bool closed = false;

 private:
  std::map<QORUnicodeString, std::set<int>> named;                // by name, the features' numbers
  std::map<QORUnicodeString, std::map<int, int>> numbersInNames;  // by start-up, how many features bear each
};

// Registers a late type below its supertype; one that exists keeps its place. The roots are Feature::MetaObject() and
// Container::MetaObject().
QORMetaClass* LateType(const QORUnicodeString& type, QORMetaClass* supertype);
}  // namespace features
