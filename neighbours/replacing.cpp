// People put another sketch in the place of a shape's profile, another body in the place of one that an operation took
// in, another plane or flat face in the place of what a sketch
// stands on, and other geometry in the place of what constraints of a sketch hold to. All that the shape and the sketch
// are besides stays.
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMechanicalVisu.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/QORIMfFsur.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartVerbs/interfaces/QORIReplacable.h"
#include "features/QORIDescendants.h"
#include "features/QORIRedrawEvent.h"
#include "features/QORIReplace.h"
#include "geometry/QORPlane.h"
#include "knowledge/outside/QORISketch.h"
#include "neighbours/making.h"
#include "neighbours/order.h"
#include "neighbours/shapes/idle_shapes.h"
#include "neighbours/shapes/keep_faces.h"
#include "neighbours/sketch/feature/projection.h"
#include "neighbours/sketch/place/position.h"

// Through one attribute the feature takes another element. What else it points at, such as the body that comes into a
// shape, has its place in the order of things.
class QORNbrReplace : public qor::Answers<qor::Object, QORIReplacable, QORIReplace> {
 public:
  HRESULT AllowReplace(const QORUnicodeString& name, const QORBaseUnknown_var&, int& allowed) override {
    allowed = name == Attribute();
    return allowed ? S_OK : E_FAIL;
  }

  HRESULT IsElementValidForReplace(const QORUnicodeString& name, const QORBaseUnknown_var& element,
                                   QORUnicodeString& reason, int& valid, const QORBaseUnknown_var&) override {
    valid = name == Attribute() && Suits(element);
    reason = valid ? neighbours::WhyNotMadeFrom(element, User()) : Refusal();
    valid = valid && reason.IsEmpty();
    return valid ? S_OK : E_FAIL;
  }

  HRESULT Replace(const QORUnicodeString& name, const QORBaseUnknown_var& element,
                  const QORBaseUnknown_var& old) override {
    QORUnicodeString reason;
    int valid = 0;
    if (IsElementValidForReplace(name, element, reason, valid, old) != S_OK) return E_FAIL;
    Take(element, old);
    return S_OK;
  }

 protected:
  virtual const char* Attribute() const { return ""; }

  virtual QORISpecObject_var User() const { return GetImpl(); }  // nothing made from it will do

  virtual bool Suits(const QORBaseUnknown_var&) const { return false; }

  virtual QORUnicodeString Refusal() const { return ""; }  // empty: what is said of every feature

  virtual void Take(const QORBaseUnknown_var& /*element*/, const QORISpecObject_var& /*old*/) {}
};

// Selections below a feature that moved in the tree are looked up on another shape.
static void MoveBelow(const QORISpecObject_var& sketch, const QORISpecObject_var& father) {
  QORIMechanicalFeature_var(sketch)->ChangeMechanicalFather(father);
  for (const QORIMfBRep_var selection : qor::DescendantsOf(sketch, QORIMfBRep::ClassName()))
    selection->RetargetSupport();
}

class QORNbrReplaceProfile : public QORNbrReplace {
  QOR_CLASS(QORNbrReplaceProfile, QORBaseUnknown)

 protected:
  const char* Attribute() const override { return "Profile"; }

  bool Suits(const QORBaseUnknown_var& element) const override { return !!QORISketch_var(element); }

  // A sketch below a shape cannot be deleted without it, so the old one goes back to the body.
  void Take(const QORBaseUnknown_var& element, const QORISpecObject_var& old) override {
    QORISpecObject_var shape = GetImpl(), sketch = element;
    neighbours::KeepFaces(shape, sketch);
    shape->GetAttribute(Attribute())->SetSpecObject(sketch);
    if (old && old->GetFather() == shape) MoveBelow(old, shape->GetFather());
    if (!QORIShapeFeatureBody_var(sketch->GetFather())) MoveBelow(sketch, shape);
    if (QORIRedrawEvent_var trees = shape) trees->Redraw();  // the next update may fail before it comes to the shape
    neighbours::TellIfIdle(shape);
  }
};
QOR_REGISTER(QORNbrReplaceProfile, DataExtension, "PartDesignInterfaces", "MechanicalFormFeature")

static int HasProfile(QORBaseUnknown* shape, const GUID*) {
  return !!QORISpecObject_var(QORBaseUnknown_var(shape))->GetAttribute("Profile");
}
QOR_ANSWERS_IF(QORNbrReplaceProfile, QORIReplacable, HasProfile)
QOR_ANSWERS_IF(QORNbrReplaceProfile, QORIReplace, HasProfile)

