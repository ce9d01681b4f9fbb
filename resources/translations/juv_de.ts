<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="de">
<context>
    <name>ARModel</name>
    <message>
        <source>Add Custom...</source>
        <translation>Eigenes hinzufügen …</translation>
    </message>
</context>
<context>
    <name>ARWidget</name>
    <message>
        <source>Enter ratio (W/H)</source>
        <translation>Verhältnis eingeben (B/H)</translation>
    </message>
</context>
<context>
    <name>BackgroundProgressWidget</name>
    <message>
        <source>Cancel</source>
        <translation>Abbrechen</translation>
    </message>
</context>
<context>
    <name>CAboutDlg</name>
    <message>
        <source>Version</source>
        <translation>Version</translation>
    </message>
    <message>
        <source>Build</source>
        <translation>Build</translation>
    </message>
    <message>
        <source>64 bit</source>
        <translation>64 Bit</translation>
    </message>
    <message>
        <source>© Juv Labs. All rights reserved.</source>
        <translation>© Juv Labs. Alle Rechte vorbehalten.</translation>
    </message>
</context>
<context>
    <name>CBackgroundSaverProgressWidget</name>
    <message>
        <source>Saving %1 of %2</source>
        <translation>%1 von %2 wird gespeichert</translation>
    </message>
    <message>
        <source>Show %1 error</source>
        <translation>%1 Fehler anzeigen</translation>
    </message>
    <message>
        <source>Show %1 errors</source>
        <translation>%1 Fehler anzeigen</translation>
    </message>
    <message>
        <source>Canceled</source>
        <translation>Abgebrochen</translation>
    </message>
    <message>
        <source>Done</source>
        <translation>Fertig</translation>
    </message>
</context>
<context>
    <name>CBaseApplication</name>
    <message>
        <source>Cannot find resource package for blur shapes at %1.
Please, reinstall the application.</source>
        <translation>Die Unschärfeformen wurden unter %1 nicht gefunden.
Bitte installieren Sie das Programm neu.</translation>
    </message>
</context>
<context>
    <name>CBaseGraphicsView</name>
    <message>
        <source>Before</source>
        <translation>Vorher</translation>
    </message>
    <message>
        <source>After</source>
        <translation>Nachher</translation>
    </message>
</context>
<context>
    <name>CCafDeleteUndoCommand</name>
    <message>
        <source>The deleted calibration module can&apos;t be restored.</source>
        <translation>Das gelöschte Kalibriermodul kann nicht wiederhergestellt werden.</translation>
    </message>
</context>
<context>
    <name>CErrorDialog</name>
    <message>
        <source>the input image could not be found.</source>
        <translation>Das Ausgangsbild wurde nicht gefunden.</translation>
    </message>
    <message>
        <source>a file with the same name already exists in the destination folder.</source>
        <translation>Im Zielordner gibt es schon eine Datei mit diesem Namen.</translation>
    </message>
    <message>
        <source>there&apos;s no more space on the destination drive.</source>
        <translation>Auf dem Ziellaufwerk ist kein Platz mehr.</translation>
    </message>
    <message>
        <source>the destination folder is write protected.</source>
        <translation>Der Zielordner ist schreibgeschützt.</translation>
    </message>
    <message>
        <source>the destination folder couldn&apos;t be found.</source>
        <translation>Der Zielordner wurde nicht gefunden.</translation>
    </message>
    <message>
        <source>the operation was canceled.</source>
        <translation>Der Vorgang wurde abgebrochen.</translation>
    </message>
    <message>
        <source>a processing error occurred.</source>
        <translation>Bei der Verarbeitung ist ein Fehler aufgetreten.</translation>
    </message>
    <message>
        <source>1 image couldn&apos;t be saved as </source>
        <translation>1 Bild konnte nicht gespeichert werden: </translation>
    </message>
    <message>
        <source>%1 images couldn&apos;t be saved as </source>
        <translation>%1 Bilder konnten nicht gespeichert werden: </translation>
    </message>
</context>
<context>
    <name>CFolderPathCtrl</name>
    <message>
        <source>The selected folder could not be found. Please check that the folder was not moved and that the disk is connected.</source>
        <translation>Der gewählte Ordner wurde nicht gefunden. Bitte prüfen Sie, ob er verschoben wurde und ob das Laufwerk angeschlossen ist.</translation>
    </message>
    <message>
        <source>Open</source>
        <translation>Öffnen</translation>
    </message>
    <message>
        <source>Open in file manager</source>
        <translation>Im Dateimanager öffnen</translation>
    </message>
