// Bodies and sets have neither parents nor children: what they hold has.
#include "PartKernel/structure/AnalysisStep.h"
#include "PartKernel/structure/QORMfFeatureAnalysisExt.h"

class QORMfToolAnalysisExt : public QORMfFeatureAnalysisExt {
  QOR_CLASS(QORMfToolAnalysisExt, QORMfFeatureAnalysisExt)

  void Analyse(const char* interfaceName, QORListValQORBaseUnknown_var& found, int& toChildren,
               int& directOnly) override {
    AnalysisStep(GetImpl(), interfaceName, found, toChildren, directOnly).Begin();
  }
};
QOR_REGISTER(QORMfToolAnalysisExt, DataExtension, "RidadudovaZavuzaz", "MechanicalTool", "HSXTool")
QOR_ANSWERS(QORMfToolAnalysisExt, QORIMfStructureAnalyse)
