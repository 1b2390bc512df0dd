#include "neighbours/shapes/resolve_edges.h"

#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/interfaces/QORISlaveGeometry.h"
#include "PartKernel/selection/face_keywords.h"
#include "features/QORINamingContext.h"
#include "features/QORISpecObject.h"
#include "geometry/QORCell.h"
#include "naming/QORReportErrors.h"
#include "naming/QORReportSelect.h"
#include "neighbours/build_step.h"

static constexpr char goneFace[] = "a face that is gone";

// As people name a face in commands: "Pad.1:Top", "Pad.1:r1" for the side drawn from the line r1, "Fillet.1".
static std::string NameOfFace(const QORString& label, const QORINamingContext_var& context) {
  QORReportRsur face(&label);
  QORISpecObject_var feature = QORMfFindSpecObject(int(face.GetIDScope()), context);
  if (QORISlaveGeometry_var result = feature) feature = result->IsSlaveTo();
  if (!feature) return goneFace;
  std::string name = feature->GetName().ToUtf8();
  std::unique_ptr<QORString> number(face.GetName());
  if (number->IsNull()) return name;
  std::unique_ptr<QORListPtrQORString> lines(face.GetFathers());
  QORUnicodeString side = QORMfSyntaxeFsur(feature, std::atoi(number->Characters().c_str()));
  if (side == MfKeyExtrudedFrom && lines->Size())
    side = std::unique_ptr<QORString>(QORReportRsur((*lines)[1]).GetName())->Characters().c_str();
  for (auto* line : *lines) delete line;
  return name + ":" + side.ToUtf8();
}

[[noreturn]] static void TellLost(const QORIMfBRep_var& selection) {
  QORINamingContext_var context = QORISpecObject_var(selection)->GetFeatContainer();
  QORString label(selection->GetExtendedLabel().ConvertToChar());
  std::unique_ptr<QORReportSelect> selector(QORReportSelect::GetSelect(&label));
  std::unique_ptr<QORListPtrQORString> faces(selector ? selector->GetSupportLabel() : new QORListPtrQORString);
  std::string text;
  for (auto* face : *faces) {
    text += (text.empty() ? "" : " and ") + NameOfFace(*face, context);
    delete face;
  }
  const char* kind = faces->Size() == 1 ? "The face " : "The edge between ";
  const char* several = text.find(goneFace) == text.npos ? ", or there are several." : ".";
  neighbours::Refuse((kind + text + " does not exist any more" + several).c_str());
}

QORListValQORCell_var neighbours::ResolveEdges(const QORIMfBRep_var& selection,
                                               const QORIGeometricalElement_var& result) {
  QORListPtrQORCell cells;
  QORError* error = qor::Guard([&] { cells = selection->ListCells(result); });
  bool isLost = error && error->IsAKindOf(QORReportConnexityError::ClassName());
  if (error && !isLost) qor::Raise(error);
  Flush(error);
  if (isLost) TellLost(selection);
  QORListValQORCell_var edges;
  for (QORCell* owned : cells) {
    QORCell_var cell = qor::Take(owned);
    if (cell->GetDimension() == 1)
      edges.Append(cell);
    else
      edges.Append(cell->boundary());
  }
  return edges;
}
