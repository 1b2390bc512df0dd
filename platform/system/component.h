#pragma once
// The component model: objects answer interfaces, and any library can add an answer to the objects of another one.
//
// An interface is a class of pure operations with an identifier of its own. The last text names its framework.
//
//   class QORIWeight : public QORBaseUnknown {
//     QOR_INTERFACE(QORIWeight, QORBaseUnknown, "5d0f5e0a-6c1b-4b7e-9a37-2f1c8e4d7b60", "Shop")
//     virtual double Weight() = 0;  // in kilograms
//   };
//   QOR_HANDLE(QORIWeight)
//
// An extension answers it for a late type. That is the name of what an object is, "Prism" of a pad, known only while
// the program runs: pads need no class of their own, and their library never hears of weights.
//
//   class PadWeight : public qor::Answers<qor::Object, QORIWeight> {
//     QOR_CLASS(PadWeight, QORBaseUnknown)
//     double Weight() override { return 7850 * VolumeOf(GetImpl()); }  // GetImpl is the pad
//   };
//   QOR_REGISTER(PadWeight, DataExtension, "Shop", "Prism")
//   QOR_ANSWERS(PadWeight, QORIWeight)
//
// Whoever holds an object asks it by making a handle. This finds the extension, after loading its library if need be,
// and makes it at the first question. Objects belong to one thread, and their handles with them.
//
//   double WeightOf(const QORBaseUnknown_var& object) {
//     QORIWeight_var weight = object;
//     return weight ? weight->Weight() : 0;
//   }
//
// The folder component/ has the rest. Read it in this order:
//   identifiers.h    results of calls, identifiers of interfaces
//   classes.h        what is known of classes and late types, and how to ask for it
//   objects.h        the root of all interfaces and the root of all classes; who answers a query
//   answers.h        how a class inherits the interfaces that it answers
//   handles.h        references to objects
//   registration.h   the macros of the example
#include "system/component/answers.h"
#include "system/component/classes.h"
#include "system/component/handles.h"
#include "system/component/identifiers.h"
#include "system/component/objects.h"
#include "system/component/registration.h"
