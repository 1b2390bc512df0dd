#include "TagLink/links/QORURLLink.h"

#include "commands/headers/QORCommandHeader.h"
#include "features/QORILocate.h"
#include "features/QORISpecObject.h"
#include "features/octets.h"

QOR_REGISTER(QORURLLink, Implementation, "Marker", "QORNull")
QOR_ANSWERS(QORURLLink, QORIURLLink)

static const _SEQUENCE_octet LinkType = UnicodeToSequence("QORURL");
static constexpr int FriendlyName = 2;  // of the four parts of the hint

QORURLLink::QORURLLink(const _SEQUENCE_octet& reference, const _SEQUENCE_octet& relative,
                       const _SEQUENCE_octet& friendlyName)
    : Answers(QORNameParts{reference, relative, LinkType,
                           QORAssembleHint_B(QORNameParts{_SEQUENCE_octet(), reference, friendlyName})}) {}

QORUnicodeString QORURLLink::GetFriendlyName() {
  return SequenceToUnicode(QORSplitHint_B(GetPart(NameHint))[FriendlyName]);
}

QORUnicodeString QORURLLink::GetStringReference() { return SequenceToUnicode(GetPart(NameTarget)); }

QORUnicodeString QORURLLink::GetStringRelative() { return SequenceToUnicode(GetPart(NameRelative)); }

void QORURLLink::Navigate() { ::Navigate(GetStringReference()); }

QORIURLLink* QORURLCreateURLLink(const _SEQUENCE_octet& reference, const _SEQUENCE_octet& relative,
                                 const _SEQUENCE_octet& friendlyName) {
  return new QORURLLink(reference, relative, friendlyName);
}

QORIURLLink* QORURLCreateURLLink(const QORUnicodeString& reference, const QORUnicodeString& relative,
                                 const QORUnicodeString& friendlyName) {
  return QORURLCreateURLLink(UnicodeToSequence(reference), UnicodeToSequence(relative),
                             UnicodeToSequence(friendlyName));
}

// The header keeps its argument as a pointer, so it has none of ours afterwards.
void Navigate(const QORUnicodeString& address) {
  QORCommandHeader* opener = QORCommandHeader::GetHeaderFromList("QORContextualHelpCommand");
  if (!opener) return;
  static QORString nothing("");
  QORString plain(address.ToUtf8());
  opener->SetArgument(&plain);
  opener->StartCommand();
  opener->SetArgument(&nothing);
}

// Makes links of the names that documents hold.
class QORURL_Locator : public qor::Answers<QORExtensionAdapter, QORILocate> {
  QOR_CLASS(QORURL_Locator, QORExtensionAdapter)

  QORUnicodeString Description() override { return "QORURL"; }

  // The hint of a stored link holds the friendly name as one of its parts. Any other hint is the friendly name.
  QORBaseUnknown* Seek(const _SEQUENCE_octet& name, const _SEQUENCE_octet& type, const _SEQUENCE_octet& hint,
                       const _SEQUENCE_octet&, const QORBaseUnknown_var&, const GUID& interfaceId) override {
    if (name.empty() || type != LinkType) return nullptr;
    bool assembled = QORAssembleHint_B(QORSplitHint_B(hint)) == hint;
    QORIURLLink_var link =
        qor::Take(QORURLCreateURLLink(name, {}, assembled ? QORSplitHint_B(hint)[FriendlyName] : hint));
    void* wanted = nullptr;
    return link->QueryInterface(interfaceId, &wanted) == S_OK ? static_cast<QORBaseUnknown*>(wanted) : nullptr;
  }

  _SEQUENCE_octet GetAdditionalInformations() override { return {}; }

  HRESULT IsSameObject(const _SEQUENCE_octet& name, const _SEQUENCE_octet& type, const _SEQUENCE_octet&,
                       const _SEQUENCE_octet& otherName, const _SEQUENCE_octet& otherType, const _SEQUENCE_octet&,
                       const QORBaseUnknown_var&, int& same) override {
    same = !name.empty() && name == otherName && type == LinkType && otherType == LinkType;
    return same ? S_OK : E_FAIL;
  }
};
QOR_REGISTER(QORURL_Locator, DataExtension, "Marker", "QORURL")
QOR_ANSWERS(QORURL_Locator, QORILocate)
