#pragma once

// Kinds and qualities of attributes. Their values are stored in documents.
enum TCKind : int {
  tk_double = 7,
  tk_boolean = 8,
  tk_octet = 10,
  tk_string = 18,
  tk_specobject = 23,  // refers to a feature
  tk_external = 24,    // refers to an object of another document
  tk_list = 25,        // its declaration also names the kind of the elements
  tk_component = 26,   // holds a feature, whose father is the owner
  tk_pointer = 27,     // an address: lives in memory only, is never saved, copied or brought back by undo
  tk_integer = 28,
};

// What an attribute is for the update of its owner.
enum QORAttrInOut : int { sp_NEUTRAL = 0, sp_IN = 1, sp_OUT = 2 };
