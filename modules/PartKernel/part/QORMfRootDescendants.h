#pragma once
// Children of mechanical features: the common rules, and display and tree are told what came, went and moved. Types
// whose children need more derive from this class and override OnAdded, after which they call this one's.
#include "PartKernel/features/auto_release_handles.h"
#include "features/records/QORSpecDescendants.h"

class QORMfRootDescendants : public QORSpecDescendants {
  QOR_CLASS(QORMfRootDescendants, QORSpecDescendants)

 protected:
  // The reference of the product that the part belongs to, else the document's root: names are unique in a document.
  QORBaseUnknown_var GetNamingFather() override;
  void OnAdded(const QORISpecObject_var& child) override;
  void OnRemoved(const QORISpecObject_var& child) override;
  void OnMoved(const QORISpecObject_var& child) override;
  [[noreturn]] void Fail(const char* text) override;

 private:
  QORISpecObject_ARH namingFather;
};
