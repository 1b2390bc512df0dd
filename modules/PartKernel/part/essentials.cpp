// What a part cannot do without is not cut, whatever is selected with it.
#include "PartKernel/part/essentials.h"

#include <algorithm>

#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "features/QORIDescendants.h"
#include "features/clipboard/cut_and_paste.h"

bool IsEssentialToPart(const QORISpecObject_var& feature) {
  QORIMechanicalFeature_var mechanical = feature;
  QORIPrtPart_var part = mechanical ? mechanical->GetPart() : nullptr;
  if (!part) return false;
  auto isWithin = [&](const QORISpecObject_var& needed) { return qor::IsWithin(needed, feature); };
  QORListValQORISpecObject_var planes = part->GetReferencePlanes();
  return part == feature || isWithin(part->GetMainTool()) || std::any_of(planes.begin(), planes.end(), isWithin);
}

class QORMfFeatureCCP : public ObjectCCP_SPEC {
  QOR_CLASS(QORMfFeatureCCP, ObjectCCP_SPEC)

 protected:
  bool MustStay() const override { return IsEssentialToPart(GetImpl()) || ObjectCCP_SPEC::MustStay(); }
};
QOR_REGISTER(QORMfFeatureCCP, CodeExtension, "RidadudovaZavuzaz", "MechanicalFeature")
QOR_ANSWERS(QORMfFeatureCCP, QORICutAndPastable)