</context>
<context>
    <name>CJuvImageWrapper</name>
    <message>
        <source>This image cannot be processed since it was taken with a camera that is not supported by this version of %1.</source>
        <translation>Dieses Bild kann nicht bearbeitet werden, da diese Version von %1 die Kamera nicht unterstützt, mit der es aufgenommen wurde.</translation>
    </message>
</context>
<context>
    <name>CLanguageManager</name>
    <message>
        <source>language name</source>
        <translation>Deutsch</translation>
    </message>
    <message>
        <source>language number</source>
        <translation>1031</translation>
    </message>
</context>
<context>
    <name>CLoupeGraphicsItem</name>
    <message>
        <source>Press Shift to slow cursor</source>
        <translation>Umschalttaste verlangsamt den Zeiger</translation>
    </message>
</context>
<context>
    <name>CMessageBox</name>
    <message>
        <source>OK</source>
        <translation>OK</translation>
    </message>
    <message>
        <source>Close</source>
        <translation>Schließen</translation>
    </message>
    <message>
        <source>Yes</source>
        <translation>Ja</translation>
    </message>
    <message>
        <source>No</source>
        <translation>Nein</translation>
    </message>
    <message>
        <source>Remember my choice</source>
        <translation>Auswahl merken</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>Abbrechen</translation>
    </message>
    <message>
        <source>Don&apos;t save</source>
        <translation>Nicht speichern</translation>
    </message>
    <message>
        <source>Save</source>
        <translation>Speichern</translation>
    </message>
    <message>
        <source>Rotate</source>
        <translation>Drehen</translation>
    </message>
    <message>
        <source>Don&apos;t quit</source>
        <translation>Nicht beenden</translation>
    </message>
    <message>
        <source>Quit without saving</source>
        <translation>Ohne Speichern beenden</translation>
    </message>
</context>
<context>
    <name>CNativeDialogs</name>
    <message>
        <source>Select Folder</source>
        <translation>Ordner auswählen</translation>
    </message>
    <message>
        <source>Image Files</source>
        <translation>Bilddateien</translation>
    </message>
</context>
<context>
    <name>COutsidePanelWidget</name>
    <message>
        <source>Expand</source>
        <translation>Ausklappen</translation>
    </message>
    <message>
        <source>Collapse</source>
        <translation>Einklappen</translation>
    </message>
</context>
<context>
    <name>CProgressLabel</name>
    <message>
        <source>Processing</source>
        <translation>Wird berechnet</translation>
    </message>
</context>
<context>
    <name>CRemainingTimer</name>
    <message>
        <source>About 1 second remaining</source>
        <translation>Noch etwa 1 Sekunde</translation>
    </message>
    <message>
        <source>About %1 seconds remaining</source>
        <translation>Noch etwa %1 Sekunden</translation>
    </message>
    <message>
        <source>About 1 minute remaining</source>
        <translation>Noch etwa 1 Minute</translation>
    </message>
    <message>
        <source>About %1 minutes remaining</source>
        <translation>Noch etwa %1 Minuten</translation>
    </message>
    <message>
        <source>Less than %1 hours remaining</source>
        <translation>Noch weniger als %1 Stunden</translation>
    </message>
    <message>
        <source>About 1 hour remaining</source>
        <translation>Noch etwa 1 Stunde</translation>
    </message>
    <message>
        <source>About %1 hours remaining</source>
        <translation>Noch etwa %1 Stunden</translation>
    </message>
</context>
<context>
    <name>CRulerTool</name>
    <message>
        <source>Create vertical guide</source>
        <translation>Senkrechte Hilfslinie anlegen</translation>
    </message>
    <message>
        <source>Create horizontal guide</source>
        <translation>Waagrechte Hilfslinie anlegen</translation>
    </message>
    <message>
        <source>Hide guides</source>
        <translation>Hilfslinien ausblenden</translation>
    </message>
    <message>
        <source>Show guides</source>
        <translation>Hilfslinien einblenden</translation>
    </message>
</context>
<context>
    <name>ErrorDialog</name>
    <message>
        <source>Close</source>
        <translation>Schließen</translation>
    </message>
    <message>
        <source>What went wrong?</source>
        <translation>Was ist passiert?</translation>
    </message>
</context>
<context>
    <name>FileDialogUtils</name>
    <message>
        <source>%1 Image files</source>
        <translation>%1-Bilddateien</translation>
    </message>
