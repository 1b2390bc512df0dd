// The six kinds of joints: what people pick for each, in that order.
#include "LinkageSim/commands/QORSiJointBuilder.h"
#include "commands/workshops/factory.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"

static const JointPick firstLine{"LineAcquisition1", QORLine::ClassName(), "line1", "PromptSelectLine1"},
    secondLine{"LineAcquisition2", QORLine::ClassName(), "line2", "PromptSelectLine2"};

static JointPick PlanePick(int number, const char* prompt) {
  return number == 1 ? JointPick{"PlaneAcquisition1", QORPlane::ClassName(), prompt, "PromptSelectPlane1"}
                     : JointPick{"PlaneAcquisition2", QORPlane::ClassName(), prompt, "PromptSelectPlane2"};
}

static const JointKind jointKinds[] = {
    {QORSiKiActuator, "NewActuator", {firstLine, secondLine}, false},
    {QORSiKiPlanar, "NewPlanar", {PlanePick(1, "planar_plane1"), PlanePick(2, "planar_plane2")}, true},
    {QORSiKiPrismatic,
     "NewPrismatic",
     {firstLine, secondLine, PlanePick(1, "prismatic_plane1"), PlanePick(2, "prismatic_plane2")},
     false},
    {QORSiKiRevolute,
     "NewRevolute",
     {firstLine, secondLine, PlanePick(1, "revolute_plane1"), PlanePick(2, "revolute_plane2")},
     false},
    {QORSiKiRigid,
     "NewRigid",
     {{"ProdAcquisition1", QORIProduct::ClassName(), "product1", "PromptSelectPart1"},
      {"ProdAcquisition2", QORIProduct::ClassName(), "product2", "PromptSelectPart2"}},
     true},
    {QORSiKiSpherical,
     "NewSpherical",
     {{"PointAcquisition1", QORPoint::ClassName(), "point1", "PromptSelectPoint1"},
      {"PointAcquisition2", QORPoint::ClassName(), "point2", "PromptSelectPoint2"}},
     true},
};

static const JointKind& KindOf(QORSiKiJointType type) {
  for (const JointKind& kind : jointKinds)
    if (kind.type == type) return kind;
  return jointKinds[0];
}

#define QOR_JOINT_COMMAND(KIND)                                               \
  class QORSiJoint##KIND##Builder : public QORSiJointBuilder {                \
    QOR_CLASS(QORSiJoint##KIND##Builder, QORSiJointBuilder)                   \
    QORSiJoint##KIND##Builder() : QORSiJointBuilder(KindOf(QORSiKi##KIND)) {} \
  };                                                                          \
  QOR_REGISTER(QORSiJoint##KIND##Builder, Implementation, "Mechanisms")       \
  QOR_COMMAND(QORSiJoint##KIND##Builder)
QOR_JOINT_COMMAND(Actuator)
QOR_JOINT_COMMAND(Planar)
QOR_JOINT_COMMAND(Prismatic)
QOR_JOINT_COMMAND(Revolute)
QOR_JOINT_COMMAND(Rigid)
QOR_JOINT_COMMAND(Spherical)
