// Texts in space as the tree shows them: below their container, each by what it says.
#include "TagCore/interfaces/QORI3DMarker.h"
#include "features/QORIContainer.h"
#include "system/catalogs.h"
#include "tree/QORINavigateObject.h"
#include "tree/QORNodeExtension.h"

class QOR3DMarkerContainerNavigation : public qor::Answers<qor::Object, QORINavigateObject> {
  QOR_CLASS(QOR3DMarkerContainerNavigation, QORBaseUnknown)

  QORListValQORUnicodeString* GetIdentificators() override {
    return new QORListValQORUnicodeString{QORMsgCatalog::BuildMessage("QORMarker3D", "MarkerCont")};
  }

  QORListValQORBaseUnknown_var* GetChildren() override {
    QORIContainer_var container(GetImpl());
    if (!container) return nullptr;
    auto* all = new QORListValQORBaseUnknown_var;
    for (const QORI3DMarker_var marker : container->ListMembers(QORI3DMarker::ClassName()))
      if (marker->GetMarkerType() == QORI3DMarker::Text && QORINavigateObject_var(marker))
        all->Append(marker->GetImpl());
    return all;
  }
};
QOR_REGISTER(QOR3DMarkerContainerNavigation, DataExtension, "Marker", "marker3DContainer")
QOR_ANSWERS(QOR3DMarkerContainerNavigation, QORINavigateObject)

class QOR3DMarkerNavigation : public qor::Answers<qor::Object, QORINavigateObject> {
  QOR_CLASS(QOR3DMarkerNavigation, QORBaseUnknown)

  QORListValQORUnicodeString* GetIdentificators() override {
    QORI3DMarker_var marker(GetImpl());
    return new QORListValQORUnicodeString{prefix + marker->GetText()};
  }

  QORListValQORBaseUnknown_var* GetChildren() override { return nullptr; }

 private:
  const QORUnicodeString prefix = QORMsgCatalog::BuildMessage("QORMarker3D", "ANNOTATION3D.Text");
};
QOR_REGISTER(QOR3DMarkerNavigation, DataExtension, "Marker", "QOR3DMarker")
QOR_ANSWERS(QOR3DMarkerNavigation, QORINavigateObject)

class QOR3DMarkerNode : public QORNodeExtension {
  QOR_CLASS(QOR3DMarkerNode, QORNodeExtension)

  void UpdateElem(QORNavigInstance* instance) override {
    if (!instance) return;
    if (QORIGraphNode_var node = QORBaseUnknown_var(instance)) {
      node->SetCurrent(0);
      node->SetPixmap("I_Text");
    }
  }
};
QOR_REGISTER(QOR3DMarkerNode, DataExtension, "Marker", "QOR3DMarker_node")
QOR_ANSWERS(QOR3DMarkerNode, QORINavigElement)
QOR_ANSWERS(QOR3DMarkerNode, QORINavigModify)
