#pragma once
// Headers of the commands on parts, by what makes a command available. All bring texts of their own.
#include <optional>

#include "PartDesk/services/QORMuiInterfaceFilter.h"
#include "commands/headers/QORCommandHeaderWithCSO.h"

// Always available.
class QORPrtDefaultHeader : public QORCommandHeader {
  QOR_CLASS(QORPrtDefaultHeader, QORCommandHeader)
  using QORCommandHeader::QORCommandHeader;

  QORCommandHeader* Clone() override { return new QORPrtDefaultHeader(*this); }
};

// When one object is selected that suits, or several if the command takes several.
class QORPrtHeaderCSOInterface : public QORCommandHeaderWithCSO {
  QOR_CLASS(QORPrtHeaderCSOInterface, QORCommandHeaderWithCSO)

  // The selected feature answers the interface. What is no feature suits too: the command will tell.
  QORPrtHeaderCSOInterface(const QORString& identifier, const QORString& deliverable, const QORString& commandClass,
                           void* argument, GUID interfaceId, int multi)
      : QORCommandHeaderWithCSO(identifier, deliverable, commandClass, argument, 0),
        interfaceId(interfaceId),
        multi(multi) {}

  // Something in the selected path passes the filter.
  QORPrtHeaderCSOInterface(const QORString& identifier, const QORString& deliverable, const QORString& commandClass,
                           void* argument, const QORMuiInterfaceFilter& filter, int multi)
      : QORCommandHeaderWithCSO(identifier, deliverable, commandClass, argument, 0), filter(filter), multi(multi) {}

  QORCommandHeader* Clone() override { return new QORPrtHeaderCSOInterface(*this); }

  void CheckCSO(QORCSO* cso) override;

 protected:
  virtual bool Suits(QORCSO& cso) const;

 private:
  GUID interfaceId{};
  std::optional<QORMuiInterfaceFilter> filter;
  int multi;
};

// The same, for what only makes sense in the part that people work in.
class QORPrtCSOHeader : public QORPrtHeaderCSOInterface {
  QOR_CLASS(QORPrtCSOHeader, QORPrtHeaderCSOInterface)
  using QORPrtHeaderCSOInterface::QORPrtHeaderCSOInterface;

  QORCommandHeader* Clone() override { return new QORPrtCSOHeader(*this); }

 protected:
  bool Suits(QORCSO& cso) const override;
};

// Always available, with the texts of a header that looks at the selection.
class QORPrtBidonHeaderCSOInterface : public QORCommandHeader {
  QOR_CLASS(QORPrtBidonHeaderCSOInterface, QORCommandHeader)
  using QORCommandHeader::QORCommandHeader;

  QORCommandHeader* Clone() override { return new QORPrtBidonHeaderCSOInterface(*this); }

  QORString GetResourceFile(int level) override;
};

// When enough objects are selected.
class QORPrtHeaderWithCSO : public QORCommandHeaderWithCSO {
  QOR_CLASS(QORPrtHeaderWithCSO, QORCommandHeaderWithCSO)

  QORPrtHeaderWithCSO(const QORString& identifier, const QORString& deliverable, const QORString& commandClass,
                      void* argument, int minimum)
      : QORCommandHeaderWithCSO(identifier, deliverable, commandClass, argument, 1), minimum(minimum) {}

  QORCommandHeader* Clone() override { return new QORPrtHeaderWithCSO(*this); }

  void CheckCSO(QORCSO* cso) override;

 protected:
  virtual int Count(QORCSO& cso) const;

 private:
  int minimum;
};

// When something is selected. A single object must be able to carry a constraint, if the mode asks for it.
class QORPrtCstHeaderWithCSO : public QORPrtHeaderWithCSO {
 public:
  enum { ChecksOne = 3 };

  QORPrtCstHeaderWithCSO(const QORString& identifier, const QORString& deliverable, const QORString& commandClass,
                         void* argument, int mode)
      : QORPrtHeaderWithCSO(identifier, deliverable, commandClass, argument, 1), mode(mode) {}

  QORCommandHeader* Clone() override { return new QORPrtCstHeaderWithCSO(*this); }

 protected:
  int Count(QORCSO& cso) const override;

 private:
  int mode;
};
