#include "part.h"

#include <algorithm>

#include "geometry/operators/QORZRKJournalList.h"
#include "naming/QORReportErrors.h"

void Part::Sketch(int number, const std::string& points, const char* names) {
  auto* scope = graph->CreateScope(number);
  for (std::size_t i = 0; i < 4; ++i) {
    std::string line{points[i], points[(i + 1) % 4]};
    std::sort(line.begin(), line.end());
    auto* node = scope->CreateNode();
    node->SetAssociatedObjects({space(line)});
    node->CreateInfo()->SetLabel(names + std::to_string(i + 1));
  }
}

void Part::Prism(int number, int sketch, const std::string& p) {
  std::vector<std::string> faces;
  std::vector<Made> journal;
  for (std::size_t i = 0, next = 1; i < 4; ++i, next = (i + 1) % 4) {
    std::string line{p[i], p[next]};
    std::sort(line.begin(), line.end());
    faces.push_back({p[i], p[next], p[next + 4], p[i + 4]});
    journal.push_back({21, {line}, {faces.back()}, 0});
  }
  for (int end : {1, 2}) {
    faces.push_back(p.substr(end == 1 ? 0 : 4, 4));
    journal.push_back({21, {}, {faces.back()}, end});
  }
  Store(number, {sketch}, faces, journal);
}

void Part::Store(int number, const std::vector<int>& operands, const std::vector<std::string>& faces,
                 const std::vector<Made>& journal) {
  std::vector<std::unique_ptr<QORReportAppliElt>> owned;
  std::vector<QORReportAppliElt*> elements;
  for (int operand : operands) {
    owned.push_back(std::make_unique<QORReportAppliElt>(operand, NULL_var, 0));
    elements.push_back(owned.back().get());
  }
  QORProcReport report(graph.get(), elements.data(), int(elements.size()));
  auto cells = [&](const std::vector<std::string>& texts) {
    QORListValQORGeometry_var list;
    for (auto& text : texts) list.Append(space(text));
    return list;
  };
  for (auto& [type, before, after, info] : journal) {
    QORZRKJournalInfo number(info);
    report.GetZRKJournal()->Report(type, cells(before), cells(after), info < 0 ? nullptr : &number);
  }
  QORReportAppliElt result(number, space.Body(faces), 0);
  report.Store(&result);
  result.Check(graph.get());
}

std::string Part::Capitals(std::string text) {
  for (char& c : text) c = char(std::toupper(c));
  return text;
}

void Part::Copy(int source, int number, int type, Part* to) {
  if (!to) to = this;
  QORReportAppliElt original(source, NULL_var, 0);
  QORReportAppliElt* operands[] = {&original};
  QORProcReport report(graph.get(), operands, 1);
  std::vector<std::string> faces;
  QORBody_var body = graph->FindScope(source)->GetAssociatedObject(1);
  for (auto& cell : body->cells(-1)) {
    auto image = Capitals(TextOf(cell));
    if (cell->GetDimension() == 2) faces.push_back(image);
    if (cell->GetDimension()) report.GetZRKJournal()->Report(JournalCreation, {cell}, {to->space(image)}, nullptr);
  }
  QORReportAppliElt result(number, to->space.Body(faces), 0);
  if (type < 0)
    report.Store(&result);
  else
    report.StoreInCopy(&result, to->graph.get(), type);
  result.Check(to->graph.get());
}

std::string Part::TextOf(const QORBaseUnknown_var& cell) {
  for (auto& [text, known] : space.cells)
    if (known == cell) return text;
  return "?";
}

std::string Part::Find(int feature, const std::string& label) {
  QORString text(label);
  std::unique_ptr<QORReportSelect> selector(QORReportSelect::GetSelect(&text));
  std::string found;
  auto* error = qor::Guard([&] {
    auto* scope = graph->FindScope(feature);
    std::unique_ptr<QORListValQORBaseUnknown_var> cells(selector->GetBrep(scope, graph.get()));
    QORRawCollint* cards = nullptr;
    std::unique_ptr<QORListPtrQORBrpObject> nodes(selector->GetRsurNodes(scope, cards));
    EXPECT_EQ(nodes->Size(), cards->Size() * cells->Size());
    for (int card : *cards) EXPECT_EQ(card, cells->Size());
    delete cards;
    for (auto& cell : *cells) found += (found.empty() ? "" : " ") + TextOf(cell);
  });
  if (!error) return found;
  EXPECT_TRUE(error->IsAKindOf(QORReportConnexityError::ClassName())) << error->GetMessageText().ToUtf8();
  Flush(error);
  return "lost";
}

std::string Part::Write() const {
  char* block = nullptr;
  int length = 0;
  graph->Write(block, length);
  std::unique_ptr<char[]> owned(block);
  return {block, block + length};
}

void Part::Read(const std::string& block) {
  graph = std::make_unique<QORBrpGraph>(space.Context());
  graph->Read(block.data(), int(block.size()));
}

void Part::ExpectRoundTrips(int feature) {
  auto* scope = graph->FindScope(feature);
  QORBody_var body = scope->GetAssociatedObject(1);
  for (auto& cell : body->cells(-1))
    for (int code : {QORReportSelect::FacePiece, QORReportSelect::WholeEdge}) {
      std::unique_ptr<QORReportSelect> selector(QORReportSelect::GetSelect(scope, cell, code));
      std::unique_ptr<QORString> label(selector->GetExtendedLabel());
      std::unique_ptr<QORReportSelect> copy(QORReportSelect::GetSelect(label.get()));
      std::unique_ptr<QORListValQORBaseUnknown_var> found(copy->GetBrep(scope, graph.get()));
      EXPECT_TRUE(found->Locate(cell)) << TextOf(cell) << " by " << *label;
      EXPECT_TRUE(code != 1 || found->Size() == 1) << TextOf(cell) << " by " << *label;
    }
}
