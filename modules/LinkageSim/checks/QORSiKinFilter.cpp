#include "LinkageSim/checks/QORSiKinFilter.h"

#include "LinkageSim/checks/SimuTrace.h"
#include "NumKit/QORMathConstants.h"
#include "NumKit/QORMathDirection.h"
#include "features/QORILinkableObject.h"
#include "features/QORISpecObject.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "neighbours/kinematics/mechanisms.h"

QORSiKinFilter::QORSiKinFilter() { SetRootProductAsUIActiveObject(); }

// The candidate is the value of its agent meanwhile.
QORSiKinFilter::Pick QORSiKinFilter::PickOf(const std::string& prompt) const {
  auto known = agents.find(prompt);
  QORSelectPathAgent* agent = known == agents.end() ? nullptr : known->second.Get();
  QORPathElement* path = agent ? agent->GetValue() : nullptr;
  Pick pick;
  if (!path) return pick;
  pick.product = qor::Take(path->SearchObject(QORIProduct::ClassName()));
  QORBaseUnknown_var geometry = agent->DecodeValue();
  if (QORLine_var line = geometry) pick.line = QORMathLine(line->GetOrigin(), QORMathVector(line->GetDirection()));
  if (QORPlane_var plane = geometry) pick.plane = plane->GetMathPlane();
  return pick;
}

int QORSiKinFilter::GetStatus() {
  SimuTrace trace("QORSiKinFilter", "GetStatus");
  auto* agent = dynamic_cast<QORSelectPathAgent*>(GetCommand());
  if (!agent || !agent->GetValue()) return 0;
  const std::string prompt = agent->GetPrompt().ToUtf8();
  agents[prompt] = agent;
  const Pick pick = PickOf(prompt);
  if (!pick.product || !QORILinkableObject_var(QORBaseUnknown_var(agent->GetElementValue()))) return 0;

  if (prompt == "product1" || prompt == "line1" || prompt == "point1" || prompt == "planar_plane1") return 1;
  if (prompt == "product2") return !(pick.product == PickOf("product1").product);
  if (prompt == "line2") return TestOtherComponent(PickOf("line1"), pick);
  if (prompt == "point2") return TestOtherComponent(PickOf("point1"), pick);
  if (prompt == "planar_plane2") return TestOtherComponent(PickOf("planar_plane1"), pick);
  if (prompt == "revolute_plane1" || prompt == "prismatic_plane1")
    return TestPlane(prompt.substr(0, prompt.size() - 1), 1);
  if (prompt == "revolute_plane2" || prompt == "prismatic_plane2")
    return TestPlane(prompt.substr(0, prompt.size() - 1), 2);
  return 0;
}

int QORSiKinFilter::TestOtherComponent(const Pick& first, const Pick& second) const {
  return !(FindChildOfRoot(first.product) == FindChildOfRoot(second.product));
}

// Each plane goes with the line on its product: across it for a revolute joint, along it for a prismatic one.
int QORSiKinFilter::TestPlane(const std::string& planes, int number) const {
  const Pick lines[] = {PickOf("line1"), PickOf("line2")}, first = PickOf(planes + "1"),
             plane = number == 1 ? first : PickOf(planes + "2");
  if (!lines[number - 1].product) return number == 1 || TestOtherComponent(first, plane);
  bool isOnFirst = plane.product == lines[0].product;
  if (!isOnFirst && !(plane.product == lines[1].product)) return 0;
  if (number == 2 && !(first.product == lines[isOnFirst].product)) return 0;

  const QORMathLine& line = lines[!isOnFirst].line;
  if (planes == "prismatic_plane") return LineInPlane(line, plane.plane);
  return (QORMathVector(line.GetDirection()) ^ QORMathVector(plane.plane.GetNormal())).Norm() <= 1e-6;
}

int QORSiKinFilter::LineInPlane(const QORMathLine& line, const QORMathPlane& plane) {
  const QORMathVector first = plane.GetFirstDirection(), second = plane.GetSecondDirection();
  if (std::abs(first * (second ^ QORMathVector(line.GetDirection()))) >= QORSqrtEpsg) return 0;
  return std::abs((first ^ second) * (line.GetOrigin() - plane.GetOrigin())) < QORSqrtEpsg;
}
