// What others may connect to in a part: its direct children of the types they ask for.
#include "features/QORIConnectable.h"
#include "features/QORIDescendants.h"
#include "features/documents/QORExtensionAdapter.h"

class QORMfPartConnectableExt : public qor::Answers<QORLinkableSpecObject, QORIConnectable> {
  QOR_CLASS(QORMfPartConnectableExt, QORLinkableSpecObject)

  QORListValQORBaseUnknown_var* ListConnectables(const QORListValQORUnicodeString& types) override {
    auto* connectables = new QORListValQORBaseUnknown_var;
    for (const QORISpecObject_var& child : qor::ChildrenOf(GetImpl()))
      for (const QORUnicodeString& type : types)
        if (child->GetType() == type) connectables->Append(child);
    return connectables;
  }

  QORListValQORBaseUnknown_var* ListConnectablesOfTypes(const QORListValQORUnicodeString& types) override {
    return ListConnectables(types);
  }
};
QOR_REGISTER(QORMfPartConnectableExt, DataExtension, "RidadudovaZavuzaz", "MechanicalPart")
QOR_ANSWERS(QORMfPartConnectableExt, QORIConnectable)
