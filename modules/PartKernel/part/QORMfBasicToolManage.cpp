// What bodies and geometrical sets have in common: those that they hold, their use of things outside, copy and paste.
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORIMechanicalCCP.h"
#include "features/QORIDescendants.h"
#include "features/QORIExternalView.h"
#include "features/paths/QORPathElement.h"

class QORMfBasicToolManage : public qor::Answers<qor::Object, QORIBasicTool, QORIMechanicalCCP, QORIExternalView> {
  QOR_CLASS(QORMfBasicToolManage, QORBaseUnknown)

  HRESULT ListBasicTools(QORListValQORISpecObject_var& tools) override {
    QORIDescendants_var(GetImpl())->GetDirectChildren(QORIBasicTool::ClassName(), tools);
    return S_OK;
  }

  QORListValQORISpecObject_var GiveMeYourFavoriteSpecifications() const override { return {}; }

  int IsElementValidForPaste(QORPathElement* path) const override {
    return !path || QORIPrtPart_var(path->GetLeafElement());  // bodies stand below a part
  }

  QORMathPoint GetAnchorPoint() const override { return QORMathPoint(0, 0, 0); }

  QORMathDirection GetReferenceNormal() const override { return QORMathDirection(); }

  int CanBeDeleted(QORListValQORISpecObject_var) const override { return 1; }

  int CanBeCopied() const override { return 1; }

  void CollectExternalElements(QORListValQORISpecObject_var& family, QORListValQORISpecObject_var& externals) override;

  QORListValQORISpecObject_var ListExternalElements() override { return {}; }

  int HasExternalElements() override { return 0; }
};
QOR_REGISTER(QORMfBasicToolManage, DataExtension, "RidadudovaZavuzaz", "MechanicalTool", "HSXTool")
QOR_ANSWERS(QORMfBasicToolManage, QORIBasicTool)
QOR_ANSWERS(QORMfBasicToolManage, QORIMechanicalCCP)
QOR_ANSWERS(QORMfBasicToolManage, QORIExternalView)

// What the children use from outside, without what another child made.
void QORMfBasicToolManage::CollectExternalElements(QORListValQORISpecObject_var& family,
                                                   QORListValQORISpecObject_var& externals) {
  QORIDescendants_var self = GetImpl();
  QORListValQORISpecObject_var children, inside;
  self->GetDirectChildren(QORISpecObject::ClassName(), children);
  for (const QORISpecObject_var& child : children)
    if (QORIExternalView_var view = child) view->CollectExternalElements(family, externals);
  self->GetAllChildren(QORISpecObject::ClassName(), inside);
  externals.Remove(inside);
}
