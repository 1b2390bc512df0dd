#include "neighbours/commands/QORDYSHeaderWithCSO.h"

#include "knowledge/outside/QORISketch.h"
#include "neighbours/sketch/feature/QORSktEditorToolbox.h"

QOR_REGISTER(QORDYSHeaderWithCSO, Implementation, "SketcherInterfaces")

void QORDYSHeaderWithCSO::CheckCSO(QORCSO*) {
  QORBaseUnknown_var sketch;
  bool inside = QORSktEditorToolbox::GetActiveSketchForm(QORISketch::ClassId(), sketch) == S_OK;
  inside ? BecomeAvailable() : BecomeUnavailable();
}
