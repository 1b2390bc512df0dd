#pragma once
// Naming references: small trees of texts that say in words what a selection stands for, in scripts and documents.
#include <memory>
#include <vector>

#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"
class QORNamingReference;
using QORListPtrQORNamingReference = QORListPtr<QORNamingReference*>;

// The written form of a reference, e.g. Edge(Face(Pad.1,2),Face(Pad.1,0,Face(Sketch.1,r1))).
class QORNamingPrintable {
 public:
  explicit QORNamingPrintable(const QORUnicodeString& text) : text(text) {}

  const QORUnicodeString& GetPrintable() const { return text; }

  QORNamingReference* BuildReference() const;  // new; a text without parentheses gives an atom, a faulty one throws

 private:
  QORUnicodeString text;
};

// The creator gives its reference back with Release.
class QORNamingReference : public qor::Object {
  QOR_CLASS(QORNamingReference, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

 public:
  virtual QORNamingPrintable PrintableName() const = 0;
};

// One text.
class QORNamingAtom : public QORNamingReference {
  QOR_CLASS(QORNamingAtom, QORNamingReference)

 public:
  explicit QORNamingAtom(const QORUnicodeString& text) : text(text) {}

  QORNamingPrintable PrintableName() const override { return QORNamingPrintable(text); }

 private:
  QORUnicodeString text;
};

// A keyword with arguments. It takes them over: releasing the root of a tree releases the tree.
class QORNamingEtiquette : public QORNamingReference {
  QOR_CLASS(QORNamingEtiquette, QORNamingReference)

 public:
  QORNamingEtiquette(const QORNamingPrintable& keyword, const QORListPtrQORNamingReference& arguments);
  ~QORNamingEtiquette() override;

  QORNamingReference* GetType() const { return type; }  // the keyword as an atom; it and the arguments stay in the tree

  const QORListPtrQORNamingReference& GetArgument() const { return arguments; }

  QORNamingPrintable PrintableName() const override;

 private:
  QORNamingAtom* type;
  QORListPtrQORNamingReference arguments;
};
