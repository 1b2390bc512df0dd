#include "PartDesk/updates/QORMMUIForHL.h"

#include "PartDesk/services/QORMMUIPathAnalyse.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/selection/QORCSO.h"
#include "commands/selection/QORHSO.h"
#include "geometry/QORBody.h"
#include "scene/QOR3DBagRep.h"
#include "scene/displays/QORExtIVisu.h"
#include "scene/representations/QOR4x4Matrix.h"
#include "tree/QORIGraphNode.h"
#include "tree/QORNavigBox.h"

// Draws an object where the editor draws the model.
class QORMuiIsoEnvelope : public QORExtIVisu {
  QOR_CLASS(QORMuiIsoEnvelope, QORExtIVisu)

  explicit QORMuiIsoEnvelope(const QORBaseUnknown_var& wrapped = {}) : wrapped(wrapped) {}

  QORRep* BuildRep() override {
    auto* bag = new QOR3DBagRep;
    bag->SetMatrix(QOR4x4Matrix(QORMMUIServices::UIActivePlace()));
    if (QORI3DGeoVisu_var display = wrapped)
      if (QORRep* shown = display->GetRep()) bag->AddChild(shown);
    return bag;
  }

 private:
  QORBaseUnknown_var wrapped;  // a body that an update replaces is drawn until it is put out
};
QOR_REGISTER(QORMuiIsoEnvelope, Implementation, "RidadudovaZavuzazUI", "QORNull")
QOR_DISPLAYS(QORMuiIsoEnvelope, QORI3DGeoVisu)

void QORMMUIForHL::SetType(SOType given) { type = given; }

HRESULT QORMMUIForHL::Highlight(const QORListValQORBaseUnknown_var& objects, QORPathElement* context) {
  if (type == TreeNodes) return HighlightNodes(objects);
  if (type == Interactive || type == FurtiveInteractive) return S_OK;
  Unlight();
  for (const QORBaseUnknown_var& object : objects) {
    QORPathElement* path = nullptr;
    if (object && QORMMUIPathAnalyse::FromElemToPath(object->GetImpl(), context, path) == S_OK) Add(qor::Take(path));
  }
  return S_OK;
}

HRESULT QORMMUIForHL::Highlight(QORPathElement* path) {
  Unlight();
  if (path) Add(path);
  return S_OK;
}

// What is lit already, as it is selected, is not put out either.
void QORMMUIForHL::Add(QORPathElement* path) {
  QORFrmEditor* editor = QORMMUIServices::Editor();
  if (!editor || !path || (type == Highlighted && editor->GetHSO()->IsMember(path))) return;
  if (type == Highlighted) editor->GetHSO()->AddElement(path);
  if (type == CurrentSelection) editor->GetCSO()->AddElement(path, 1);
  paths.Append(path);
}

HRESULT QORMMUIForHL::Highlight(const QORBaseUnknown_var& object) {
  QORFrmEditor* editor = QORMMUIServices::Editor();
  if (!editor || (type != Interactive && type != FurtiveInteractive)) return S_OK;
  QORBaseUnknown_var envelope = qor::Take(static_cast<QORBaseUnknown*>(new QORMuiIsoEnvelope(object)));
  editor->GetISO()->AddElement(envelope);
  envelopes.Append(envelope);
  return S_OK;
}

HRESULT QORMMUIForHL::HighlightNodes(const QORListValQORBaseUnknown_var& objects) {
  constexpr int NodeColor = 244;
  HRESULT result = E_FAIL;
  QORNavigBox* tree = QORNavigBox::GetCurrentNavigBox();
  if (!tree) return result;
  for (const QORBaseUnknown_var& object : objects) {
    QORListValQORBaseUnknown_var found = tree->GetController()->GetAssociatedElements(object);
    if (found.Size() && result != S_OK) {
      Unlight();
      result = S_OK;
    }
    for (QORIGraphNode_var node : found) {
      if (!node) continue;
      node->SetEmphasis(1);
      node->SetColor(NodeColor);
      nodes.Append(node);
    }
  }
  return result;
}

HRESULT QORMMUIForHL::Unlight() {
  QORFrmEditor* editor = QORMMUIServices::Editor();
  for (int i = envelopes.Size(); editor && i > 0; --i) editor->GetISO()->RemoveElement(envelopes[i]);
  for (int i = nodes.Size(); i > 0; --i)
    if (QORIGraphNode_var node = nodes[i]) node->SetEmphasis(0);
  if (type == Highlighted && editor)
    for (auto& path : paths) editor->GetHSO()->RemoveElement(path);
  for (auto* lit : {&envelopes, &nodes, &paths}) lit->RemoveAll();
  return S_OK;
}

HRESULT QORMuiDisplayer::Show(const QORBaseUnknown_var& object) {
  QORIMfBRep_var element = object;
  if (!element) return E_FAIL;
  QORBody_var body = element->GetBodyOnError();
  if (!body) body = element->GetStoredBodyOnError();
  QORI3DGeoVisu_var display = body;
  if (QORRep* shown = display ? display->GetRep() : nullptr) {
    for (int own : {4, 16, 64}) shown->SetInheritanceMode(own);  // colour, line and thickness are not those above it
    shown->SetColor(244);
    shown->SetThickness(3);
    shown->SetLineType(2);
    shown->SetPickMode(1);
  }
  return highlighter.Highlight(body);
}
