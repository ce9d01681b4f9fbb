#pragma once

#include "framework/value.h"
#include "imagecategory.h"

namespace CeUtils {

/// Returns a copy of a dictionary, changed for one kind of picture.
using DictionaryHook = Juv::Dictionary (*)(const Juv::Dictionary &, ImageCategory, ProcessingFlags);

/// Every dictionary passes the first before it is rendered, and the second where it is compared
/// with others or stored. Null leaves dictionaries as they are.
void installDictionaryHooks(DictionaryHook preprocessor, DictionaryHook compactor);
Juv::Dictionary preprocessDictionary(const Juv::Dictionary &input, ImageCategory category,
                                     ProcessingFlags flags);
Juv::Dictionary compactDictionary(const Juv::Dictionary &input, ImageCategory category,
                                  ProcessingFlags flags);

} // namespace CeUtils

namespace OTCEUtils {

/// Adds what the engine needs beside the user's corrections. Calling it twice is the same as once.
Juv::Dictionary prepareEngineDictionary(const Juv::Dictionary &input, ImageCategory category,
                                        ProcessingFlags flags);
/// Leaves what the user changed, and nothing that `prepareEngineDictionary` or a rendering added.
Juv::Dictionary compactPreset(const Juv::Dictionary &input, ImageCategory category,
                              ProcessingFlags flags);

} // namespace OTCEUtils
