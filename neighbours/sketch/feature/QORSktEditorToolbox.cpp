#include "neighbours/sketch/feature/QORSktEditorToolbox.h"

#include "commands/frame/QORFrmEditor.h"
#include "features/QORISpecObject.h"
#include "features/paths/QORPathElement.h"
#include "knowledge/outside/QORISketch.h"

static HRESULT Find(const GUID& pathInterface, const GUID& interfaceId, QORBaseUnknown_var& object) {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  QORBaseUnknown_var found = editor ? qor::Take(editor->GetUIActiveObject().Search(pathInterface)) : nullptr;
  void* face = nullptr;
  if (found) found->QueryInterface(interfaceId, &face);
  object = qor::Take(static_cast<QORBaseUnknown*>(face));
  return face ? S_OK : E_FAIL;
}

HRESULT QORSktEditorToolbox::GetActiveSketchForm(const GUID& interfaceId, QORBaseUnknown_var& sketch) {
  return Find(QORISketch::ClassId(), interfaceId, sketch);
}

HRESULT QORSktEditorToolbox::GetUIActiveObject(const GUID& interfaceId, QORBaseUnknown_var& object) {
  return Find(interfaceId, interfaceId, object);
}
