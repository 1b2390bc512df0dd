#include "FinishShop/headers.h"

#include "commands/frame/QORFrmEditor.h"
#include "commands/selection/QORCSO.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "knowledge/outside/QORIFamilyFeature.h"
#include "knowledge/outside/QORIMaterialDocument.h"
#include "knowledge/outside/QORIMaterialFeature.h"

QOR_REGISTER(QORMatDefaultCmdHeader, Implementation, "MaterialUI", "QORNull")
QOR_REGISTER(QORMatCommandHeaderWithFamily, Implementation, "MaterialUI", "QORNull")
QOR_REGISTER(QORMatCommandHeaderWithMaterial, Implementation, "MaterialUI", "QORNull")
QOR_REGISTER(QORMatFamilyCmdHeader, Implementation, "MaterialUI", "QORNull")
QOR_REGISTER(QORMatMaterialCmdHeader, Implementation, "MaterialUI", "QORNull")

void QORMatDefaultCmdHeader::CheckCSO(QORCSO*) {
  auto* editor = QORFrmEditor::GetCurrentEditor();
  QORIMaterialDocument_var library = editor ? QORBaseUnknown_var(editor->GetDocument()) : nullptr;
  library ? BecomeAvailable() : BecomeUnavailable();
}

static void Offer(QORCommandHeader& header, const QORCSO* cso, const char* interfaceName) {
  bool found = false;
  for (int i = 1; cso && !found && i <= cso->GetSize(); ++i) found = cso->Search(i, interfaceName) != nullptr;
  found ? header.BecomeAvailable() : header.BecomeUnavailable();
}

void QORMatCommandHeaderWithFamily::CheckCSO(QORCSO* cso) { Offer(*this, cso, QORIFamilyFeature::ClassName()); }

void QORMatCommandHeaderWithMaterial::CheckCSO(QORCSO* cso) { Offer(*this, cso, QORIMaterialFeature::ClassName()); }
