// The cameras of a document stand below each other in its tree.
#include "features/QORIContainer.h"
#include "scene/QORICamera.h"
#include "system/catalogs.h"
#include "tree/QORINavigateObject.h"

class QORCamerasNavigate : public qor::Answers<qor::Object, QORINavigateObject> {
  QOR_CLASS(QORCamerasNavigate, QORBaseUnknown)

  QORListValQORUnicodeString* GetIdentificators() override {
    return new QORListValQORUnicodeString{QORMsgCatalog::BuildMessage("QORCameraCont", "Title")};
  }

  QORListValQORBaseUnknown_var* GetChildren() override {
    auto* all = new QORListValQORBaseUnknown_var;
    for (const auto& camera : QORIContainer_var(GetImpl())->ListMembers(QORICamera::ClassName()))
      all->Append(camera->GetImpl());
    return all;
  }
};
QOR_REGISTER(QORCamerasNavigate, DataExtension, "Tree", "QORCameraCont")
QOR_ANSWERS(QORCamerasNavigate, QORINavigateObject)
