// What a part cannot do without is not cut, whatever is selected with it.
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "features/clipboard/cut_and_paste.h"

class QORMfFeatureCCP : public ObjectCCP_SPEC {
  QOR_CLASS(QORMfFeatureCCP, ObjectCCP_SPEC)

 protected:
  bool MustStay() const override {
    QORISpecObject_var self = GetImpl();
    QORIPrtPart_var part = QORIMechanicalFeature_var(self)->GetPart();
    bool isEssential = part && (part == self || part->GetMainTool() == self || part->GetReferencePlanes().Locate(self));
    return isEssential || ObjectCCP_SPEC::MustStay();
  }
};
QOR_REGISTER(QORMfFeatureCCP, CodeExtension, "RidadudovaZavuzaz", "MechanicalFeature")
QOR_ANSWERS(QORMfFeatureCCP, QORICutAndPastable)
