// Prepares the feature container of a part that was made or opened: connects what only lives in memory, brings features
// of older levels up to date, and names bodies and planes in the user's language.
#include "PartDesk/document/old_constraints.h"
#include "PartDesk/document/opening.h"
#include "PartDesk/interfaces/QORIMmuInit.h"
#include "PartDesk/services/QORMMUITimer.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIDimProvider.h"
#include "PartFacets/interfaces/QORIPartDoc.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartFacets/interfaces/QORIUpgrade.h"
#include "PartFacets/interfaces/QORIWF3DUpgrade.h"
#include "PartKernel/features/kept_errors.h"
#include "PartKernel/interfaces/QORIMfActivityRestore.h"
#include "features/QORICompoundContainer.h"
#include "features/QORIStoredProjectFlag.h"
#include "features/QORInit.h"
#include "features/documents/QORDocument.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/QORIParmRestore.h"
#include "system/catalogs.h"
#include "system/environment.h"
#include "system/errors.h"

class QORPrtContInit : public qor::Answers<qor::Object, QORInit> {
  QOR_CLASS(QORPrtContInit, QORBaseUnknown)
  void Init(int) override;

  QORBaseUnknown* GetRootContainer(const char* interfaceName) override {
    return GetImpl()->QueryInterface(interfaceName);
  }

 private:
  void RestoreAll();
};
QOR_REGISTER(QORPrtContInit, CodeExtension, "RidadudovaZavuzazUI", "QORPrtCont")
QOR_ANSWERS(QORPrtContInit, QORInit)

void QORPrtContInit::Init(int) {
  QORDocument* document = QORDocument::Of(GetImpl());
  QORIPartDoc_var part = QORBaseUnknown_var(document);
  if (part && part->IsCreatedNow() != S_OK) OpenFeatureCatalogs(GetImpl(), true);
  if (IsPartialLoad() && document)
    if (QORICompoundContainer_var compound = document->GetCompoundContainer())
      for (const char* member : {"ZRKGeom", "QORMFBRP", "QORSeeBodyCont"}) compound->GetContainer(member);
  RestoreAll();
}

// --- The steps ---

using Members = QORListValQORBaseUnknown_var;

template <class Work>
static void Step(const char* name, Work&& work) {
  QORMMUITimer timer(name);
  work();
}

// Asks the operation of all members that have it.
template <class I, class R>
static void AskAll(const Members& members, R (I::*operation)()) {
  for (qor::Var<I> member : members)
    if (member) (member->*operation)();
}

// One element that cannot be rebuilt leaves the others alone.
static void RestoreWireframe(const Members& members) {
  static const bool oldWorkshop = QORGetEnvValue("OLD_PRT_WORKSHOP");
  if (oldWorkshop) return;
  for (QORIWF3DUpgrade_var member : members)
    if (member) Flush(qor::Guard([&] { member->UpgradeWireFrame(); }));
}

static void Name(const QORISpecObject_var& feature, const char* key) {
  QORUnicodeString text = QORMsgCatalog::BuildMessage("MechModNLS", key);
  if (feature && !text.IsEmpty() && !(feature->GetDisplayName() == text)) feature->SetDisplayName(text);
}

static void NameInUsersLanguage(const QORIPrtPart_var& part) {
  Name(part->GetMainTool(), "PartBody");
  Name(part->GetBodyForExternalReferences(), "ExternalReferences");
  constexpr const char* planes[][2] = {{"xy-plane", "xyplane"}, {"yz-plane", "yzplane"}, {"zx-plane", "zxplane"}};
  for (auto& plane : part->GetReferencePlanes())
    for (auto& [name, key] : planes)
      if (plane && plane->GetName() == name) Name(plane, key);
}

void QORPrtContInit::RestoreAll() {
  Step("RestoreProvider", [&] {
    if (QORIDimProvider_var provider = GetImpl()) provider->Init();
  });
  auto listMembers = [&] { return QORIContainer_var(GetImpl())->ListMembers(QORISpecObject::ClassName()); };
  Members members = listMembers();
  Step("Upgrade", [&] { AskAll(members, &QORIUpgrade::Upgrade); });
  Step("ConvertConstraint", [&] {
    QORIStoredProjectFlag_var levels = GetImpl();
    if (levels) ConvertOldConstraints(members, levels->GetStoredFlags());
  });
  members = listMembers();  // some may have gone, others have come
  Step("RestoreLiteral", [&] {
    if (QORICkeParmFactory_var factory = GetImpl()) factory->RestoreAll();
    AskAll(members, &QORIParmRestore::Restore);
  });
  Step("RestoreDelegation", [&] {
    for (QORISpecObject_var member : members) RestoreDelegatedInterfaces(member);
  });
  Step("RestoreWF3DResult", [&] { RestoreWireframe(members); });
  Step("RestoreShapeActivity", [&] { AskAll(members, &QORIMfActivityRestore::RestoreActivitySubscription); });
  Step("RestoreErrors", [&] {
    for (QORISpecObject_var member : members) KeptErrors::Restore(member);
  });

  QORIPrtPart_var part = QORIPrtContainer_var(GetImpl())->GetPart();
  if (!part) return;
  NameInUsersLanguage(part);
  if (QORIMmuInit_var userInterface = part) userInterface->Init();
}
