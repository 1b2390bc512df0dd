#pragma once
// What people edit now, for commands of the sketcher.
#include "system/component.h"

class QORSktEditorToolbox {
 public:
  // The object as that interface; E_FAIL when nothing that answers it is being edited.
  static HRESULT GetActiveSketchForm(const GUID& interfaceId, QORBaseUnknown_var& sketch);
  static HRESULT GetUIActiveObject(const GUID& interfaceId, QORBaseUnknown_var& object);
};
