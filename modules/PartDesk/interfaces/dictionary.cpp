// Enters the interfaces of this folder into the dictionary at load, so that they are found by name.
#include "PartDesk/interfaces/QORI3DCstVisuAppender.h"
#include "PartDesk/interfaces/QORI3DToolVisu.h"
#include "PartDesk/interfaces/QORI3DVisuAttribute.h"
#include "PartDesk/interfaces/QORIColorFace.h"
#include "PartDesk/interfaces/QORICstReconnect.h"
#include "PartDesk/interfaces/QORICstTypeFrames.h"
#include "PartDesk/interfaces/QORIDecodeMethod.h"
#include "PartDesk/interfaces/QORIEditComponent.h"
#include "PartDesk/interfaces/QORIEditParm.h"
#include "PartDesk/interfaces/QORIFaceForceColor.h"
#include "PartDesk/interfaces/QORIMMResultAccess.h"
#include "PartDesk/interfaces/QORIMMUICmdHeaderManager.h"
#include "PartDesk/interfaces/QORIMMUIRestore.h"
#include "PartDesk/interfaces/QORIMechanicalEditFactory.h"
#include "PartDesk/interfaces/QORIMechanicalMassEditFactory.h"
#include "PartDesk/interfaces/QORIMmuInit.h"
#include "PartDesk/interfaces/QORIMmuShowManage.h"
#include "PartDesk/interfaces/QORIMuiPartSelectShow.h"
#include "PartDesk/interfaces/QORINavigateObjectParentChildren.h"
#include "PartDesk/interfaces/QORIParentChildrenController.h"
#include "PartDesk/interfaces/QORIPartNavigate.h"
#include "PartDesk/interfaces/QORIPrtHole.h"
#include "PartDesk/interfaces/QORIPrtProperties.h"
#include "PartDesk/interfaces/QORIPrtWksAddin.h"
#include "PartDesk/interfaces/QORIPrtWksConfiguration.h"
#include "PartDesk/interfaces/QORIPrtWksWorkshopFactory.h"
#include "PartDesk/interfaces/QORIResultAccess.h"
#include "PartDesk/interfaces/QORIUICstFrames.h"
#include "PartDesk/interfaces/QORIVirtualNavigate.h"
#include "PartDesk/interfaces/QORIVisuFlag.h"
#include "PartDesk/interfaces/QORIVisuRepresentative.h"
#include "PartDesk/interfaces/QORIWorkbenchAssociate.h"
#include "system/at_load.h"

QOR_AT_LOAD {
  QORI3DCstVisuAppender::MetaObject();
  QORI3DToolVisu::MetaObject();
  QORI3DVisuAttribute::MetaObject();
  QORIColorFace::MetaObject();
  QORICstReconnect::MetaObject();
  QORICstTypeFrames::MetaObject();
  QORIDecodeMethod::MetaObject();
  QORIEditComponent::MetaObject();
  QORIEditParm::MetaObject();
  QORIFaceForceColor::MetaObject();
  QORIMMResultAccess::MetaObject();
  QORIMMUICmdHeaderManager::MetaObject();
  QORIMMUIRestore::MetaObject();
  QORIMechanicalEditFactory::MetaObject();
  QORIMechanicalMassEditFactory::MetaObject();
  QORIMmuInit::MetaObject();
  QORIMmuShowManage::MetaObject();
  QORIMuiPartSelectShow::MetaObject();
  QORINavigateObjectParentChildren::MetaObject();
  QORIParentChildrenController::MetaObject();
  QORIPartNavigate::MetaObject();
  QORIPrtHole::MetaObject();
  QORIPrtProperties::MetaObject();
  QORIPrtWksAddin::MetaObject();
  QORIPrtWksConfiguration::MetaObject();
  QORIPrtWksWorkshopFactory::MetaObject();
  QORIResultAccess::MetaObject();
  QORIUICstFrames::MetaObject();
  QORIVirtualNavigate::MetaObject();
  QORIVisuFlag::MetaObject();
  QORIVisuRepresentative::MetaObject();
  QORIWorkbenchAssociate::MetaObject();
};
