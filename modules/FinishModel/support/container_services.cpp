// What containers of materials answer to documents: their links to other documents, their level, and how they are read.
#include "FinishModel/shared/model.h"
#include "FinishModel/shared/trace.h"
#include "PartFacets/interfaces/QORIPartLinks.h"
#include "features/CORBAAny.h"
#include "features/QORIAlias.h"
#include "features/QORIContainer.h"
#include "features/QORIProjectFlag.h"
#include "features/documents/QORDocument.h"
#include "features/documents/QORSpecContStream.h"
#include "knowledge/outside/QORIMigrate.h"
#include "knowledge/outside/QORIPositionedMaterial.h"
#include "neighbours/materials/density.h"

using materials::Field, materials::Keys;

class QORMatContainerLinks : public qor::Answers<qor::Object, QORIPartLinks> {
  QOR_CLASS(QORMatContainerLinks, QORBaseUnknown)

  // A broken link is listed too, so that the user sees it.
  void GetLinksNames(QORListValQORUnicodeString& names, QORListVal_SEQUENCE_octet& identifiers,
                     QORRawCollint& kinds) override {
    for (auto& member : QORIContainer_var(GetImpl())->ListMembers(QORIPositionedMaterial::ClassName())) {
      Field link(member, Keys::GetKeyPositionedMaterialMaterialLink);
      if (!link.IsValued()) continue;
      QORIAlias_var material = link.Linked();
      if (material && QORDocument::Of(material) == QORDocument::Of(GetImpl())) continue;
      materials::Trace(material ? "(QORMatContainerLinks::GetLinksNames) Link found\n"
                                : "(QORMatContainerLinks::GetLinksNames) WARNING: link is broken\n");
      names.Append(material ? material->GetAlias() : materials::Message("MaterialPageTitle"));
      identifiers.Append(link.access->GetExternalName(link.key));
      kinds.Append(1);
    }
  }

  void ReservedLinksOperation(int, int) override {}

 private:
  materials::Lifetime lifetime{"QORMatContainerLinks"};
};
QOR_REGISTER(QORMatContainerLinks, DataExtension, "Material", "QORMaterialCont")
QOR_ANSWERS(QORMatContainerLinks, QORIPartLinks)

class QORMatContainerProjectFlag : public qor::Answers<qor::Object, QORIProjectFlag> {
  QOR_CLASS(QORMatContainerProjectFlag, QORBaseUnknown)

  QORListValQORUnicodeString* GetFlagOnWriteEvent() override { return Level(); }

  QORListValQORUnicodeString* GetFlagOnReadEvent() override { return Level(); }

 private:
  static QORListValQORUnicodeString* Level() { return new QORListValQORUnicodeString{"Material Gen8R3"}; }

  materials::Lifetime lifetime{"QORMatContainerProjectFlag"};
};
QOR_REGISTER(QORMatContainerProjectFlag, DataExtension, "Material", "QORMaterialCont")
QOR_ANSWERS(QORMatContainerProjectFlag, QORIProjectFlag)

class QORMatContainerStream : public QORSpecContStream {
  QOR_CLASS(QORMatContainerStream, QORSpecContStream)

  HRESULT Unstream(QORStreamArea* area) override {
    materials::Trace("(QORMatContainerStream::Unstream)\n");
    return UnStream(area);
  }

  // Only this file tells what a part weighs while the library of its material is missing.
  HRESULT Stream(QORStreamArea*& area) override {
    for (const QORIPositionedMaterial_var lying :
         QORIContainer_var(GetImpl())->ListMembers(QORIPositionedMaterial::ClassName()))
      neighbours::DensityWhereItLies(lying);
    return QORSpecContStream::Stream(area);
  }

  // A container that cannot be read is reported. Libraries never keep positioned materials.
  HRESULT UnStream(QORStreamArea* area) override {
    HRESULT read = QORSpecContStream::UnStream(area);
    if (read != S_OK) return read;
    QORIContainer_var container = GetImpl();
    if (materials::IsInLibrary(container))
      for (auto& member : container->ListMembers(QORIPositionedMaterial::ClassName())) materials::RemoveFeature(member);
    for (QORIMigrate_var member : container->ListMembers(QORIMigrate::ClassName()))
      if (member) member->UpdateSpec();
    return S_OK;
  }

 private:
  materials::Lifetime lifetime{"QORMatContainerStream"};
};
QOR_REGISTER(QORMatContainerStream, DataExtension, "Material", "QORMaterialCont")
QOR_ANSWERS(QORMatContainerStream, QORIStream)
