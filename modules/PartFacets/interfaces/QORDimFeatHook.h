#pragma once

// What a dimension provider hands out between Do and Done.

class QORDimFeatHook {};
