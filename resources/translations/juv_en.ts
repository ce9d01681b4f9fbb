<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
    <name>ARModel</name>
    <message>
        <source>Add Custom...</source>
        <translation>Add custom...</translation>
    </message>
</context>
<context>
    <name>BrowserPage</name>
    <message>
        <source>No image found in current directory</source>
        <translation>No image found in this folder</translation>
    </message>
</context>
<context>
    <name>CApplication</name>
    <message>
        <source>Sorry but this application doesn&apos;t support opening multiply images</source>
        <translation>Sorry, but this application doesn&apos;t support opening multiple images</translation>
    </message>
</context>
<context>
    <name>CBaseApplication</name>
    <message>
        <source>Cannot find resource package for blur shapes at %1.
Please, reinstall the application.</source>
        <translation>Cannot find the resource package for blur shapes at %1.
Please reinstall the application.</translation>
    </message>
</context>
<context>
    <name>CCafDeleteUndoCommand</name>
    <message>
        <source>The deleted calibration module can&apos;t be restored.</source>
        <translation>The deleted Calibrum module can&apos;t be restored.</translation>
    </message>
</context>
<context>
    <name>CCafDialog</name>
    <message>
        <source>The module could not be downloaded. Please, try again later.</source>
        <translation>The module could not be downloaded. Please try again later.</translation>
    </message>
</context>
<context>
    <name>CCropSettings</name>
    <message>
        <source>Aspect Ratio</source>
        <translation>Aspect ratio</translation>
    </message>
    <message>
        <source>Automatic mode is only available for Perspective and Horizon tool</source>
        <translation>Automatic mode is only available for the Perspective and Horizon tools</translation>
    </message>
</context>
<context>
    <name>CDistortionSettings</name>
    <message>
        <source>The calibration module can&apos;t be deleted, because no copy can be kept to bring it back.</source>
        <translation>The Calibrum module can&apos;t be deleted, because no copy can be kept to bring it back.</translation>
    </message>
    <message>
        <source>Several possible Calibrum Modules are available to correct Distortion on this image.</source>
        <translation>Several Calibrum modules are available to correct the distortion of this image.</translation>
    </message>
    <message>
        <source>A Calibrum Module must be downloaded for this image.</source>
        <translation>A Calibrum module must be downloaded for this image.</translation>
    </message>
    <message>
        <source>Automatic with Calibrum Module</source>
        <translation>Automatic with Calibrum module</translation>
    </message>
    <message>
        <source>FishEye</source>
        <translation>Fisheye</translation>
    </message>
</context>
<context>
    <name>CErrorDialog</name>
    <message>
        <source>1 image couldn&apos;t be saved as </source>
        <translation>1 image couldn&apos;t be saved because </translation>
    </message>
    <message>
        <source>%1 images couldn&apos;t be saved as </source>
        <translation>%1 images couldn&apos;t be saved because </translation>
    </message>
</context>
<context>
    <name>CKeystoningSettings</name>
    <message>
        <source>Force vertical parallel</source>
        <translation>Force verticals parallel</translation>
    </message>
    <message>
        <source>Force horizontal parallel</source>
        <translation>Force horizontals parallel</translation>
    </message>
    <message>
        <source>Force Rectangle</source>
        <translation>Force rectangle</translation>
    </message>
    <message>
        <source>Verticals &amp; Horizontals</source>
        <translation>Verticals &amp; horizontals</translation>
    </message>
    <message>
        <source>Up / Down</source>
        <translation>Up / down</translation>
    </message>
    <message>
        <source>Left / Right</source>
        <translation>Left / right</translation>
    </message>
    <message>
        <source>Horizontal / Vertical Ratio</source>
        <translation>Horizontal / vertical ratio</translation>
    </message>
    <message>
        <source>EXIF data present in this image did not allow for a fully automated correction. Please use the &quot;Ratio&quot; slider to more accurately recover the proportions of the image.</source>
        <translation>EXIF data present in this image did not allow for a fully automated correction. Please use the &quot;Horizontal / vertical ratio&quot; slider to more accurately recover the proportions of the image.</translation>
    </message>
</context>
<context>
    <name>CLanguageManager</name>
    <message>
        <source>language name</source>
        <translation>English</translation>
    </message>
    <message>
        <source>language number</source>
        <translation>1033</translation>
    </message>