</context>
<context>
    <name>HostWarningDlg</name>
    <message>
        <source>Open original image</source>
        <translation>Originalbild öffnen</translation>
    </message>
    <message>
        <source>Your image cannot be modified.</source>
        <translation>Das Bild kann mit Juv Orthane 5 nicht verändert werden.</translation>
    </message>
    <message>
        <source>Why cannot I save with this host application?</source>
        <translation>Warum kann ich die Änderungen in diesem Programm nicht speichern?</translation>
    </message>
    <message>
        <source>Unfortunately this plugin cannot be used as a plugin for this host application.</source>
        <translation>Juv Orthane 5 kann in diesem Programm leider nicht als Plug-in verwendet werden. Es ändert die Abmessungen der Bilder, was dieses Programm nicht zulässt.
Sie können Juv Orthane 5 trotzdem ausprobieren, Ihre Änderungen aber nicht speichern.
Juv Orthane 5 lässt sich auch als eigenständiges Programm verwenden.</translation>
    </message>
    <message>
        <source>Quit</source>
        <translation>Beenden</translation>
    </message>
    <message>
        <source>Try</source>
        <translation>Ausprobieren</translation>
    </message>
</context>
<context>
    <name>NumberLineEdit</name>
    <message>
        <source>Allowed values are from %1 to %2</source>
        <translation>Zulässige Werte: %1 bis %2</translation>
    </message>
</context>
<context>
    <name>QFileDialog</name>
    <message>
        <source>%1 already exists.
Do you want to replace it?</source>
        <translation>%1 existiert bereits.
Soll die Datei ersetzt werden?</translation>
    </message>
</context>
<context>
    <name>QObject</name>
    <message>
        <source>Sorry, but this file type is not supported. Please, try again.</source>
        <translation>Dieser Dateityp wird leider nicht unterstützt. Bitte versuchen Sie es mit einer anderen Datei.</translation>
    </message>
    <message>
        <source>Error</source>
        <translation>Fehler</translation>
    </message>
    <message>
        <source>Windows small space message on drive %1</source>
        <translation>Juv Orthane 5 kann nicht gestartet werden, da auf dem Datenträger %1 zu wenig Speicherplatz frei ist.
Bitte löschen Sie nicht benötigte Dateien und versuchen Sie es erneut.</translation>
    </message>
    <message>
        <source>Out of memory. Program will be closed.</source>
        <translation>Juv Orthane 5 muss beendet werden, da nicht genügend Arbeitsspeicher verfügbar ist.
Bitte schließen Sie andere Programme und starten Sie Juv Orthane 5 erneut.</translation>
    </message>
    <message>
        <source>%1 has run out of memory. The application may now become unstable. Please close %2 and Photoshop, quit all other programs running, and try again.</source>
        <translation>%1 hat keinen freien Arbeitsspeicher mehr und kann nun instabil werden. Bitte schließen Sie %2 und Photoshop, beenden Sie alle anderen Programme und versuchen Sie es erneut.</translation>
    </message>
    <message>
        <source>Unhandled exception. Program will be closed.</source>
        <translation>Juv Orthane 5 muss wegen eines unerwarteten Fehlers beendet werden.</translation>
    </message>
    <message>
        <source>px</source>
        <translation>px</translation>
    </message>
    <message>
        <source>in</source>
        <translation>Zoll</translation>
    </message>
    <message>
        <source>cm</source>
        <translation>cm</translation>
    </message>
    <message>
        <source>mm</source>
        <translation>mm</translation>
    </message>
    <message>
        <source>MB</source>
        <translation>MB</translation>
    </message>
    <message>
        <source>KB</source>
        <translation>KB</translation>
    </message>
    <message>
        <source>B</source>
        <translation>B</translation>
    </message>
</context>
<context>
    <name>RulerToolbar</name>
    <message>
        <source>Line color</source>
        <translation>Linienfarbe</translation>
    </message>
    <message>
        <source>Vertical level</source>
        <translation>Senkrechte Hilfslinie</translation>
    </message>
    <message>
        <source>Horizontal level</source>
        <translation>Waagrechte Hilfslinie</translation>
    </message>
    <message>
        <source>Apply</source>
        <translation>Anwenden</translation>
    </message>
    <message>
        <source>Reset</source>
        <translation>Zurücksetzen</translation>
    </message>
</context>
<context>
    <name>aboutDlg</name>
    <message>
        <source>About %1</source>
        <translation>Über %1</translation>
    </message>
    <message>
        <source>Straight lines, true shapes</source>
        <translation>Gerade Linien, wahre Formen</translation>
    </message>
</context>
<context>
    <name>baseUIPanelWidget</name>
    <message>
        <source>Reset correction</source>
        <translation>Korrektur zurücksetzen</translation>
    </message>
</context>
</TS>
