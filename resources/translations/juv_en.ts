<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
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
    <name>CMessageBox</name>
    <message>
        <source>Don&apos;t quit</source>
        <translation>Don’t quit</translation>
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
</context>
</TS>
