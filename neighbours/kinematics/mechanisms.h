#pragma once
// The mechanisms of the document that is being edited: finding them, making them and their joints.
#include "features/QORIContainer.h"
#include "features/paths/QORPathElement.h"
#include "neighbours/kinematics/QORISiMechanism.h"
#include "products/QORIProduct.h"

// Makes sure that the document can hold mechanisms.
void InitKinContainers();
// The same for commands, which get their mode here.
int InitKinCommand();

// A mechanism that is selected alone.
QORISiMechanism_var GetSelectedMechanism();
QORISiMechanism_var CreateOneMechanism();  // it is selected afterwards
QORUnicodeString GenerateJointName(const QORISiMechanism_var& mechanism);

// Lays the elements of each pair of connectors into each other and, with update 1, moves the components. 0: all hold.
int CreateCstForJoint(QORSiKiJointType type, const QORListValQORBaseUnknown_var& connectors,
                      QORListValQORBaseUnknown_var& constraints, int update);

bool IsWhole(const QORISiJoint_var& joint);  // nothing that it holds on to is gone or switched off
QORISiMechanism_var GetFatherMechanism(const QORISiJoint_var& joint);
QORISiCmd_var GetCmd(const QORISiJoint_var& joint, QORSiKiCmdType type);
QORUnicodeString NameJoints(const QORListValQORBaseUnknown_var& joints);  // "Joint.1 of Mechanism.1, Joint.2 of …"

// The component right below the root of the document that holds the product, or is it.
QORIProduct_var FindChildOfRoot(const QORIProduct_var& product);
QORIProduct_var SetRootProductAsUIActiveObject();

class QORSiKiServices {
 public:
  static QORListValQORBaseUnknown_var GetGen8MecaList();  // all mechanisms of the document
  static QORIProduct_var GetActivePart();                 // the topmost product of what is being edited
  // Mechanisms have no dress-up here.
  static void RemoveOfDressup(const QORISiMechanism_var& mechanism, const QORListValQORBaseUnknown_var& objects);
};

// The joint and command commands tell what they changed by these.
void QORSiMuModifSpecEvent(const QORBaseUnknown_var& object);
void QORSiMuDeleteModelEvent(const QORBaseUnknown_var& object, const QORBaseUnknown_var& father);
int QORSiMuInitCommand();  // their mode
void QORSiMuExitCommand();

// What the two lists of a mechanism hold.
QORListValQORBaseUnknown_var ListJoints(const QORBaseUnknown_var& mechanism);
QORListValQORBaseUnknown_var ListCommands(const QORBaseUnknown_var& mechanism);
void RemoveCommand(const QORBaseUnknown_var& mechanism, const QORISiCmd_var& command);

// As the tree shows it, from the root product down.
QORPathElement_var PathInTree(const QORBaseUnknown_var& feature);
void SelectAlone(const QORBaseUnknown_var& feature);  // null: nothing

// "Joint.3": the number is above that of the members, and none of them has the name.
QORUnicodeString NewNameAmong(const QORListValQORBaseUnknown_var& members, const char* messageKey,
                              const char* defaultText);
