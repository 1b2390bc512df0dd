// What scenarios read of mechanisms.
#include "commands/scenarios/driver.h"
#include "features/QORISpecObject.h"
#include "neighbours/kinematics/mechanisms.h"

static std::string ReadFreedoms(qor::Driver& driver, const qor::Driver::Words& words) {
  QORISiMechanism_var mechanism = qor::Take(driver.ReadPath(words[0])->SearchObject(QORISiMechanism::ClassName()));
  if (!mechanism) throw qor::ScriptError("this is no mechanism");
  int figures[4];
  if (mechanism->GetDOFAndDOH(figures[0], figures[1], figures[2], figures[3]) < 0) return "unknown";
  std::string text;
  for (int figure : figures) text += (text.empty() ? "" : " ") + std::to_string(figure);
  return text;
}
QOR_READING(freedoms, "mechanism: its freedoms without and with commands, then the needless equations of both",
            ReadFreedoms)
