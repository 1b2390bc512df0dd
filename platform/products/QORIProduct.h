#pragma once
// A product. A reference holds what all its instances share: texts, content, shapes, contexts, components. A component
// is one instance held by a reference, with its name and place. What a tree shows below a component is an occurrence:
// one object for each place in the tree, which shares name and place with its component. Every operation may be asked
// of all three. An empty handle means: none.
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

QOR_DECLARE(QORIConnector)
QOR_DECLARE(QORILinkableObject)
QOR_DECLARE(QORIPrdContextInput)
QOR_DECLARE(QORIProduct)

class QORIProduct : public QORBaseUnknown {
  QOR_INTERFACE(QORIProduct, QORBaseUnknown, "f4e285a7-8149-5b56-92bf-7a06984e5fad", "QORProductStructure1")
  // The tree.
  virtual QORIProduct_var ReferenceOf() = 0;  // of a reference: itself
  virtual QORIProduct_var FatherOf() = 0;     // what holds it in the tree; empty for a root
  virtual QORIProduct_var ComponentIn(
      const QORIProduct_var& reference) = 0;  // the component of that reference behind it
  // This product when it lies under the root, else the first one there with the same component.
  virtual QORIProduct_var InstanceUnder(const QORIProduct_var& root) = 0;

  // Texts of the reference. The identifier is the part number.
  virtual QORUnicodeString GetIdentifierText() = 0;
  virtual void SetIdentifierText(const QORUnicodeString& text) = 0;
  virtual QORUnicodeString GetRevision() = 0;
  virtual void SetRevision(const QORUnicodeString& text) = 0;
  virtual QORUnicodeString GetDefinition() = 0;
  virtual void SetDefinition(const QORUnicodeString& text) = 0;
  virtual QORUnicodeString GetNomenclature() = 0;
  virtual void SetNomenclature(const QORUnicodeString& text) = 0;
  virtual QORUnicodeString GetReferenceDescription() = 0;
  virtual void SetReferenceDescription(const QORUnicodeString& text) = 0;

  // The name of the component; a reference has one of its own.
  virtual QORUnicodeString GetInstanceName() = 0;
  virtual void SetInstanceName(const QORUnicodeString& name) = 0;

  // Representations. A file is one of its shapes; a part is its content.
  virtual int AddShape(const QORUnicodeString& type, const QORUnicodeString& path, const QORUnicodeString& text,
                       int flag) = 0;                   // 0: done
  virtual QORListValQORUnicodeString ListShapes() = 0;  // the paths
  // Ties the part to the reference; out is the content. The result is for QORIProductInSession.
  virtual int AttachContent(const QORILinkableObject_var& content, const QORUnicodeString& name,
                            QORBaseUnknown_var& out, int flag) = 0;
  // A new connector from this product to an object in it, or the given one led there.
  virtual QORIConnector_var MakeConnector(const QORILinkableObject_var& target, const QORIConnector_var& existing) = 0;
  virtual QORILinkableObject_var ContentOf(int flag) = 0;

  // Contexts: the products as which the part was edited in an assembly. They count from 1, the first is the product in
  // work. A negative status refuses.
  virtual int CurrentContext() = 0;                             // the one in use, 0: none
  virtual int AddContext(const QORIProduct_var& instance) = 0;  // its number; it is in use from now on
  virtual int ContextCount() = 0;
  virtual QORIProduct_var ContextInstance(int number) = 0;
  virtual int AddContextInput(const QORIPrdContextInput_var& input, int number) = 0;
  virtual int RemoveContextInput(const QORIPrdContextInput_var& input, int number) = 0;
  virtual QORListValQORBaseUnknown_var ListContextInputs(int number) = 0;
  virtual int DropContext(int number) = 0;  // with its inputs

  virtual int IsBeingDragged() = 0;  // 1 between the notices that begin and end the drag of an instance
};
QOR_HANDLE(QORIProduct)