</context>
<context>
    <name>CMainWindow</name>
    <message>
        <source>Sorry but this application doesn&apos;t support opening multiply images</source>
        <translation>Sorry, but this application doesn&apos;t support opening multiple images</translation>
    </message>
</context>
<context>
    <name>CMessageBox</name>
    <message>
        <source>Don&apos;t quit</source>
        <translation>Don’t quit</translation>
    </message>
</context>
<context>
    <name>CNativeDialogs</name>
    <message>
        <source>Image Files</source>
        <translation>Image files</translation>
    </message>
</context>
<context>
    <name>CThumbnailsView</name>
    <message>
        <source>Display in Explorer</source>
        <translation>Show in file manager</translation>
    </message>
</context>
<context>
    <name>CTiltShiftSettings</name>
    <message>
        <source>6 Blades</source>
        <translation>6 blades</translation>
    </message>
    <message>
        <source>8 Blades</source>
        <translation>8 blades</translation>
    </message>
    <message>
        <source>9 Blades</source>
        <translation>9 blades</translation>
    </message>
</context>
<context>
    <name>CWarpCorrection</name>
    <message>
        <source>Image can not be processed with current parameters</source>
        <translation>The image cannot be processed with the current parameters</translation>
    </message>
    <message>
        <source>Modifying the grid density will reset all points to their initial state.&lt;br /&gt;Do You want to proceed?</source>
        <translation>Modifying the grid density will reset all points to their initial state.&lt;br /&gt;Do you want to proceed?</translation>
    </message>
</context>
<context>
    <name>CWarpSettings</name>
    <message>
        <source>Rows &amp; Columns</source>
        <translation>Rows &amp; columns</translation>
    </message>
</context>
<context>
    <name>CWarpToolPane</name>
    <message>
        <source>Grid Color</source>
        <translation>Grid color</translation>
    </message>
    <message>
        <source>Free Transform</source>
        <translation>Free transform</translation>
    </message>
    <message>
        <source>Volume Deformation</source>
        <translation>Volume skew</translation>
    </message>
</context>
<context>
    <name>DirTreeView</name>
    <message>
        <source>Open in Explorer WIN</source>
        <translation>Open in file manager</translation>
    </message>
    <message>
        <source>CreateFolderPH</source>
        <translation>Create folder</translation>
    </message>
    <message>
        <source>RenameFolderPH</source>
        <translation>Rename folder</translation>
    </message>
</context>
<context>
    <name>DistortionOutsideWidget</name>
    <message>
        <source>Delete current Calibrum Module</source>
        <translation>Delete current Calibrum module</translation>
    </message>
</context>
<context>
    <name>EditorPanels</name>
    <message>
        <source>&amp;Hide Controls</source>
        <translation>&amp;Hide controls</translation>
    </message>
    <message>
        <source>&amp;Show Controls</source>
        <translation>&amp;Show controls</translation>
    </message>
</context>
<context>
    <name>FileSaveDialog</name>
    <message>
        <source>converted and compressed</source>
        <translation>8 bit, compressed</translation>
    </message>
    <message>
        <source>converted</source>
        <translation>8 bit</translation>
    </message>
    <message>
        <source>normal</source>
        <translation>unchanged</translation>
    </message>
    <message>
        <source>Ok</source>
        <translation>OK</translation>
    </message>
</context>
<context>
    <name>HostWarningDlg</name>
    <message>
        <source>Your image cannot be modified.</source>
        <translation>Your image cannot be modified with Juv Orthane 5.</translation>
    </message>
    <message>
        <source>Why cannot I save with this host application?</source>
        <translation>Why can’t I save my Juv Orthane 5 edits in this host application?</translation>
    </message>
    <message>
        <source>Unfortunately this plugin cannot be used as a plugin for this host application.</source>
        <translation>Unfortunately, Juv Orthane 5 cannot be used as a plugin for this host application. The plugin will change the dimensions of your images, which cannot be done within your current host application. 
You can still try out the software and its features, but you will not be able to save your changes. 
Juv Orthane 5 can also be used as a standalone application.</translation>
    </message>
</context>
<context>
    <name>LineToolPane</name>
    <message>
        <source>Line Color</source>
        <translation>Line color</translation>
    </message>