class QORNbrReplaceOperand : public QORNbrReplace {
  QOR_CLASS(QORNbrReplaceOperand, QORBaseUnknown)

 protected:
  const char* Attribute() const override { return "SecondOperand"; }

  bool Suits(const QORBaseUnknown_var& element) const override {
    QORIMechanicalTool_var body = element;
    return body && !body->GetBooleanOperation() && !qor::IsWithin(GetImpl(), body);
  }

  void Take(const QORBaseUnknown_var& element, const QORISpecObject_var&) override {
    neighbours::TakeIn(GetImpl(), element);
    for (const QORISpecObject_var& holder : {QORISpecObject_var(GetImpl()), QORISpecObject_var(element)->GetFather()})
      if (QORIRedrawEvent_var trees = holder) trees->Redraw();
    neighbours::TellIfIdle(GetImpl());
  }
};
QOR_REGISTER(QORNbrReplaceOperand, DataExtension, "PartDesignInterfaces", "BooleanOperation")
QOR_ANSWERS(QORNbrReplaceOperand, QORIReplacable)
QOR_ANSWERS(QORNbrReplaceOperand, QORIReplace)

class QORNbrReplaceSupport : public QORNbrReplace {
  QOR_CLASS(QORNbrReplaceSupport, QORBaseUnknown)

 protected:
  const char* Attribute() const override { return "GenerElts"; }

  QORISpecObject_var User() const override { return QORISpecObject_var(GetImpl())->GetFather(); }

  bool Suits(const QORBaseUnknown_var& element) const override { return !!neighbours::PlaneOf(element); }

  // People know the sketch, not its axis system.
  QORUnicodeString Refusal() const override {
    QORISpecObject_var sketch = User();  // gone, when its deletion was redone meanwhile
    return (sketch ? sketch->GetDisplayName() + " " : QORUnicodeString()) + "cannot stand on this element";
  }

  // A face becomes a feature of the sketch.
  void Take(const QORBaseUnknown_var& element, const QORISpecObject_var& old) override {
    QORISpecObject_var axis = GetImpl(), sketch = User(), support = element;
    if (QORIRSur_var face = support ? nullptr : element)
      support = QORIMfBRepFactory_var(axis->GetFeatContainer())->CreateFsur(face, 0);
    neighbours::ExchangeSupport(axis, support, element);
    if (QORIMfBRep_var(old) && old->GetFather() == sketch) sketch->Remove(old);
    QORIMfBRep_var selected = support;
    if (!selected || support->GetFather()) return;
    QORIMechanicalFeature_var(support)->ChangeMechanicalFather(sketch);
    selected->RetargetSupport();
  }
};
QOR_REGISTER(QORNbrReplaceSupport, DataExtension, "SketcherInterfaces", "SketchSupport")
QOR_ANSWERS(QORNbrReplaceSupport, QORIReplacable)
QOR_ANSWERS(QORNbrReplaceSupport, QORIReplace)

class QORNbrReplaceSource : public QORNbrReplace {
  QOR_CLASS(QORNbrReplaceSource, QORBaseUnknown)

  // What was picked on a solid gets another place there instead.
  HRESULT AllowReplace(const QORUnicodeString& name, const QORBaseUnknown_var& element, int& allowed) override {
    QORNbrReplace::AllowReplace(name, element, allowed);
    allowed = allowed && !QORIMfBRep_var(element);
    return allowed ? S_OK : E_FAIL;
  }

 protected:
  const char* Attribute() const override { return "ImportedGeometry"; }

  QORISpecObject_var User() const override { return QORISpecObject_var(GetImpl())->GetFather(); }

  bool Suits(const QORBaseUnknown_var& element) const override {
    return neighbours::SuitsProjection(GetImpl(), element);
  }

  QORUnicodeString Refusal() const override {
    return User()->GetDisplayName() + " is tied to geometry of another kind";
  }

  void Take(const QORBaseUnknown_var& element, const QORISpecObject_var&) override {
    neighbours::ExchangeSource(GetImpl(), element);
  }
};
QOR_REGISTER(QORNbrReplaceSource, DataExtension, "SketcherInterfaces", "Projection")
QOR_ANSWERS(QORNbrReplaceSource, QORIReplacable)
QOR_ANSWERS(QORNbrReplaceSource, QORIReplace)
