// How types of objects decide what their nodes show and do.
#include "House.h"
#include "commands/QORCSO.h"
#include "features/QORIAlias.h"
#include "features/QORIDescendants.h"
#include "panels/QORDlgPushItem.h"
#include "tree/QORINavigateObjectModify.h"
#include "tree/QORNavigViewer.h"
#include "tree/QORNodeExtension.h"
#include "tree/QORPoolPathElement.h"

namespace {
// Rooms have an icon of their own; a kitchen is a kind of room.
class RoomNode : public QORNodeExtension {
  QOR_CLASS(RoomNode, QORNodeExtension)
  void UpdateElem(QORNavigInstance* instance) override {
    QORIGraphNode_var node = QORBaseUnknown_var(instance);
    std::string name = QORIAlias_var(instance->GetReference())->GetAlias().ToUtf8();
    node->SetPixmap("I_Door");
    node->ResetDecoration();
    if (name == "Bath") node->AddMask("I_MaskWet"), node->AddMask("I_MaskWet"), node->SetCurrent(1);
  }
};
QOR_REGISTER(RoomNode, DataExtension, "Test", "Room_node")
QOR_ANSWERS(RoomNode, QORINavigModify)

// A garden gathers its beds in a node that is no object of the model, and lists them there with labels of its own.
struct Bed : qor::Answers<qor::Object, QORINavigateObject> {
  QOR_CLASS(Bed, QORBaseUnknown)
  static constexpr bool CreatedByName = false;
  QORListValQORUnicodeString* GetIdentificators() override { return new QORListValQORUnicodeString{"Bed", label}; }
  QORListValQORBaseUnknown_var* GetChildren() override { return nullptr; }
  QORUnicodeString label;
};
}  // namespace
