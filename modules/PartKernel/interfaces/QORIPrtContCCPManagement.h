#pragma once
// Prepares deletions and completes pastes in a container.
#include "system/component.h"

QOR_DECLARE(QORISpecObject)

class QORIPrtContCCPManagement : public QORBaseUnknown {
  QOR_INTERFACE(QORIPrtContCCPManagement, QORBaseUnknown, "b1f3646c-8ada-11d2-adf3-00805f9ba2f6", "RidadudovaZavuzaz")
  virtual void PrepareDeleteOfBooleanOperation(const QORISpecObject_var& operation) = 0;
  virtual void PrepareDeleteOfShapeFeature(const QORISpecObject_var& feature) = 0;
  virtual void PrepareDeleteOfBloc(const QORISpecObject_var& bloc) = 0;
  virtual QORISpecObject_var AddFeatureInTool(QORISpecObject_var feature) = 0;
  virtual QORISpecObject_var AddSolidInTool(QORISpecObject_var solid) = 0;
  virtual QORISpecObject_var AddGeometricalElementInTool(QORISpecObject_var element) = 0;
  virtual int IsFeatureRemovable(const QORISpecObject_var& feature, QORListValQORISpecObject_var* removed) = 0;
  virtual void RestoreOneCurrentFeatureAfterDelete(QORListValQORISpecObject_var* deleted) = 0;
  virtual void PrepareCurrentFeatureBeforeDelete(const QORISpecObject_var& feature) = 0;
  virtual void RefreshFormFeatureAfterPaste(const QORISpecObject_var& feature, const QORBaseUnknown_var& newSketch) = 0;
  virtual void SwapSketchAfterPaste(const QORISpecObject_var& feature, const QORBaseUnknown_var& newSketch,
                                    const QORISpecObject_var& oldSketch) = 0;
  virtual void RestoreParameters(const QORBaseUnknown_var& feature) = 0;
  virtual void AddFeatureToCleanAfterPaste(const QORISpecObject_var& feature) = 0;
  virtual void CleanFeatureDataAfterPaste(const QORISpecObject_var& feature) = 0;
  virtual void CleanDataAfterPaste() = 0;
  virtual void AddFeatureToDestroyOnIncident(const QORISpecObject_var& feature) = 0;
  virtual void DestroyFeaturesAfterIncident() = 0;
};
QOR_HANDLE(QORIPrtContCCPManagement)
