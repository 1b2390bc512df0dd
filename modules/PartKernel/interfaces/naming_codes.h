#pragma once

// How the topology of a copied result is named.

enum QORMfStoreProcReportNamingType : int { Standard, NamingWithLocation, KeepNaming };
