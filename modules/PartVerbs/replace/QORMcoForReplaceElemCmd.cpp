#include "PartVerbs/replace/QORMcoForReplaceElemCmd.h"

QOR_REGISTER(QORMcoForReplaceElemCmd, Implementation, "MechanicalCommands", "QORNull")

QORMcoForReplaceElemCmd::QORMcoForReplaceElemCmd(QORCommand* father) : QORCommand(nullptr, "toto", QORCommandBeside) {
  SetFather(father);
}
