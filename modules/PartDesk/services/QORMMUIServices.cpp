#include "PartDesk/services/QORMMUIServices.h"

#include <memory>

#include "PartDesk/services/hierarchies.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORInPlace3DSite.h"
#include "features/QORILinkableObject.h"
#include "features/QORIPathAccess.h"
#include "features/documents/QORDocument.h"

QORMMUIServices::QORMMUIServices(QORBaseUnknown* object) : feature(QORBaseUnknown_var(object)) {}

// --- The part around ---

QORDocument_var QORMMUIServices::Document() const { return QORILinkableObject_var(feature)->GetDocument(); }

QORIPrtContainer_var QORMMUIServices::Container() const { return feature ? feature->GetFeatContainer() : nullptr; }

QORIPrtPart_var QORMMUIServices::Part() const { return qor::PartOf(feature); }

QORISpecObject_var QORMMUIServices::CurrentFeature() const {
  QORIPrtPart_var part = Part();
  return part ? part->GetCurrentFeature() : nullptr;
}

QORIBasicTool_var QORMMUIServices::CurrentTool() const {
  QORIBasicTool_var tool = CurrentFeature();
  return tool ? tool : Father(QORIBasicTool::ClassId());
}

QORIBasicTool_var QORMMUIServices::MainTool() const {
  QORIPrtPart_var part = Part();
  return part ? part->GetMainTool() : nullptr;
}

// --- Fathers ---

static QORISpecObject_var FatherOf(const QORISpecObject_var& feature) { return feature->GetFather(); }

static QORISpecObject_var VisuFatherOf(const QORISpecObject_var& feature) {
  QORISpecObject_var father = GetVisuFather(feature);
  return father ? father : FatherOf(feature);
}

template <class Step>
static QORBaseUnknown_var Climb(const QORISpecObject_var& from, const GUID& interfaceId, Step&& fatherOf) {
  for (QORISpecObject_var father = from; father && (father = fatherOf(father));) {
    void* face = nullptr;
    if (father->QueryInterface(interfaceId, &face) == S_OK) return qor::Take(static_cast<QORBaseUnknown*>(face));
  }
  return nullptr;
}

QORBaseUnknown_var QORMMUIServices::Father(const GUID& interfaceId) const {
  return Climb(feature, interfaceId, FatherOf);
}

QORBaseUnknown_var QORMMUIServices::VisuFather(const GUID& interfaceId) const {
  return Climb(feature, interfaceId, VisuFatherOf);
}

QORISpecObject_var QORMMUIServices::SonAndParentOfCurrent() const {
  QORISpecObject_var son = CurrentFeature();
  while (son) {
    QORISpecObject_var father = VisuFatherOf(son);
    if (father == feature) return son;
    son = father;
  }
  return nullptr;
}

QORPathElement QORMMUIServices::Place() const {
  QORPathElement active = UIActivePath();
  QORISpecObject_var part = Part();
  if (!Editor() || active.FindElement(part)) return active;
  QORCSO& selected = *Editor()->GetCSO();
  for (int i = 1; i <= selected.GetSize(); ++i)
    if (QORPathElement_var path = selected[i]; path && path->FindElement(part)) return *path.operator->();
  return active;
}

// --- The editor ---

QORFrmEditor* QORMMUIServices::Editor() { return QORFrmEditor::GetCurrentEditor(); }

QORPathElement QORMMUIServices::ActivePath() { return Editor() ? Editor()->GetActivePath() : QORPathElement(); }

QORBaseUnknown* QORMMUIServices::ActiveObject() { return ActivePath().GetLeafElement(); }

QORPathElement QORMMUIServices::UIActivePath() { return Editor() ? Editor()->GetUIActiveObject() : QORPathElement(); }

QORBaseUnknown* QORMMUIServices::UIActiveObject() { return UIActivePath().GetLeafElement(); }

QORMathTransformation QORMMUIServices::UIActivePlace() {
  QORMathTransformation place;
  QORInPlace3DSite_var site = qor::Take(UIActivePath().Search(QORInPlace3DSite::ClassId()));
  if (site) site->GetTransformation(place);
  return place;
}

void QORMMUIServices::EmptySO() {
  if (!Editor()) return;
  for (QORSO* set : std::initializer_list<QORSO*>{Editor()->GetHSO(), Editor()->GetPSO(), Editor()->GetCSO()})
    if (set) set->Empty();
}

QORPathElement* QORMMUIServices::MakePathElement(QORBaseUnknown* object) const {
  QORPathElement above = UIActivePath();
  above.InitToTopElement();
  if (QORBaseUnknown* top = above.NextChildElement(); top && dynamic_cast<QORDocument*>(top->GetImpl()))
    above.RemoveElement();

  QORIPathAccess_var access = feature;
  std::unique_ptr<QORPathElement> path(access ? access->GetPathElement() : nullptr);
  if (path) {
    if (!above.FindElement(path->GetTopElement())) above.InitToLeafElement();  // both may hold the part
    while (QORBaseUnknown* father = above.NextFatherElement()) path->AddFatherElement(father);
  } else {
    path = std::make_unique<QORPathElement>(&above);
  }
  if (object) path->AddChildElement(object);
  return path.release();
}

void QORMMUIServices::PutIntoCSO(QORBaseUnknown* object) {
  QORPathElement_var path = qor::Take(QORMMUIServices(object).MakePathElement(nullptr));
  Editor()->GetCSO()->AddElement(path, 1);
}
