#pragma once

/// The names of the engine's parameters, and the words that some of them hold as values.
namespace Juv::Names {

#define NAME(constant, text) inline constexpr char constant[] = text;
#include "parameternames.inc"
#undef NAME

} // namespace Juv::Names
