#include "PartDesk/properties/QORMechanicalMassPage.h"

#include <algorithm>
#include <cmath>

#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUIPathAnalyse.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORIMechanicalPartProperties.h"
#include "features/journal/Journal.h"
#include "knowledge/QORParmDictionary.h"
#include "panels/QORDlgLabel.h"

static constexpr int Stretched = 62;

static QORICkeMagnitude_var Magnitude(const char* name) { return QORParmDictionary::FindMagnitude(name); }

// The label stands left of its field.
QORCkeUnitFrame* QORMechanicalMassPage::AddField(QORDialog* frame, const char* label, const char* field,
                                                 const char* magnitude, int column, int row) {
  (new QORDlgLabel(frame, label))->SetCell({row, column, 1, 1, Stretched});
  auto* value = new QORCkeUnitFrame(frame, field, Magnitude(magnitude), 0, QORDlgEditor::ReadOnly);
  value->SetCell({row, column + 1, 1, 1, Stretched});
  return value;
}

QORMechanicalMassPage::QORMechanicalMassPage(QORDialog* parent) : QORDlgFrame(parent, "editor", 0x80000) {
  auto* general = new QORDlgFrame(this, "GeneralFrame", 1);
  density = AddField(general, "Density", "DensityEditor", "DENSITY", 0, 0);
  volume = AddField(general, "Volume", "VolumeEditor", "VOLUME", 0, 1);
  mass = AddField(general, "Mass", "MasseEditor", "MASS", 0, 2);
  surface = AddField(general, "Surface", "SurfaceEditor", "AREA", 0, 3);

  auto* gravity = new QORDlgFrame(this, "GravityFrame", 1);
  const char* const axes[][2] = {{"Xlabel", "Xeditor"}, {"Ylabel", "Yeditor"}, {"Zlabel", "Zeditor"}};
  for (int row = 0; row < 3; ++row) centre.push_back(AddField(gravity, axes[row][0], axes[row][1], "LENGTH", 0, row));

  auto* matrix = new QORDlgFrame(this, "InertyFrame", 1);
  const char* const terms[][2] = {{"IXXlabel", "IXXeditor"}, {"IYXlabel", "IYXeditor"}, {"IZXlabel", "IZXeditor"},
                                  {"IXYlabel", "IXYeditor"}, {"IYYlabel", "IYYeditor"}, {"IZYlabel", "IZYeditor"},
                                  {"IXZlabel", "IXZeditor"}, {"IYZlabel", "IYZeditor"}, {"IZZlabel", "IZZeditor"}};
  for (int i = 0; i < 9; ++i)
    inertia.push_back(AddField(matrix, terms[i][0], terms[i][1], "INERTIAMATRIX", i / 3 * 2, i % 3));
  for (QORCkeUnitFrame* term : inertia) term->SetVisibleTextWidth(22);

  general->SetCell({0, 0, 1, 1, Stretched});
  gravity->SetCell({0, 1, 1, 1, Stretched});
  matrix->SetCell({1, 0, 1, 2, Stretched});
}

void QORMechanicalMassPage::SetPropertyValue(const QORListValQORBaseUnknown_var& parts) {
  propertyTrace("QORMechanicalMassPage::SetPropertyValue");
  auto* path = parts.Size() ? dynamic_cast<QORPathElement*>(parts[1]->GetImpl()) : nullptr;
  QORIPrtPart_var part = QORMMUIPathAnalyse(path).GetLeaf();
  QORIMechanicalPartProperties_var properties = part ? part->GetPartProperties() : nullptr;

  double densityValue = 0, volumeValue = 0, massValue = 0, area = 0;
  QORRawColldouble gravity, terms;
  if (properties) {
    features::Journal::Pause pause;  // the part keeps what was computed, but people only looked at it
    properties->ComputeProperties(densityValue, volumeValue, massValue, area, gravity, terms);
  }
  if (!gravity.Size()) gravity.Append({0, 0, 0});
  if (!terms.Size()) terms.Append({0, 0, 0, 0, 0, 0, 0, 0, 0});

  density->Set(Magnitude("DENSITY"), densityValue);
  volume->Set(Magnitude("VOLUME"), volumeValue);
  mass->Set(Magnitude("MASS"), massValue);
  surface->Set(Magnitude("AREA"), area);
  constexpr double shortest = 1e-12;  // what is less comes from rounding
  for (int i = 0; i < 3; ++i)
    centre[i]->Set(Magnitude("LENGTH"), std::abs(gravity[i + 1]) < shortest ? 0 : gravity[i + 1]);
  double largest = 0;
  for (int i = 1; i <= 9; ++i) largest = std::max(largest, std::abs(terms[i]));
  for (int i = 0; i < 9; ++i) {
    bool isRounding = std::abs(terms[i + 1]) < 1e-12 * largest;
    inertia[i]->Set(Magnitude("INERTIAMOMENT"), isRounding ? 0 : terms[i + 1] * densityValue);
  }
}

void QORMechanicalMassPage::CommitModification(const QORListValQORBaseUnknown_var&) {
  propertyTrace("QORMechanicalMassPage::CommitModification");
}
