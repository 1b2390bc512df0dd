// By which levels of the software a part container was saved, and which it expects when it is read.
#include "features/QORIProjectFlag.h"

class QORPartFlag : public qor::Answers<qor::Object, QORIProjectFlag> {
  QOR_CLASS(QORPartFlag, QORBaseUnknown)

  QORListValQORUnicodeString* GetFlagOnWriteEvent() override {
    return new QORListValQORUnicodeString{"Part JWR1 WEEK 52 livraison 19 decembre", "Part Gen8R2", "Part Gen8R3"};
  }

  QORListValQORUnicodeString* GetFlagOnReadEvent() override { return GetFlagOnWriteEvent(); }
};
QOR_REGISTER(QORPartFlag, DataExtension, "RidadudovaZavuzaz", "QORPrtCont", "AppliCont")
QOR_ANSWERS(QORPartFlag, QORIProjectFlag)
