// Copy and paste of constraints. One that is copied with its elements joins the constraints of the part. One that comes
// alone gives its meaning away to what it is pasted on: a face or edge gets a new constraint of its type, another
// constraint its value.
#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/clipboard/PlainCCPRules.h"
#include "PartKernel/clipboard/unheld_constraints.h"
#include "PartKernel/import/factory/paths.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORICstFactory.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "features/QORIContainer.h"
#include "features/QORISpecAttrAccess.h"
#include "features/clipboard/cut_and_paste.h"
#include "knowledge/QORICkeMagnitude.h"
#include "knowledge/QORICkeParm.h"
#include "products/QORIConnector.h"

class QORMfCstCCP : public PlainCCPRules<ObjectCCP_SPEC> {
  QOR_CLASS(QORMfCstCCP, ObjectCCP_SPEC)
  int BoundaryExtract(QORListValQORBaseUnknown_var& boundary, const QORListValQORBaseUnknown_var* objects,
                      QORFormat* format) override;
  int Update(QORBaseUnknown_Associations& associations, QORFormat* format,
             QORListValQORBaseUnknown_var* targets) override;
};
QOR_REGISTER(QORMfCstCCP, DataExtension, "RidadudovaZavuzaz", "ConstraintPRT", "ConstraintASM")
QOR_ANSWERS(QORMfCstCCP, QORICutAndPastable)
QOR_ANSWERS(QORMfCstCCP, QORIMechanicalCCP)

int QORMfCstCCP::BoundaryExtract(QORListValQORBaseUnknown_var& boundary, const QORListValQORBaseUnknown_var*,
                                 QORFormat* format) {
  QORISpecObject_var self = GetImpl();
  if (format && !format->IsNamed("QORPrtCont") && !format->IsNamed("QORMechProdCont")) {
    boundary.RemoveValue(self);
    return 0;
  }
  QORICst_var constraint = self;
  if (!constraint || boundary.Locate(self->GetFather())) return 1;
  if (constraint->GetCstType() != CstType_Reference && !constraint->GetValue()) {
    boundary.RemoveAll();
    return 0;
  }
  boundary.AppendOnce(self);
  return 1;
}

// A copy without its elements keeps no link back into the part.
static void LeaveElements(const QORICst_var& constraint) {
  QORISpecAttrAccess_var attributes = constraint;
  for (const QORISpecObject_var element : constraint->GetElements())
    if (element && !QORSpecIsClipSource(element->GetFeatContainer()))
      return attributes->Unset(QORKeySetMechMod::GetKeyConstraintPRTelts(attributes));
}

// A length says nothing to an angle.
static bool GiveValue(const QORICst_var& from, const QORICst_var& to) {
  QORICkeParm_var value = from->GetValue(), other = to ? to->GetValue() : nullptr;
  if (!value || !other || value->Magnitude() != other->Magnitude()) return false;
  to->SetRealValue(from->GetRealValue());
  return true;
}

// A length or radius can't be driven: it is measured.
static bool MakeOn(const QORIConnector_var& element, const QORICst_var& like, const QORICstFactory_var& factory) {
  for (auto& mode : {QORCstVal_Mode_Constrained, QORCstVal_Mode_Measured})
    if (factory->CreateStdConstraint(like->GetCstType(), element, like->GetRealValue(), mode)) return true;
  return false;
}

static bool PasteOnto(const QORICst_var& constraint, const QORPathElement* path) {
  QORIConnector_var element = FindOn<QORIConnector>(path);
  QORICst_var other = FindOn<QORICst>(path);
  QORICstFactory_var factory = QORISpecObject_var(constraint)->GetFeatContainer();
  return element && factory ? MakeOn(element, constraint, factory) : GiveValue(constraint, other);
}

int QORMfCstCCP::Update(QORBaseUnknown_Associations& associations, QORFormat* format,
                        QORListValQORBaseUnknown_var* targets) {
  int result = ObjectCCP_SPEC::Update(associations, format, targets);
  QORISpecAttrAccess_var attributes = GetImpl();
  QORISpecObject_var self = GetImpl(), father = self->GetFather();
  bool isClipboard = QORSpecIsClipSource(self->GetFeatContainer());
  if (father && associations.WasAssociatedTo(father)) {
    QORIMechanicalFeature_var feature = self;
    QORIBloc_var part = feature && !isClipboard ? feature->GetPart() : nullptr;
    if (isClipboard) attributes->Unset(QORKeySetMechMod::GetKeyConstraintfather(attributes));
    if (part) part->AddCst(self);
    return result;
  }
  if (isClipboard) LeaveElements(self);
  if (isClipboard || QORICst_var(self)->GetElements().Size()) return result;
  if (!targets || !targets->Size() || !PasteOnto(self, dynamic_cast<QORPathElement*>((*targets)[1]->GetImpl())))
    NoteUnheldConstraint(self, associations.WasAssociatedTo(self));
  return result;
}
