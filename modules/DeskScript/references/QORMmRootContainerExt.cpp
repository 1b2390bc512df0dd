// References for other modules, made by the container of a part.
#include "DeskScript/references/held_references.h"
#include "DeskScript/references/read_name.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMf3DBehavior.h"
#include "PartKernel/selection/brep_decoding.h"
#include "features/QORIContainer.h"
#include "features/QORINamingContext.h"
#include "features/QORISpecObject.h"
#include "scripting/QORBaseObject.h"
#include "scripting/QORIReferenceAccess.h"
#include "scripting/ZALVOGeometricElement.h"

using scripts::Trace;

class QORMmRootContainerExt : public qor::Answers<QORBaseObject, QORIReferenceAccess> {
  QOR_CLASS(QORMmRootContainerExt, QORBaseObject)
  ZALVOReference_var GetReferenceFromObject(const QORBaseUnknown_var& object) override;
  ZALVOReference_var CreateSpecReferenceFromName(const QORUnicodeString& name) override;
  ZALVOReference_var CreateReferenceFromName(const QORUnicodeString& name) override;

 private:
  QORISpecObject_var Part() const {
    QORISpecObject_var part = qor::PartIn(GetImpl());
    if (part) Trace("lecture part ok");
    return part;
  }
};
QOR_REGISTER(QORMmRootContainerExt, DataExtension, "RidadudovaZavuzaz", "QORPrtCont")
QOR_ANSWERS(QORMmRootContainerExt, QORIReferenceAccess)

ZALVOReference_var QORMmRootContainerExt::GetReferenceFromObject(const QORBaseUnknown_var& object) {
  Trace("QORMmRootContainerExt::GetReferenceFromObject");
  if (ZALVOReference_var own = object) return own;
  if (object) Trace("pas directement une ZALVOReference");
  ZALVOGeometricElement_var element = object;
  ZALVOPart_var part = element ? qor::PartOf(object) : nullptr;
  if (!part) return nullptr;
  ZALVOReference* made = nullptr;
  part->CreateReferenceFromGeometry(element, made);
  Trace("CreateReferenceFromGeometry :", int(made != nullptr));
  return qor::Take(made);
}

ZALVOReference_var QORMmRootContainerExt::CreateSpecReferenceFromName(const QORUnicodeString& name) {
  Trace("QORMmRootContainerExt::CreateSpecReferenceFromName");
  ZALVOPart_var part = Part();
  ZALVOReference* made = nullptr;
  if (!part || part->CreateReferenceFromName(qor::ScriptText(name), made) < 0) return nullptr;
  return qor::Take(made);
}

// The name may come from a time when the part ended with another feature: whatever has a result is asked for it.
ZALVOReference_var QORMmRootContainerExt::CreateReferenceFromName(const QORUnicodeString& text) {
  Trace("QORMmRootContainerExt::CreateReferenceFromName");
  QORISpecObject_var part = Part();
  if (!part) return nullptr;
  if (text.IsEmpty()) {
    Trace(" null pointer reference  ZALVOReference :");
    ZALVOReference* made = nullptr;
    scripts::HandOutNew(new QORMmNullPointerReferenceImpl(part), made);
    return qor::Take(made);
  }
  scripts::Name name;
  if (!scripts::ReadName(text, "CreateReferenceFromName - Invalid syntax", name)) return nullptr;

  ZALVOReference_var found;
  auto keep = [&](const QORListValQORBaseUnknown_var& selections) {
    if (selections.Size()) found = selections[1];
  };
  auto seek = [&](const QORISpecObject_var& feature, const char* failure) {
    QORIGeometricalElement_var element = feature;
    if (element) scripts::Attempt(failure, [&] { keep(QORBRepDecode(name.get(), element)); });
  };
  auto seekInAll = [&](const auto& features, const char* kind, const char* failure) {
    for (const auto& feature : features) {
      if (found) return;
      Trace(kind, QORISpecObject_var(feature));
      seek(feature, failure);
    }
  };

  const char* lastFeature = "CreateReferenceFromName - label not found on this part last feature";
  scripts::Attempt(lastFeature, [&] { keep(QORBRepDecode(name.get(), QORINamingContext_var(GetImpl()))); });
  QORIPrtPart_var modeled = part;
  if (!found) {
    QORISpecObject_var solid = modeled->GetMainToolResult();
    if (!solid) Trace(" LastFeatureSolid = NULL");
    seek(solid, lastFeature);
  }
  if (!found) {
    QORListValQORISpecObject_var leaves = modeled->ListGeometricalElements();
    Trace("nbLeafFeatures :", leaves.Size());
    seekInAll(leaves, "LeafFeature :", "CreateReferenceFromName - label not found on this leaf feature");
  }
  if (!found)
    seekInAll(QORIContainer_var(GetImpl())->ListMembers(QORIMf3DBehavior::ClassName()),
              "feature HSX:", "CreateReferenceFromName - label not found on this HSX feature");
  Trace(found ? "CreateReferenceFromName - result : " : "CreateReferenceFromName - Invalid syntax");
  return found;
}
