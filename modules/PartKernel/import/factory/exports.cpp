// What bodies and geometrical sets give to those who import them: a body its result, a set all of its elements.
#include "PartFacets/interfaces/QORI3DGeometricalElement.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/import/links/import_trace.h"
#include "PartKernel/interfaces/QORIMechanicalExport.h"
#include "features/QORIDescendants.h"
#include "features/QORISpecObject.h"

QOR_IMPORT_TRACE(exportTrace);

static void TraceExports(const QORISpecObject_var& tool, const QORListValQORBaseUnknown_var& features) {
  exportTrace("Export du tool :", tool);
  exportTrace(" nombre d exports :", features.Size());
}

class QORMfHSXToolExport : public qor::Answers<qor::Object, QORIMechanicalExport> {
  QOR_CLASS(QORMfHSXToolExport, QORBaseUnknown)

  int ListExportableFeatures(QORListValQORBaseUnknown_var& features) override {
    for (const QORISpecObject_var& element : qor::DescendantsOf(GetImpl(), QORI3DGeometricalElement::ClassName()))
      features.Append(element);
    TraceExports(GetImpl(), features);
    return 0;
  }
};
QOR_REGISTER(QORMfHSXToolExport, DataExtension, "RidadudovaZavuzaz", "HSXTool")
QOR_ANSWERS(QORMfHSXToolExport, QORIMechanicalExport)

class QORMfToolExport : public qor::Answers<qor::Object, QORIMechanicalExport> {
  QOR_CLASS(QORMfToolExport, QORBaseUnknown)

  int ListExportableFeatures(QORListValQORBaseUnknown_var& features) override {
    QORISpecAttribute_var output = QORISpecObject_var(GetImpl())->GetAttribute(MaResultOUT);
    if (QORISpecObject_var result = output ? output->GetSpecObject() : nullptr) features.Append(result);
    TraceExports(GetImpl(), features);
    return 0;
  }
};
QOR_REGISTER(QORMfToolExport, DataExtension, "RidadudovaZavuzaz", "MechanicalTool")
QOR_ANSWERS(QORMfToolExport, QORIMechanicalExport)
