// People hear what a paste left out.
#include <map>
#include <string>
#include <utility>

#include "PartKernel/clipboard/left_out.h"
#include "commands/history/turn.h"
#include "system/at_load.h"
#include "system/catalogs.h"

QOR_AT_LOAD {
  GetLeftOut() = [](const std::string& why, const QORUnicodeString& name) {
    static std::map<std::string, QORUnicodeString> all;  // names, by what tells of them
    if (!qor::Turn::Get().ServesUser()) return;
    QORUnicodeString& names = all[why];
    qor::AddToList(names, name);
    qor::TellTogether([why] {
      const QORUnicodeString told = std::exchange(all[why], {});
      return told.IsEmpty() ? told : QORMsgCatalog::BuildMessage("MechModNLS", why.c_str(), &told, 1);
    });
  };
};
