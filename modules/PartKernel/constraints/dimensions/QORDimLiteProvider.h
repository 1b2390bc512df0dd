#pragma once
// Gives the parameters of features dimensions in space, and finds these again. A dimension made here holds its
// parameter in "MAvalue"; a parameter may bring its own dimension in "Madimension3d".
#include "PartFacets/interfaces/QORDimFeatHook.h"
#include "PartFacets/interfaces/QORIDimFactory.h"
#include "PartFacets/interfaces/QORIDimProvider.h"
#include "features/QORIContainer.h"
#include "features/QORISpecObject.h"

class QORDimLiteProvider : public qor::Answers<qor::Object, QORIDimProvider> {
  QOR_CLASS(QORDimLiteProvider, QORBaseUnknown)
  QORDimLiteProvider() = default;

  explicit QORDimLiteProvider(QORIContainer_var container) : factory(container) {}

  void Init() override { factory->Init(); }

  void CreateParameter(QORDimFeatHook& hook, QORICkeParm_var& parameter) override;  // of the feature given to Do
  QORIDimCst_var CreateParameter(QORISpecObject_var& feature, QORICkeParm_var& parameter) override;
  QORIDimFilter_var GetFilterObject() override;  // empty: all are shown
  QORDimFeatHook& Do(QORISpecObject_var feature) override;

  void Done(QORDimFeatHook&) override {}

  QORIDimDimensionStyle_var Look(QORIDimCst_var dimension) override;
  QORIDimDimensionStyle_var CreateStyle(QORIDimCst_var dimension) override;
  QORIDimDimensionStyle_var CreateStyle(int kind) override;
  QORIDimCst_var InternalCreateParameter(QORISpecObject_var& feature, QORICkeParm_var& parameter) override;
  void RemoveParameter(QORISpecObject_var& feature, QORICkeParm_var& parameter) override;
  QORIDimCst_var LocateParameter(const QORISpecObject_var& feature, const QORICkeParm_var& parameter) override;

 private:
  QORIDimFactory_var factory;
  QORISpecObject_var current;
  QORDimFeatHook hook;
};
