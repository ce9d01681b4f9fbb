#pragma once

class CCorrectionModuleHost;
class PicturePage;

/// Gives the host all corrections that the program offers, and connects those that work together.
void addAllCorrectionModules(CCorrectionModuleHost &host, const PicturePage &page);
