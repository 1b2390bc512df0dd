#pragma once
// Magnitudes, types and functions of the knowledge language, one dictionary for the whole process.
#include "knowledge/QORICkeParm.h"

QOR_DECLARE(QORICkeParmFactory)

// Computes a function: its arguments, and the parameter that takes the result.
using QORCkeEvaluator = void (*)(const QORListValQORICkeParm_var& arguments, const QORICkeParm_var& result);

struct QORCkeArgument {
  QORUnicodeString name;
  QORICkeType_var type;
  int mode;
};

enum QORCkeCategory { QORCKE_SF_NONE, QORCKE_SF_MEASURES };

struct QORCkeFunction;
// Tells whether a function may be called with arguments of these types (an empty type: a bare number).
using QORCkeCheck = bool (*)(const QORCkeFunction& function, const QORListVal<QORICkeType_var>& arguments);
bool QORCkeStandardCheckMagnitude(const QORCkeFunction& function, const QORListVal<QORICkeType_var>& arguments);

struct QORCkeFunction {
  QORUnicodeString name;
  QORICkeType_var result;
  QORCkeEvaluator evaluator;
  QORCkeCheck check;
  int count;  // results
  QORListVal<QORCkeArgument> arguments;
  QORCkeCategory category = QORCKE_SF_NONE;
  QORCke::Boolean repeats = QORCke::False;  // the last argument may be given many times
};

extern const int QORCkeDictionaryVersion;  // libraries add themselves only when it is set

class QORParmDictionary {
 public:
  static QORICkeMagnitude_var FindMagnitude(const QORUnicodeString& name);  // in any case of letters; empty: unknown
  static QORICkeType_var LengthType();
  static QORICkeType_var AngleType();

  static QORICkeType_var CreateType(const QORUnicodeString& name, const QORICkeType_var& superType,
                                    const QORUnicodeString& userName);
  static QORICkeType_var FindType(const QORUnicodeString& name);  // empty: unknown

  // The function stays in the dictionary: complete it through the reference.
  static QORCkeFunction& CreateFunction(const QORUnicodeString& name, const QORICkeType_var& result,
                                        QORCkeEvaluator evaluator, QORCkeCheck check, int count);
  static QORCkeArgument CreateArg(const QORUnicodeString& name, const QORICkeType_var& type, int mode);
  static const QORCkeFunction* FindFunction(const QORUnicodeString& name);

  // Parameters below the publisher, fathers first; deep: of all levels.
  static QORListValQORICkeParm_var VisibleParms(const QORIParmPublisher_var& publisher, bool deep);

  // Makes parameters that live as long as their handles: neither stored nor undone. Their late type is
  // "VolatileLiteral": an extension meant for every parameter names it beside "Literal".
  static QORICkeParmFactory_var GetVolatileFactory();
};
