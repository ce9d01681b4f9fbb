#pragma once

class CCorrectionModuleHost;
class PictureViews;

/// Gives the host all corrections that the program offers, and connects those that work together.
void addAllCorrectionModules(CCorrectionModuleHost &host, const PictureViews &views);
