// Enters the interfaces of this folder into the dictionary at load, so that they are found by name.
#include "PartVerbs/interfaces/QORICCPable.h"
#include "PartVerbs/interfaces/QORIIcon.h"
#include "PartVerbs/interfaces/QORIOnReplace.h"
#include "PartVerbs/interfaces/QORIReplacable.h"
#include "PartVerbs/interfaces/QORIReplaceAction.h"
#include "PartVerbs/interfaces/QORIReplaceInverse.h"
#include "PartVerbs/interfaces/QORIReplaceSelect.h"
#include "PartVerbs/interfaces/QORIReplaceUI.h"
#include "PartVerbs/interfaces/QORISpecScan.h"
#include "PartVerbs/interfaces/QORIVisuGraph.h"
#include "PartVerbs/interfaces/QORIVisuGroup.h"
#include "PartVerbs/interfaces/QORIVisuGroupManage.h"
#include "system/at_load.h"

QOR_AT_LOAD {
  QORICCPable::MetaObject();
  QORIIcon::MetaObject();
  QORIOnReplace::MetaObject();
  QORIReplacable::MetaObject();
  QORIReplaceAction::MetaObject();
  QORIReplaceInverse::MetaObject();
  QORIReplaceSelect::MetaObject();
  QORIReplaceUI::MetaObject();
  QORISpecScan::MetaObject();
  QORIVisuGraph::MetaObject();
  QORIVisuGroup::MetaObject();
  QORIVisuGroupManage::MetaObject();
};
