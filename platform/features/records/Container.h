#pragma once
// A container holds features by number and other containers in order. Only features are undone: containers come, get
// their identifiers and go without a word to the journal.
#include <map>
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
  QORMetaClass* GetMetaObject() const override { return type; }
  int IsNull() const override { return closed; }

  void Close();  // breaks all links and lets go of all members; the last step when a document closes

  Document* document;  // null: a catalog
  Container* const parent;
  QORMetaClass* const type;
  int id = 0;  // in its document; links from other documents name it
  QORUnicodeString userId;
  std::vector<QORUnicodeString> projectFlags;  // read with it
  std::map<int, Ref<Feature>> features;  // the living
  std::vector<Ref<Container>> containers;
  std::vector<Ref<Container>> catalogs;  // opened here
  QORUnicodeString catalog;              // the file it stands for, when it is one
  int lastNumber = 0;                    // numbers are never used again
  bool closed = false;
};

// Registers a late type below its supertype (null: below none); one that exists keeps its place.
QORMetaClass* LateType(const QORUnicodeString& type, QORMetaClass* supertype);
}  // namespace features
