#pragma once
// The registry of a part's selections. They hold on to the naming graph, so they are made invalid before an update, and
// before a scope that they depend on is deleted. Selections enter themselves and leave when they die.
#include "PartKernel/interfaces/QORINamingPart.h"
#include "features/QORINamingContext.h"
#include "system/hash.h"

class QORNamingPart : public qor::Answers<qor::Object, QORINamingPart, QORINamingContext> {
  QOR_CLASS(QORNamingPart, QORBaseUnknown)

 public:
  ~QORNamingPart() override;

  QORNamingPart* GetNamingPart() override { return this; }
  void UnsetBRepAccessesInScope(QORBrpScope* scope) override;
  void UnsetBRepAccesses() override;
  void DeleteBRepAccesses() override;
  void DumpBRepAccesses() override;

  // Null and unknown objects are ignored.
  void AddAdhesion(QORBaseUnknown* selection) { Add(adhesions, selection); }
  void RemoveAdhesion(QORBaseUnknown* selection) { Remove(adhesions, selection); }
  void AddAccessImpl(QORBaseUnknown* selection) { Add(implementations, selection); }
  void RemoveAccessImpl(QORBaseUnknown* selection) { Remove(implementations, selection); }
  void AddSubElemImpl(QORBaseUnknown* selection) { Add(implementations, selection); }
  void RemoveSubElemImpl(QORBaseUnknown* selection) { Remove(implementations, selection); }

  // Turns a stored selection (the number of a feature, then a label) into a selection again.
  QORBaseUnknown* ResolveConnector(const _SEQUENCE_octet& identifier, int, const char*) override;
  int GetContextKind() override { return 0; }
  QORListValQORBaseUnknown_var ListConnectors() override { return {}; }
  int CountConnectors() override { return 0; }
  _SEQUENCE_octet GetContextName() override;
  bool IsComplete() override { return true; }
  bool IsReadable() override { return true; }

 private:
  static void Add(QORHashTable& table, QORBaseUnknown* selection);
  static void Remove(QORHashTable& table, QORBaseUnknown* selection);

  QORHashTable adhesions;        // borne by naming nodes
  QORHashTable implementations;  // objects of their own
};