</context>
<context>
    <name>MainWindow</name>
    <message>
        <source>Save &amp;As...</source>
        <translation>Save &amp;as...</translation>
    </message>
    <message>
        <source>&amp;Full Screen</source>
        <translation>&amp;Full screen</translation>
    </message>
    <message>
        <source>&amp;Hide Controls</source>
        <translation>&amp;Hide controls</translation>
    </message>
    <message>
        <source>&amp;Corvane</source>
        <translation>Co&amp;rvane</translation>
    </message>
    <message>
        <source>Open recent folder</source>
        <translation>Recent folders</translation>
    </message>
    <message>
        <source>Show Grid overlay</source>
        <translation>Show grid overlay</translation>
    </message>
</context>
<context>
    <name>PictureOpening</name>
    <message>
        <source>Sorry, but this file type is not supported. Please, try again.</source>
        <translation>Sorry, but this file type is not supported. Please try another file.</translation>
    </message>
    <message>
        <source>Sorry, file could not be opened</source>
        <translation>Sorry, the file could not be opened</translation>
    </message>
    <message>
        <source>Perspective correction cannot be applied from current anchor points location</source>
        <translation>Perspective correction cannot be applied with the anchor points in their current location</translation>
    </message>
    <message>
        <source>Image can not be processed with current parameters</source>
        <translation>The image cannot be processed with the current parameters</translation>
    </message>
</context>
<context>
    <name>PicturePage</name>
    <message>
        <source>Hide Grid overlay</source>
        <translation>Hide grid overlay</translation>
    </message>
    <message>
        <source>Show Grid overlay</source>
        <translation>Show grid overlay</translation>
    </message>
</context>
<context>
    <name>PictureSaving</name>
    <message>
        <source>Photoshop has been crashed. Would you like to save image to the file?</source>
        <translation>Photoshop has crashed. Would you like to save the image to a file?</translation>
    </message>
</context>
<context>
    <name>QObject</name>
    <message>
        <source>Windows small space message on drive %1</source>
        <translation>Juv Orthane 5 cannot start since there is not enough free space on disk %1.
Please remove unnecessary files from the disk and try again.</translation>
    </message>
    <message>
        <source>Out of memory. Program will be closed.</source>
        <translation>Juv Orthane 5 must close because there is not enough memory available.
Please close some other programs and try to start Juv Orthane 5 again.</translation>
    </message>
    <message>
        <source>Unhandled exception. Program will be closed.</source>
        <translation>Juv Orthane 5 must close because of an unhandled exception.</translation>
    </message>
    <message>
        <source>Sorry, but this file type is not supported. Please, try again.</source>
        <translation>Sorry, but this file type is not supported. Please try another file.</translation>
    </message>
    <message>
        <source>Sorry, but type of these files are not supported. Please, try again.</source>
        <translation>Sorry, but these file types are not supported. Please try other files.</translation>
    </message>
</context>
<context>
    <name>RulerToolbar</name>
    <message>
        <source>Vertical level</source>
        <translation>Vertical guide</translation>
    </message>
    <message>
        <source>Horizontal level</source>
        <translation>Horizontal guide</translation>
    </message>
</context>
<context>
    <name>WarpAnamorphosisOptions</name>
    <message>
        <source>Volume Deformation</source>
        <translation>Volume skew</translation>
    </message>
</context>
<context>
    <name>WindowAppearance</name>
    <message>
        <source>&amp;Standard Display</source>
        <translation>&amp;Standard display</translation>
    </message>
    <message>
        <source>&amp;Full Screen</source>
        <translation>&amp;Full screen</translation>
    </message>
</context>
<context>
    <name>preferencesDlg</name>
    <message>
        <source>Display image size / Unit</source>
        <translation>Display image size</translation>
    </message>
    <message>
        <source>&lt;html&gt;&lt;head/&gt;&lt;body&gt;&lt;p&gt;Automatically check for updates every 24h &amp;nbsp;&amp;nbsp;&lt;a href=&quot;check&quot;&gt;Check now&lt;/a&gt;&lt;/p&gt;&lt;/body&gt;&lt;/html&gt;</source>
        <translation>&lt;html&gt;&lt;head/&gt;&lt;body&gt;&lt;p&gt;Automatically check for updates every 24 hours &amp;nbsp;&amp;nbsp;&lt;a href=&quot;check&quot;&gt;Check now&lt;/a&gt;&lt;/p&gt;&lt;/body&gt;&lt;/html&gt;</translation>
    </message>
</context>
</TS>
