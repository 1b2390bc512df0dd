#pragma once
// An address as a link that features can hold.
#include "TagLink/interfaces/QORIURLLink.h"
#include "features/documents/symbolic_links.h"

class QORURLLink : public qor::Answers<QORSymbolicLink, QORIURLLink> {
  QOR_CLASS(QORURLLink, QORSymbolicLink)
  static constexpr bool CreatedByName = false;

  QORURLLink(const _SEQUENCE_octet& reference, const _SEQUENCE_octet& relative, const _SEQUENCE_octet& friendlyName);

  QORUnicodeString GetFriendlyName() override;
  QORUnicodeString GetStringReference() override;
  QORUnicodeString GetStringRelative() override;
  void Navigate() override;
};

// One reference for the caller.
QORIURLLink* QORURLCreateURLLink(const _SEQUENCE_octet& reference, const _SEQUENCE_octet& relative,
                                 const _SEQUENCE_octet& friendlyName);
QORIURLLink* QORURLCreateURLLink(const QORUnicodeString& reference, const QORUnicodeString& relative,
                                 const QORUnicodeString& friendlyName);

// Opens any address with the program that the desktop has for it.
void Navigate(const QORUnicodeString& address);
