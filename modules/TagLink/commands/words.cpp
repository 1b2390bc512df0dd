// What scenarios read of hyperlinks.
#include <memory>

#include "TagCore/model/catalog.h"
#include "TagLink/interfaces/QORIVMKURLPersistent.h"
#include "commands/scenarios/driver.h"

namespace qor {
static std::string ReadLinks(Driver& driver, const Driver::Words& words) {
  QORILinkableObject_var object = Take(driver.ReadPath(words[0])->SearchObject(QORILinkableObject::ClassName()));
  QORIVMKURLPersistent_var storage = markers::GetEditedDocument();
  if (!storage || !storage->HasUrl(object)) return "";
  std::unique_ptr<QORListValQORUnicodeString> addresses(storage->GetUrl(object)->List());
  std::string text;
  for (const auto& address : addresses ? *addresses : QORListValQORUnicodeString())
    text += (text.empty() ? "" : " | ") + address.ToUtf8();
  return text;
}
QOR_READING(links, "object: the addresses of its hyperlink", ReadLinks)
}  // namespace qor
