#pragma once
// The registry of a part's selections. They hold on to the naming graph, so they are made invalid before an update, and
// before a scope that they depend on is deleted. Selections enter themselves and leave when they die.
#include <vector>

#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORINamingPart.h"
#include "features/QORINamingContext.h"
#include "system/events.h"
#include "system/hash.h"

class QORError;

class QORNamingPart : public qor::Answers<qor::Object, QORINamingPart, QORINamingContext> {
  QOR_CLASS(QORNamingPart, QORBaseUnknown)

 public:
  QORNamingPart();
  ~QORNamingPart() override;

  QORNamingPart* GetNamingPart() override { return this; }

  void UnsetBRepAccessesInScope(QORBrpScope* scope) override;
  void UnsetBRepAccesses() override;
  void DeleteBRepAccesses() override;
  void DumpBRepAccesses() override;

  void AddAdhesion(QORIBRepAccess* selection) { adhesions.Insert(selection); }

  void RemoveAdhesion(QORIBRepAccess* selection) { adhesions.Remove(selection); }

  void AddAccessImpl(QORIBRepAccess* selection) { implementations.Insert(selection); }

  void RemoveAccessImpl(QORIBRepAccess* selection) { implementations.Remove(selection); }

  void AddSubElemImpl(QORIBRepAccess* selection) { implementations.Insert(selection); }

  void RemoveSubElemImpl(QORIBRepAccess* selection) { implementations.Remove(selection); }

  // Turns a stored selection (the number of a feature, then a label) into a selection again.
  QORBaseUnknown* ResolveConnector(const _SEQUENCE_octet& identifier, int mode, const char*) override;

  int GetContextKind() override { return 0; }

  QORListValQORBaseUnknown_var ListConnectors() override { return {}; }

  int CountConnectors() override { return 0; }

  _SEQUENCE_octet GetContextName() override;

  bool IsComplete() override { return true; }

  bool IsReadable() override { return true; }

 private:
  std::vector<QORIBRepAccess*> ListSelections() const;
  QORISpecObject_var FindElement(int number) const;
  QORBrpScope* FindScope(int number) const;
  QORIBRepAccess_var FindSelection(const _SEQUENCE_octet& identifier) const;
  QORIBRepAccess_var FindMoved(const _SEQUENCE_octet& identifier) const;
  QORIBRepAccess_var FindOnSurface(const _SEQUENCE_octet& identifier) const;
  QORISpecObject_var FindFeature(const _SEQUENCE_octet& identifier, const QORIBRepAccess_var& found) const;
  void DumpFailure(const _SEQUENCE_octet& identifier, QORError* error) const;

  void OnDestroy(const char*, void*, QORNotification*, void*, long) { DeleteBRepAccesses(); }

  QORHashTable adhesions;        // borne by naming nodes
  QORHashTable implementations;  // objects of their own
};
