// Gives constraints and parameters their dimensions, with a style, as soon as they are there, and tells the displays.
#include "PartDesk/dimensions/placing/QORCstDimType.h"
#include "PartDesk/dimensions/providing/Dim3dFilter.h"
#include "PartDesk/services/change_notices.h"
#include "PartFacets/interfaces/QORIDimWDimension.h"
#include "PartKernel/constraints/dimensions/QORDimLiteProvider.h"
#include "PartKernel/features/QORMechanicalNotification.h"
#include "PartKernel/interfaces/QORIMechanicalEvents.h"
#include "PartKernel/interfaces/QORIMechanicalMethods.h"
#include "features/QORIDescendants.h"
#include "features/QORIModelEvents.h"
#include "features/documents/QORSpecContStream.h"
#include "knowledge/QORICkeParm.h"

static void TellOf(const QORBaseUnknown_var& object, QORNotification&& notice) {
  if (QORIModelEvents_var events = object) events->Dispatch(notice);
}

// --- What becomes of constraints ---

class QORDimMechanicalMethods : public qor::Answers<QOREventSubscriber, QORIMechanicalMethods> {
  QOR_CLASS(QORDimMechanicalMethods, QOREventSubscriber)
  void WhenCstCreated(const char*, void*, QORNotification* notification, void*, long) override;
  void WhenCstDeleted(const char*, void*, QORNotification* notification, void*, long) override;

  void WhenCstModified(const char*, void*, QORNotification*, void*, long) override {}

  void WhenLiteralModified(const char*, void*, QORNotification*, void*, long) override {}

  void WhenVisuLiteralModified(const char*, void*, QORNotification*, void*, long) override {}

  void WhenGeometryModified(const char*, void*, QORNotification*, void*, long) override {}
};
QOR_REGISTER(QORDimMechanicalMethods, DataExtension, "RidadudovaZavuzazUI", "QORProdCont", "QORPrtCont")
QOR_ANSWERS(QORDimMechanicalMethods, QORIMechanicalMethods)

static QORIDimCst_var DimensionOf(QORNotification* notification) {
  auto* about = dynamic_cast<QORMechanicalNotification*>(notification);
  return about ? about->GetInterfaceObject() : nullptr;
}

void QORDimMechanicalMethods::WhenCstCreated(const char*, void*, QORNotification* notification, void*, long) {
  if (QORIDimProvider_var provider = GetImpl()) provider->CreateStyle(DimensionOf(notification));
}

void QORDimMechanicalMethods::WhenCstDeleted(const char*, void*, QORNotification* notification, void*, long) {
  if (QORIDimCst_var gone = DimensionOf(notification)) TellOf(gone, QORDelete(gone->GetImpl()));
}

// --- Their dimensions ---

class QORDimProvider : public QORDimLiteProvider {
  QOR_CLASS(QORDimProvider, QORDimLiteProvider)
  void Init() override;

  QORIDimFilter_var GetFilterObject() override { return qor::GetDimFilter(); }

  QORIDimDimensionStyle_var CreateStyle(QORIDimCst_var dimension) override;
  QORIDimDimensionStyle_var CreateStyle(int kind) override;
  QORIDimCst_var InternalCreateParameter(QORISpecObject_var& feature, QORICkeParm_var& parameter) override;
  void RemoveParameter(QORISpecObject_var& feature, QORICkeParm_var& parameter) override;

 private:
  QORIDimFactory_var Factory() const { return GetImpl(); }

  void Attach(const QORIDimDimensionStyle_var& style, const QORIDimCst_var& dimension) const;
  void OnRemoval(const char*, void*, QORNotification*, void*, long);
};
QOR_REGISTER(QORDimProvider, DataExtension, "RidadudovaZavuzazUI", "QORProdCont", "QORPrtCont")
QOR_ANSWERS(QORDimProvider, QORIDimProvider)

// A second call changes nothing.
void QORDimProvider::Init() {
  Factory()->Init();
  QORIMechanicalMethods_var reactions = GetImpl();
  QORIMechanicalEvents_var events = GetImpl();
  reactions->RemoveInterfaceSubscriptions();
  AddCallback(reactions, events, events->GetCreateCstEventName(), &QORIMechanicalMethods::WhenCstCreated);
  AddCallback(reactions, events, events->GetDeleteCstEventName(), &QORIMechanicalMethods::WhenCstDeleted);
  const char* removal = QORSpecContStream::EvtRemoveContainer();
  if (!IsSubscribed(qor::Unknown(this), GetImpl(), removal))
    AddCallback(this, GetImpl(), removal, &QORDimProvider::OnRemoval);
}

// Nobody looks any more at what goes with its container.
void QORDimProvider::OnRemoval(const char*, void*, QORNotification*, void*, long) {
  QORIMechanicalMethods_var(GetImpl())->RemoveInterfaceSubscriptions();
  RemoveSubscriberCallbacks(qor::Unknown(this), GetImpl());
}

void QORDimProvider::Attach(const QORIDimDimensionStyle_var& style, const QORIDimCst_var& dimension) const {
  if (QORIDimWDimension_var written = style) written->AttachTo(dimension);
  QORISpecObject_var father = QORISpecObject_var(dimension)->GetFather();
  while (father && !QORIModelEvents_var(father)) father = father->GetFather();
  if (father) TellOf(dimension, QORCreateConstraint(father->GetImpl(), dimension));
}

QORIDimDimensionStyle_var QORDimProvider::CreateStyle(QORIDimCst_var dimension) {
  if (!dimension) return nullptr;
  if (QORIDimDimensionStyle_var own = Look(dimension)) return own;
  bool isIconic = QORCstDimType::GetCstDimType(dimension)->HasIconicLook();
  QORIDimDimensionStyle_var style =
      isIconic ? Factory()->CreateIconicStyle(dimension, 0, 0) : Factory()->CreateDimensionStyle();
  Attach(style, dimension);
  return style;
}

QORIDimDimensionStyle_var QORDimProvider::CreateStyle(int) { return Factory()->CreateDimensionStyle(); }

// --- Dimensions of parameters ---

QORIDimCst_var QORDimProvider::InternalCreateParameter(QORISpecObject_var& feature, QORICkeParm_var& parameter) {
  if (!feature || !parameter) return nullptr;
  if (QORIDimCst_var known = LocateParameter(feature, parameter)) {
    TellOf(known, QORModify(known->GetImpl(), QORModify::ClassId()));
    return known;
  }
  QORIDimCst_var dimension = Factory()->CreateParameterDimension(parameter);
  QORIDescendants_var(feature)->AppendChild(dimension);
  Attach(Factory()->CreateDimensionStyle(), dimension);
  return dimension;
}

void QORDimProvider::RemoveParameter(QORISpecObject_var& feature, QORICkeParm_var& parameter) {
  if (QORIDimCst_var known = LocateParameter(feature, parameter)) TellOf(known, QORDelete(known->GetImpl()));
  QORDimLiteProvider::RemoveParameter(feature, parameter);
}
