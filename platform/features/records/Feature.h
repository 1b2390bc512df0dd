#pragma once
// The record of a feature. All state of a feature lives here. Whoever changes it calls the operations below "Changes":
// each tells the journal how to turn it back, makes stale what depends on it, and marks the document as changed.
// Loading uses the same operations under a Session::Quiet, and may set the plain members.
#include <map>

#include "features/records/Value.h"
#include "system/component.h"

namespace features {
class Container;
struct Layout;

// How a change is turned back and forward again.
enum class ChangeKind {
  Exchange,  // one value for another: newer ones on the feature step aside for it
  Mark,      // the same, but it only tells whether the feature needs an update
  Part       // of a list, or of a life: it finds its way between others
};

class Feature : public qor::Object {
 public:
  enum Role { Instance, StartUp };

  // Joins the container as its member with that number, 0 for the next one. A start-up names that of its supertype.
  Feature(Container& container, QORMetaClass* type, Feature* startUp, Role role = Instance, int number = 0);
  ~Feature() override;
  static QORMetaClass* MetaObject();  // "QORSpecObject", the root of all types of features

  QORMetaClass* GetMetaObject() const override { return type; }  // the late type

  int IsNull() const override;  // dead, or its father is

  bool IsEarly() const { return role == Instance && !startUp; }  // its class declares it (QOREarlySpecAttr)

  // A start-up of a type of its own; others, such as those of products, belong to what people make.
  bool DefinesKind() const { return role == StartUp && (!startUp || startUp->type != type); }

  // Attributes. Position 1 is the first element of a list.
  const Declaration* Declared(Name) const;
  std::vector<Name> Attributes() const;  // as declared, supertypes first
  size_t Rank(Name) const;               // place in that order
  const Slot* Own(Name) const;           // null: nothing was said about this attribute
  const Value& Read(Name) const;         // its value, else the default; one that refers elsewhere holds that link
  QORAttrInOut Quality(Name) const;
  int Place(Name, const Feature* element) const;  // in a list of links, 0 when absent

  // Changes.
  void Write(Name, Value);
  void Reset(Name);  // as if nothing had been written
  void Insert(Name, int position, Element);
  void Replace(Name, int position, Element);
  void Erase(Name, int position);
  void Move(Name, int from, int to);
  void LeaveFather();
  void Declare(Declaration);  // an own one; in place of an earlier one of that name
  void Undeclare(Name);
  void SetQuality(Name, QORAttrInOut);
  void SetNames(const QORUnicodeString& name, bool automatic, const QORUnicodeString& displayName);
  void SetProperty(const QORUnicodeString& name, std::optional<CORBAAny> value);  // nothing: deletes it
  void SetClean(bool);  // the journal need not know: it follows from what the feature was built from
  void SetBuilt(int stamp, std::uint64_t basis);
  void Demand();                    // an update, though no value says so
  void TakeResult();                // outside of a build; the result itself has a journal of its own
  void SetSeen(Link&, int stamp);   // of an input in another document, by an update of this feature
  void Die();                       // the last step of a removal
  void Return();                    // after it died; its father has to take it in again
  void TakePlaceOf(Feature& gone);  // of the same container: with its names, and all that was stored about it

  // Features with a class of their own answer these in their way.
  virtual Feature* MakeLike(Container& destination, Feature* startUp) const;  // for a copy, with one reference

  // Whether a component that leaves a list of this feature leaves an empty place.
  virtual bool KeepsPlaces() const { return false; }

  virtual void OnStored(Name) {}  // the value in that slot changed, perhaps by an undo

  // Read by everybody; written by the changes above, and by loading.
  const Ref<Container> container;
  QORMetaClass* type;  // settled once the feature is made
  const Ref<Feature>
      startUp;  // what the instance was made from at the end of the chain; of a start-up: its supertype's
  const Role role;
  int number;  // names it for good, outside of its container, too
  QORUnicodeString name, displayName;
  bool automatic = true;  // the name was given by the modeler
  std::vector<Declaration> declarations;
  std::vector<Slot> slots;
  std::map<QORUnicodeString, CORBAAny> properties;
  std::vector<Link*> pointing;  // links to this feature and its attributes, oldest first
  Feature* father = nullptr;
  bool dead = false;
  int deaths = 0;  // removals and undone creations, which windows turn back in any order; it lives at none
  bool clean = false;
  int stamp = 0;
  std::uint64_t basis = 0;   // what it was built from (Basis.h); 0: nobody knows
  std::uint64_t demand = 0;  // version of the last demand for an update
  std::uint64_t changed;     // number of the last change, in the count of the session; a new feature is as if changed

  // Of the update, whose header tells how they work together; never saved.
  bool updating = false;
  bool refused = false;                // SetUpToDate(0) during the update
  bool asking = false;                 // whether it is up to date
  bool known = false, answer = false;  // what was answered, until something changes; its inputs are known too
  bool behind = false;                 // for "searching" ones: clean, but answered no when last asked
  bool searching = false;              // it added inputs beyond its attributes
  int updatedIn = 0;                   // number of the last update that came by

 private:
  friend struct Link;
  const Layout& Types() const;  // what the start-ups declare
  Slot& Get(Name);
  void Stand(LinkPtr&, Name);
  void FindFather();
  template <class Turn>
  void Do(Turn, ChangeKind = ChangeKind::Exchange);
  void ChangeDocument();
  void Exchange(Name, bool& written, Value&, std::uint64_t& version);
  void Put(Name, bool written, Value);

  struct Spot {  // in a list
    int position;
    std::uint64_t behind = 0;  // the link before it, which is a better guide when others have come or gone since
  };

  // Of what only changes in part. It returns to a former one only if nobody else has changed it since.
  struct Version {
    std::optional<std::uint64_t> left, other;
    void Turn(std::uint64_t& now);
  };

  struct Edit {  // of a list
    Spot spot;
    std::uint64_t serial;            // of the link there
    std::optional<Element> element;  // while it is out of the list; none if somebody else took it
    bool takesOut = !element;
    Version version = {};
  };

  // Windows turn their steps in any order. So an edit may have to take out a link that a newer one has taken already;
  // when the newer one then puts it back, it stays out until the older one puts it in again as well.
  struct Missing {
    int times = 0;  // how often it was to be taken out and was not there
    LinkPtr held;   // when it was put back and stayed out
  };

  void TurnEdit(Name, Edit&);
  void MissOut(Edit&);
  void MissIn(Edit&);
  void TurnMove(Name, std::uint64_t serial, int& from, Spot& to, Version&);
  template <class Item>
  static Item TakeOut(std::vector<Item>&, size_t at, Spot&);
  template <class Item>
  static int PutIn(std::vector<Item>&, const Spot&, Item);  // its position
  void StartList(Name);
  void TurnDeclaration(Name, size_t& place, std::optional<Declaration>&);
  void DeclareAgain(Name);

  struct Built {
    int stamp;
    std::uint64_t basis;
  };

  void TurnBuilt(Built& left, Built& other);
  void TurnLife(int by);
  void ExchangeNumbers(Feature& other);
  void RecordLife(int by);
  std::map<std::uint64_t, Missing> missing;  // by serial
  mutable std::unique_ptr<Layout> layout;    // of a start-up
};

const char* DestructionEvent();  // published by a feature when it dies
}  // namespace features
