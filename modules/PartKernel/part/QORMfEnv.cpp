#include "PartKernel/part/QORMfEnv.h"

#include "PartFacets/interfaces/QORIContainerOfDocument.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/interfaces/QORIMechanicalStartUpsFactory.h"
#include "features/clipboard/cut_and_paste.h"
#include "features/documents/QORDocument.h"
#include "features/documents/QORSpecContStream.h"
#include "features/startups.h"

QOR_REGISTER(QORMfEnv, DataExtension, "RidadudovaZavuzaz", "QORPrtCont")
QOR_ANSWERS(QORMfEnv, QORIPrtContainer)
QOR_ANSWERS(QORMfEnv, QORIPrtStartUps)

QORMfEnv::QORMfEnv() {
  AddCallback(this, GetImpl(), QORSpecContStream::EvtRemoveContainer(), &QORMfEnv::OnRemoveContainer);
}

void QORMfEnv::OnRemoveContainer(const char*, void*, QORNotification*, void*, long) {
  RemoveSubscriberCallbacks(qor::Unknown(this), GetImpl());
  QORMfErrUpdate::KeepReasons(GetContainer());  // whoever caught one may tell it later
  removed = true;
  brepContainer = nullptr;
  geometryContainer = nullptr;
}

// --- The part and the containers ---

// A clipboard has no part, though one may be copied into it.
QORISpecObject_var QORMfEnv::GetPart() {
  if (!!part || QORSpecIsClipSource(GetImpl())) return part;
  for (QORISpecObject_var member : GetContainer()->ListMembers(QORISpecObject::ClassName()))
    if (member->IsSubTypeOf(MfPart)) {
      part = member;
      break;
    }
  return part;
}

QORIContainer_var QORMfEnv::GetContainer() { return GetImpl(); }

using Question = HRESULT (QORIContainerOfDocument::*)(QORIContainer*&);

static QORIContainer_var Ask(QORILinkableObject& container, Question question) {
  QORIContainerOfDocument_var document = container.GetDocument();
  QORIContainer* found = nullptr;
  if (document && ((*document.operator->()).*question)(found) < 0) return nullptr;
  return qor::Take(found);
}

QORIContainer_var QORMfEnv::GetGeometryContainer() {
  if (geometryContainer) return geometryContainer;
  QORIContainer_var found = Ask(*this, &QORIContainerOfDocument::GetResultContainer);
  return removed ? found : geometryContainer = found;
}

QORIContainer_var QORMfEnv::GetBRepContainer() {
  if (brepContainer) return brepContainer;
  QORIContainer_var found = Ask(*this, &QORIContainerOfDocument::GetBRepContainer);
  return removed ? found : brepContainer = found;
}

// --- Start-ups ---

QORISpecObject_var QORMfEnv::FindStartUp(const QORUnicodeString& name) {
  return ::FindStartUp(QORISpecObject::ClassName(), name, name, GetContainer());
}

QORListValQORISpecObject_var* QORMfEnv::ListStartUps() {
  auto* startUps = new QORListValQORISpecObject_var;
  for (QORISpecObject_var member : GetContainer()->ListMembers(QORISpecObject::ClassName()))
    if (member->GetStartUp() == member) startUps->Append(member);
  return startUps;
}

void QORMfEnv::CreateStartUps() {
  QORIContainer_var container = GetContainer();
  if (!container) qor::Raise(new QORMfErrNullPointerAccess("cont"));
  QORIMechanicalStartUpsFactory_var catalog = container;
  using Factory = QORIMechanicalStartUpsFactory;
  for (auto create : {&Factory::CreateStartUpMechanicalFeature,
                      &Factory::CreateStartUpGeometricalData,
                      &Factory::CreateStartUpGeometricalElement,
                      &Factory::CreateStartUpGeometrical2DWireFrame,
                      &Factory::CreateStartUpGeometrical3DWireFrame,
                      &Factory::CreateStartUpLine,
                      &Factory::CreateStartUpPoint,
                      &Factory::CreateStartUpPlane,
                      &Factory::CreateStartUpSolid,
                      &Factory::CreateStartUpSkin,
                      &Factory::CreateStartUpMechanicalRoot,
                      &Factory::CreateStartUpMechanicalPart,
                      &Factory::CreateStartUpMechanicalTool,
                      &Factory::CreateStartUpMechanicalShapeFeature,
                      &Factory::CreateStartUpMechanicalInternalFeature,
                      &Factory::CreateStartUpGeometricalSubElement,
                      &Factory::CreateStartUpFeatureFSUR,
                      &Factory::CreateStartUpFeatureRSUR,
                      &Factory::CreateStartUpFeatureFEDGE,
                      &Factory::CreateStartUpFeatureREDGE,
                      &Factory::CreateStartUpFeatureFVERTEX,
                      &Factory::CreateStartUpFeatureBORDERREDGE,
                      &Factory::CreateStartUpFeatureWIREREDGE,
                      &Factory::CreateStartUpFeatureBORDERFVERTEX,
                      &Factory::CreateStartUpFeatureWIREFVERTEX,
                      &Factory::CreateStartUpFeaturePropagation,
                      &Factory::CreateStartUpFeatureTangencyPropagation,
                      &Factory::CreateStartUpConstraint,
                      &Factory::CreateStartUpBloc})
    ((*catalog.operator->()).*create)(container);
}
