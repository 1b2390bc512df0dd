#include "PartKernel/selection/lost_elements.h"

#include <memory>
#include <vector>

#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/interfaces/QORISlaveGeometry.h"
#include "PartKernel/selection/face_keywords.h"
#include "features/QORINamingContext.h"
#include "features/QORISpecObject.h"
#include "naming/QORReportSelect.h"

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

// "A, B and C"
static std::string Join(const std::vector<std::string>& names) {
  std::string text;
  for (std::size_t i = 0; i < names.size(); ++i)
    text += (i == 0 ? "" : i + 1 == names.size() ? " and " : ", ") + names[i];
  return text;
}

std::string qor::TellLost(const QORIMfBRep_var& selection) {
  QORINamingContext_var context = QORISpecObject_var(selection)->GetFeatContainer();
  QORString label(selection->GetExtendedLabel().ConvertToChar());
  std::unique_ptr<QORReportSelect> selector(QORReportSelect::GetSelect(&label));
  std::unique_ptr<QORListPtrQORString> faces(selector ? selector->GetSupportLabel() : new QORListPtrQORString);
  std::vector<std::string> names;
  for (auto* text : *faces) names.push_back(NameOfFace(*std::unique_ptr<QORString>(text), context));
  const char* kind = names.size() == 1 ? "The face " : names.size() == 2 ? "The edge between " : "The corner between ";
  auto gone = std::erase(names, goneFace);
  if (gone) names.push_back(gone == 1 ? goneFace : "faces that are gone");
  return kind + Join(names) + " does not exist any more" + (gone ? "." : ", or there are several.");
}
