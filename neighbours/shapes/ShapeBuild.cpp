#include "neighbours/shapes/ShapeBuild.h"

#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/interfaces/QORIShapeInOutAccess.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/selection/face_keywords.h"
#include "PartKernel/shapes/result_solid.h"
#include "neighbours/shapes/idle_shapes.h"
#include "system/errors.h"

namespace neighbours {
ShapeBuild::ShapeBuild(const QORISpecObject_var& shape)
    : shape(shape), report(shape), factory(QORIPrtContainer_var(shape->GetFeatContainer())->GetGeometryContainer()) {
  QORIUpdateError_var errors = shape;
  errors->UnsetUpdateError();
  errors->UnsetFormUpdateError();
  QORIShapeInOutAccess_var plugs = shape;
  QORBaseUnknown_var result;
  plugs->GetResultOUTFeature(result);
  plugs->GetBodyIN(input);
  ClearResult(result);
}

QORBody_var ShapeBuild::MakeForm(const QORListValQORBaseUnknown_var& sources, const Operation& operation) {
  return Make(sources, operation, ReportOf::ThisAlone, ReportOf::ThisAlone);
}

void ShapeBuild::MakeResult(const QORListValQORBaseUnknown_var& sources, const Operation& operation) {
  QORBody_var result = Make(sources, operation, ReportOf::ThisWithInput, ReportOf::ItsResult);
  if (input) Compare(shape, input, result);
}

QORBody_var ShapeBuild::Make(const QORListValQORBaseUnknown_var& sources, const Operation& operation, int uses,
                             int names) {
  QORListValQORUnicodeString roles;
  for (int i = 0; i < sources.Size(); ++i) roles.Append(MfKeyNone);
  report->CreateProcReport(sources, roles, uses, nullptr);
  QORBody_var made;
  QORError* error = qor::Guard([&] { made = operation(report->GetCurrentJournalList()); });
  if (error) {
    report->DiscardProcReport();  // and with it what was made on the way
    qor::Raise(error);
  }
  report->StoreProcReport(made, ReportWithoutCopies, names);
  return made;
}
}  // namespace neighbours
