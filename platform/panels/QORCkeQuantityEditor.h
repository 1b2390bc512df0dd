#pragma once
// A number with a unit. The number is in metres, radians and kilograms; the text shows it in the unit for people. A
// bare number that is typed has that unit, "12mm" and "0.5in" say their own. Bounds and step are in the unit of the
// number.
#include "knowledge/QORICkeMagnitude.h"
#include "panels/QORDlgSpinner.h"

class QORCkeQuantityEditor : public QORDlgSpinner {
 public:
  // Without a magnitude it takes bare numbers.
  QORCkeQuantityEditor(QORDialog* parent, const QORString& name, const QORICkeMagnitude_var& magnitude,
                       unsigned long style = 0);
  void Set(const QORICkeMagnitude_var& magnitude, double value);

  const QORICkeMagnitude_var& GetMagnitude() const { return magnitude; }

  void SetPrecision(int digits);  // all digits together; 9 at first

 protected:
  std::optional<double> Read(const QORUnicodeString& entry) const override;
  QORUnicodeString Write(double number) const override;
  int CountCharacters(
      const QORUnicodeString& entry) const override;  // of the number: a unit without its end is another

 private:
  QORICkeMagnitude_var magnitude;
  int precision = 9;
};
