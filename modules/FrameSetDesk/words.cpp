// What scenarios read of an axis system.
#include "FrameSet/interfaces/QORIMf3DAxisSystem.h"
#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathDirection.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/scenarios/driver.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/QORIParmAsStored.h"

namespace qor {
static std::string ReadAxes(Driver& driver, const Driver::Words& words) {
  QORIMf3DAxisSystem_var system = QORBaseUnknown_var(driver.ReadPath(words[0])->GetLeafElement());
  if (!system) throw ScriptError("this is no axis system");
  QORICkeParm_var parameters[4][3];
  system->GetParm(parameters);
  std::string text;
  for (auto& row : parameters)
    for (auto& coordinate : row)
      text += (text.empty() ? "" : " ") + Driver::Write(QORIParmAsStored_var(coordinate)->Get());
  return text;
}
QOR_READING(axes, "object: the origin of an axis system, then the directions of its three axes", ReadAxes)

static std::string ReadFrame(Driver&, const Driver::Words&) {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  if (!editor) throw ScriptError("nothing is edited");
  const QORMathAxis& axis = editor->GetCurrentLocalAxisSystem();
  QORMathPoint origin = axis.GetOrigin();
  std::string text;
  for (const QORMathVector& row : {origin - QORMathO, QORMathVector(axis.GetFirstDirection()),
                                   QORMathVector(axis.GetSecondDirection()), QORMathVector(axis.GetThirdDirection())})
    for (double coordinate : {row.GetX(), row.GetY(), row.GetZ()})
      text += (text.empty() ? "" : " ") + Driver::Write(coordinate);
  return text;
}
QOR_READING(frame, ": origin and directions of the axes that people work in", ReadFrame)
}  // namespace qor
