#pragma once
// The way from the feature container of a part to everything around it: the part, the other containers, the start-ups.
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/features/auto_release_handles.h"
#include "PartKernel/interfaces/QORIPrtStartUps.h"
#include "features/documents/QORExtensionAdapter.h"

class QORMfEnv : public qor::Answers<QORExtensionAdapter, QORIPrtContainer, QORIPrtStartUps> {
  QOR_CLASS(QORMfEnv, QORExtensionAdapter)
  QORMfEnv();

  QORISpecObject_var GetPart() override;
  QORIContainer_var GetContainer() override;
  QORIContainer_var GetGeometryContainer() override;

  QORIContainer_var GetResultContainer() override { return GetGeometryContainer(); }

  QORIContainer_var GetBRepContainer() override;

  QORISpecObject_var FindStartUp(const QORUnicodeString& name) override;
  QORListValQORISpecObject_var* ListStartUps() override;
  void CreateStartUps() override;

 private:
  void OnRemoveContainer(const char*, void*, QORNotification*, void*, long);

  QORIContainer_var brepContainer, geometryContainer;
  QORISpecObject_ARH part;
  bool removed = false;
};
