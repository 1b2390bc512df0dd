// Attributes that neither make parents nor children: what a feature holds, and the order of shape features in a body.
#include "PartKernel/structure/AnalysisStep.h"
#include "PartKernel/structure/QORIMfStructureHide.h"

static TraceLines hidingTrace("MMStructHide", "QORMfAnalyse trace");

class QORMfFeatureStructureHideExt : public qor::Answers<qor::Object, QORIMfStructureHide> {
  QOR_CLASS(QORMfFeatureStructureHideExt, QORBaseUnknown)

  int IsNotExposed(const QORISpecAttrKey_var& key) override {
    return key->GetName() == "_FtrList" || key->GetName() == "FromExternalSpecification";
  }

  int IsHidden(const QORISpecAttrKey_var&) override { return 0; }
};
QOR_REGISTER(QORMfFeatureStructureHideExt, DataExtension, "RidadudovaZavuzaz", "MechanicalFeature")
QOR_ANSWERS(QORMfFeatureStructureHideExt, QORIMfStructureHide)

class QORMfShapeStructureHideExt : public qor::Answers<qor::Object, QORIMfStructureHide> {
  QOR_CLASS(QORMfShapeStructureHideExt, QORBaseUnknown)

  int IsNotExposed(const QORISpecAttrKey_var& key) override {
    return key->GetName() == "_FtrList" && Tell(" n expose pas l attribut ", key);
  }

  int IsHidden(const QORISpecAttrKey_var& key) override {
    return (key->GetName() == "ResultIN" || key->GetName() == "ResultOUT") &&
           Tell(" considere comme hidden l attribut ", key);
  }

 private:
  bool Tell(const char* text, const QORISpecAttrKey_var& key) {
    QORISpecObject_var self = GetImpl();
    hidingTrace(AnalysisStep::Indent(self), " l objet ", self, text, key->GetName());
    return true;
  }
};
QOR_REGISTER(QORMfShapeStructureHideExt, DataExtension, "RidadudovaZavuzaz", "MechanicalShapeFeature")
QOR_ANSWERS(QORMfShapeStructureHideExt, QORIMfStructureHide)
