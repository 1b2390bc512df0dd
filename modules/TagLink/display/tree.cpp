// How hyperlinks stand in the tree.
#include "TagLink/interfaces/QORIVMKURLLink.h"
#include "features/QORIContainer.h"
#include "system/catalogs.h"
#include "tree/QORINavigateObject.h"
#include "tree/QORNodeExtension.h"

class QORVMKURLContainerNavigation : public qor::Answers<qor::Object, QORINavigateObject> {
  QOR_CLASS(QORVMKURLContainerNavigation, QORBaseUnknown)

  QORListValQORUnicodeString* GetIdentificators() override {
    return new QORListValQORUnicodeString{QORMsgCatalog::BuildMessage("QORVMKUrl", "HYPERLINK.Text")};
  }

  QORListValQORBaseUnknown_var* GetChildren() override {
    auto* all = new QORListValQORBaseUnknown_var;
    for (const auto& member : QORIContainer_var(GetImpl())->ListMembers(QORIVMKURLLink::ClassName()))
      if (QORINavigateObject_var(member)) all->Append(member->GetImpl());
    return all;
  }
};
QOR_REGISTER(QORVMKURLContainerNavigation, DataExtension, "Marker", "VMKUrlContainer")
QOR_ANSWERS(QORVMKURLContainerNavigation, QORINavigateObject)

class QORVMKURLLinkNavigation : public qor::Answers<qor::Object, QORINavigateObject> {
  QOR_CLASS(QORVMKURLLinkNavigation, QORBaseUnknown)

  QORListValQORUnicodeString* GetIdentificators() override {
    return new QORListValQORUnicodeString{QORIVMKURLLink_var(GetImpl())->GetAlias()};
  }

  QORListValQORBaseUnknown_var* GetChildren() override { return nullptr; }
};
QOR_REGISTER(QORVMKURLLinkNavigation, DataExtension, "Marker", "QORVMKUrlFeat")
QOR_ANSWERS(QORVMKURLLinkNavigation, QORINavigateObject)

class QORVMKURLLinkNode : public QORNodeExtension {
  QOR_CLASS(QORVMKURLLinkNode, QORNodeExtension)

  void UpdateElem(QORNavigInstance* instance) override {
    if (!instance) return;
    Node().SetEmphasis(0);
    Node().SetPixmap("I_GotoHyperLink");
  }
};
QOR_REGISTER(QORVMKURLLinkNode, DataExtension, "Marker", "QORVMKUrlFeat_node")
QOR_ANSWERS(QORVMKURLLinkNode, QORINavigModify)
QOR_ANSWERS(QORVMKURLLinkNode, QORINavigElement)
