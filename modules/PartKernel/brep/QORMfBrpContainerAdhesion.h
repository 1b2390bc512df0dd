#pragma once
// The container "QORMFBRP" of a part document: it holds the naming graph of the part, saves it and undoes it.
#include "PartKernel/interfaces/QORIMfBrepContainer.h"
#include "features/QORINamingContext.h"
#include "features/QORIStream.h"
#include "features/QORIUndoTransaction.h"
#include "features/QORInit.h"
#include "features/documents/QORElementAdhesion.h"
#include "system/events.h"

class QORMfBrpContainerAdhesion
    : public qor::Answers<QORElementAdhesion, QORIMfBrepContainer, QORIStream, QORIUndoTransaction, QORInit> {
  QOR_CLASS(QORMfBrpContainerAdhesion, QORElementAdhesion)
  QORMfBrpContainerAdhesion();
  ~QORMfBrpContainerAdhesion() override;
  static QORMfBrpContainerAdhesion* FindContainerOfGraph(const QORBrpGraph* graph);  // null: of no open document

  QORBrpGraph* GetBrpGraph() override;  // made when it is first asked for
  QORINamingContext_var GetGeometryNamingContext();
  QORINamingContext_var GetFeatureNamingContext();

  // For developers. 1: a line for each scope, 2 to 4: names and features in less and less detail, any other number:
  // what the debug switch asks for, which the modes from 2 on add.
  void DumpContents(int mode);

  HRESULT Stream(QORStreamArea*& area) override;
  HRESULT UnStream(QORStreamArea* area) override;

  int NewTransaction() override;
  void AbortTransaction(int number) override;
  void ForgetTransaction(int number) override;
  void CommitTransaction(int number) override;
  void RedoTransaction(int number) override;
  int IsEmptyTransaction(int number) override;

  void Init(int) override;

  QORBaseUnknown* GetRootContainer(const char*) override { return nullptr; }

  // It has no members and takes none.
  QORListValQORBaseUnknown_var ListMembers(const char*) override { return {}; }

  QORBaseUnknown_var CreateContainer(const QORUnicodeString&, const char*, const QORUnicodeString&) override;
  void remove(int closing) override;

 private:
  void InitNamingContexts();
  void OnRemoveContainer(const char*, void*, QORNotification*, void*, long);
  void DeleteBrpGraph();
  void TraceContents(const char* title);

  QORBrpGraph* graph = nullptr;
  bool contextsReady = false, isJustRead = false;
  QORINamingContext_var geometryContext, featureContext;
};
