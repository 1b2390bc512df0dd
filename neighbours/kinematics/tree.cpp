// How the tree shows mechanisms: one that has lost something is marked, and so is the joint that misses it.
#include <algorithm>

#include "commands/headers/IdleQuestion.h"
#include "neighbours/kinematics/mechanisms.h"
#include "tree/QORNodeExtension.h"

class QORSiNode : public QORNodeExtension {
  QOR_CLASS(QORSiNode, QORNodeExtension)

  // What a joint holds on to goes and comes back without a word to it.
  void UpdateElem(QORNavigInstance* instance) override {
    QORNodeExtension::UpdateElem(instance);
    Node().RemoveMasks();
    if (!AreWhole(Node().GetReference())) Node().AddMask("I_MaskUnresolved");
    if (!question) question = std::make_unique<qor::IdleQuestion>([this] { Update(); });
  }

 private:
  static bool AreWhole(const QORBaseUnknown_var& object) {
    if (QORISiJoint_var joint = object) return IsWhole(joint);
    return std::ranges::all_of(QORISiMechanism_var(object)->GetJointList(), IsWhole);
  }

  std::unique_ptr<qor::IdleQuestion> question;
};
QOR_REGISTER(QORSiNode, DataExtension, "Mechanisms", "MechanismFeat_node", "Joint_node")
QOR_ANSWERS(QORSiNode, QORINavigModify)
