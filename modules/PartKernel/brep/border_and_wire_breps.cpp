// Features for what is not part of a solid: borders of sheets, and wires. Asked for another kind, they stay what they
// are; asked for a duplicate, they make one of their own kind.
#include "PartKernel/brep/QORMfBRep.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/QORIMfBorderFvertex.h"
#include "PartKernel/interfaces/QORIMfBorderRedge.h"
#include "PartKernel/interfaces/QORIMfWireFvertex.h"
#include "PartKernel/interfaces/QORIMfWireRedge.h"

template <class Interface>
class OpenBRep : public qor::Answers<QORMfBRep, Interface> {
  enum { Border = 2, Wire };

  using Feature = QORISpecObject_var;

 public:
  Feature GetFunctionalBRep(unsigned long flags) override { return OfOwnKind(this->GetSupport(), flags); }

  Feature GetRelimitedBRep(const Feature& support, unsigned long flags) override { return OfOwnKind(support, flags); }

  Feature GetBorderBRep(const Feature& support, unsigned long flags) override {
    return this->IsBRepType(Border) ? OfOwnKind(support, flags) : nullptr;
  }

  Feature GetWireBRep(const Feature& support, unsigned long flags) override {
    return this->IsBRepType(Wire) ? OfOwnKind(support, flags) : nullptr;
  }

 protected:
  virtual Feature Duplicate(const Feature& support) = 0;

 private:
  Feature OfOwnKind(const Feature& support, unsigned long flags) {
    return flags & MfDuplicateFeature ? Duplicate(support) : Feature(this->GetImpl());
  }
};

class QORMfBorderRedge : public OpenBRep<QORIMfBorderRedge> {
  QOR_CLASS(QORMfBorderRedge, QORMfBRep)

  QORISpecObject_var Duplicate(const QORISpecObject_var& support) override {
    return NeedFactory()->CreateBorderRedgeFromBRep(GetImpl(), support);
  }
};
QOR_REGISTER_BREP(QORMfBorderRedge, "FeatureBORDERREDGE")
QOR_ANSWERS(QORMfBorderRedge, QORIMfBorderRedge)

class QORMfBorderFvertex : public OpenBRep<QORIMfBorderFvertex> {
  QOR_CLASS(QORMfBorderFvertex, QORMfBRep)

  QORISpecObject_var Duplicate(const QORISpecObject_var&) override {
    return NeedFactory()->CreateBorderFvertexFromBRep(GetImpl());
  }
};
QOR_REGISTER_BREP(QORMfBorderFvertex, "FeatureBORDERFVERTEX")
QOR_ANSWERS(QORMfBorderFvertex, QORIMfBorderFvertex)

class QORMfWireRedge : public OpenBRep<QORIMfWireRedge> {
  QOR_CLASS(QORMfWireRedge, QORMfBRep)

  QORISpecObject_var Duplicate(const QORISpecObject_var& support) override {
    return NeedFactory()->CreateWireRedgeFromBRep(GetImpl(), support);
  }
};
QOR_REGISTER_BREP(QORMfWireRedge, "FeatureWIREREDGE")
QOR_ANSWERS(QORMfWireRedge, QORIMfWireRedge)

class QORMfWireFvertex : public OpenBRep<QORIMfWireFvertex> {
  QOR_CLASS(QORMfWireFvertex, QORMfBRep)

  QORISpecObject_var Duplicate(const QORISpecObject_var&) override {
    return NeedFactory()->CreateWireFvertexFromBRep(GetImpl());
  }
};
QOR_REGISTER_BREP(QORMfWireFvertex, "FeatureWIREFVERTEX")
QOR_ANSWERS(QORMfWireFvertex, QORIMfWireFvertex)
