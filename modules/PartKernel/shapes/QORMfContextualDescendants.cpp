// Children of shape features and of other features that work on faces, edges and vertices: a selection that becomes
// their child looks for its support anew.
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/part/QORMfRootDescendants.h"

class QORMfContextualDescendants : public QORMfRootDescendants {
  QOR_CLASS(QORMfContextualDescendants, QORMfRootDescendants)
 protected:
  void OnAdded(const QORISpecObject_var& child) override {
    QORMfRootDescendants::OnAdded(child);
    if (QORIMfBRep_var selection = child) selection->RetargetSupport();
  }
};
QOR_REGISTER(QORMfContextualDescendants, DataExtension, "RidadudovaZavuzaz", "MechanicalShapeFeature",
             "MechanicalInternalFeature", "OpenFeature", "GeometricalElement3D")
QOR_ANSWERS(QORMfContextualDescendants, QORIDescendants)
QOR_ANSWERS(QORMfContextualDescendants, QORINewDescendants)
