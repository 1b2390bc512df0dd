// Where containers of products and drawings tell that constraints come, go and change.
#include "PartKernel/interfaces/QORIMechanicalEvents.h"
#include "features/documents/QORExtensionAdapter.h"
#include "system/events.h"

class QORContMechEvent : public qor::Answers<QORExtensionAdapter, QORIMechanicalEvents> {
  QOR_CLASS(QORContMechEvent, QORExtensionAdapter)

  QORCallbackManager* GetCallbackManager() override { return &callbacks; }

  const char* GetCreateCstEventName() override { return "OnCreateCst"; }

  const char* GetDeleteCstEventName() override { return "OnDeleteCst"; }

  const char* GetModifyCstEventName() override { return "OnModifyCst"; }

 private:
  QORCallbackManager callbacks;
};
QOR_REGISTER(QORContMechEvent, DataExtension, "RidadudovaZavuzaz", "QORProdCont", "QORDrwCont")
QOR_ANSWERS(QORContMechEvent, QORIMechanicalEvents)
