#pragma once

#include <QStringList>

class QApplication;

namespace JUV_NAMESPACE {

/// Joins the style sheets that can be read, applies them, and returns their names.
QStringList setAppStyleSheet(const QStringList &fileNames, QApplication *application);
/// Applies the sheets of the suite after a main one, ":/qss/custom.qss" when it is empty.
/// Without `fromResources` they come from the source tree, to try changes in the running program.
void setPredefinedAppStyleSheet(const QString &mainSheet, QApplication *application,
                                bool fromResources);

/// Gives all windows the icon of the suite.
bool loadAppLogoIcon();
void loadFonts();
/// Uses the dark variant of the desktop's icons, where there is one. Those for light windows may be
/// nearly black.
void preferDarkIcons();

/// All that a program with windows needs to look as the suite does, in the user's language, and to
/// be read by screen readers. The settings must be known.
void setUpAppearance(QApplication *application);

} // namespace JUV_NAMESPACE
