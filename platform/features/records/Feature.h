#pragma once
// The record of a feature. All state of a feature lives here. Whoever changes it calls the operations below "Changes":
// each tells the journal how to turn it back, makes stale what depends on it, and marks the document as changed.
// Loading uses the same operations under a Session::Quiet, and may set the plain members.
#include <map>

#include "features/records/Value.h"
#include "system/component.h"

namespace features {
class Container;

class Feature : public qor::Object {
 public:
  // Joins the container: as its member with that number, 0 for the next one.
  Feature(Container& container, QORMetaClass* type, Feature* startUp, int number = 0);
  ~Feature() override;

  QORMetaClass* GetMetaObject() const override { return type; }  // the late type
  int IsNull() const override;                                   // dead, or its father is

  // Attributes. Position 1 is the first element of a list.
  const Declaration* Declared(Name) const;
  std::vector<Name> Attributes() const;  // as declared, supertypes first
  const Slot* Own(Name) const;           // null: nothing was said about this attribute
  const Value& Read(Name) const;         // its value, else the default; one that refers elsewhere holds that link
  QORAttrInOut Quality(Name) const;
  int Place(Name, const Feature* element) const;  // in a list of links, 0 when absent

  // Changes.
  void Write(Name, Value);
  void Insert(Name, int position, Element);
  void Erase(Name, int position);
  void Move(Name, int from, int to);
  void Declare(Declaration);
  void Undeclare(Name);
  void SetQuality(Name, QORAttrInOut);
  void SetNames(const QORUnicodeString& name, bool automatic, const QORUnicodeString& displayName);
  void SetProperty(const QORUnicodeString& name, std::optional<CORBAAny> value);  // nothing: deletes it
  void SetState(bool clean, int stamp);
  void Die(int closing);  // the last step of a removal

  // Read by everybody; written by the changes above, and by loading.
  Container* const container;
  QORMetaClass* const type;
  const Ref<Feature> startUp;  // null: this is a start-up
  const int number;
  QORUnicodeString name, displayName;
  bool automatic = true;  // the name was given by the modeler
  std::vector<Declaration> declarations;
  std::vector<Slot> slots;
  std::map<QORUnicodeString, CORBAAny> properties;
  std::vector<Link*> pointing;  // links to this feature and its attributes, oldest first
  Feature* father = nullptr;
  bool dead = false;
  bool clean = false;
  int stamp = 0;

  // Of the update; never saved.
  bool updating = false;
  bool refused = false;  // SetUpToDate(0) during the update
  bool asking = false;
  bool known = false, current = false, answer = false;  // what was found at the last question, until something changes
  int updatedIn = 0;

 private:
  friend struct Link;
  Slot& Get(Name);
  void Stand(LinkPtr&, Name);   // enters the link in its target
  static void Leave(LinkPtr&);  // takes it out again
  void Exchange(Name, bool& written, Value&);
  void TurnElement(Name, int position, std::uint64_t serial, std::optional<Element>&);
  void TurnLife();
};
}  // namespace features
