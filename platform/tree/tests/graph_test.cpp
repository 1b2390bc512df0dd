// A graph in a panel: each object has one node, whatever leads to it.
#include <gtest/gtest.h>

#include "commands/scenarios/driver.h"
#include "tree/QORNavigViewer.h"
#include "tree/QORNodeExtension.h"

namespace {
struct Stop : qor::Answers<qor::Object, QORINavigateObject> {
  QOR_CLASS(Stop, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

  explicit Stop(const char* name) : name(name) {}

  QORListValQORUnicodeString* GetIdentificators() override { return new QORListValQORUnicodeString{name}; }

  QORListValQORBaseUnknown_var* GetChildren() override {
    auto* all = new QORListValQORBaseUnknown_var;
    for (Stop* stop : next) all->Append(stop);
    return all;
  }

  const char* name;
  std::vector<Stop*> next;
};
QOR_REGISTER(Stop, Implementation, "Test")
QOR_ANSWERS(Stop, QORINavigateObject)

class RouteNode : public QORNodeExtension {
  QOR_CLASS(RouteNode, QORNodeExtension)

  void UpdateElem(QORNavigInstance*) override { Node().SetPixmap("I_Stop"); }
};
QOR_REGISTER(RouteNode, DataExtension, "Test", "Route_node")
QOR_ANSWERS(RouteNode, QORINavigModify)

struct GraphTest : testing::Test {
  GraphTest() {
    home.next = {&bridge, &tower};
    tower.next = {&harbour};
    bridge.next = tower.next;
    harbour.next = {&beach};
    controller.SetDuplicates(0);
    controller.SetDepth(2);
    controller.AddRoot(&home);
  }

  std::string Graph() {
    log.str("");
    driver.Do("show graph Routes");
    return log.str();
  }

  std::ostringstream log;
  qor::Driver driver{log};
  Stop home{"Home"}, bridge{"Bridge"}, tower{"Tower"}, harbour{"Harbour"}, beach{"Beach"}, airport{"Airport"};
  QORNavigViewer viewer{nullptr, "Routes", 0, 800, 400, "Route"};
  QORNavigController& controller = *viewer.GetController();
};
}  // namespace

TEST_F(GraphTest, DrawsEachObjectOnceWhateverLeadsThere) {
  EXPECT_EQ(Graph(),
            "I_Stop Home\n"
            "  I_Stop Bridge\n"
            "    I_Stop Harbour (closed)\n"
            "  I_Stop Tower\n");
  QORINavigNodeCtrl_var harbourNode = controller.GetAssociatedElements(&harbour)[1];
  harbourNode->Dereference(1);
  airport.next = {&home};
  controller.AddRoot(&airport);
  beach.next = {&home};  // round and round
  controller.Refresh();
  EXPECT_EQ(Graph(),
            "I_Stop Airport\n"
            "  I_Stop Home\n"
            "    I_Stop Bridge\n"
            "      I_Stop Harbour\n"
            "        I_Stop Beach (closed)\n"
            "    I_Stop Tower\n");

  controller.RemoveRoot(&airport);
  QORINavigNodeCtrl_var(controller.GetAssociatedElements(&beach)[1])->Dereference(1);
  EXPECT_EQ(Graph(),
            "I_Stop Home\n"
            "  I_Stop Bridge\n"
            "    I_Stop Harbour\n"
            "      I_Stop Beach\n"
            "  I_Stop Tower\n");

  // One way to the harbour goes, the other stays.
  bridge.next.clear();
  controller.Refresh();
  EXPECT_EQ(controller.GetAssociatedElements(&harbour).Size(), 1);
  tower.next.clear();
  controller.Refresh();
  EXPECT_EQ(controller.GetAssociatedElements(&harbour).Size(), 0);
  EXPECT_FALSE(QORIGraphNode_var(harbourNode)->GetGraphContainer());
}
