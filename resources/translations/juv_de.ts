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
    <name>AbstractWarpGridOptionsWidget</name>
    <message>
        <source>Sticky border</source>
        <translation>Rand fixieren</translation>
    </message>
    <message>
        <source>Propagation</source>
        <translation>Ausbreitung</translation>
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
    <name>BrowserBar</name>
    <message>
        <source>Shooting date</source>
        <translation>Aufnahmedatum</translation>
    </message>
    <message>
        <source>Modification date</source>
        <translation>Änderungsdatum</translation>
    </message>
    <message>
        <source>Alphabetical order</source>
        <translation>Alphabetisch</translation>
    </message>
    <message>
        <source>File type</source>
        <translation>Dateityp</translation>
    </message>
    <message>
        <source>Ascending</source>
        <translation>Aufsteigend</translation>
    </message>
    <message>
        <source>Descending</source>
        <translation>Absteigend</translation>
    </message>
    <message>
        <source>Thumbnail size</source>
        <translation>Vorschaugröße</translation>
    </message>
    <message>
        <source>Sort by</source>
        <translation>Sortieren nach</translation>
    </message>
</context>
<context>
    <name>BrowserPage</name>
    <message>
        <source>Image
browser</source>
        <translation>Bild-
browser</translation>
    </message>
    <message>
        <source>Recent
images</source>
        <translation>Letzte
Bilder</translation>
    </message>
    <message>
        <source>Open new image</source>
        <translation>Neues Bild öffnen</translation>
    </message>
    <message>
        <source>Open folder</source>
        <translation>Ordner öffnen</translation>
    </message>
    <message>
        <source>Some pictures in this folder can&apos;t be shown, because their names aren&apos;t UTF-8. Please rename them in the file manager.</source>
        <translation>Einige Bilder in diesem Ordner können nicht angezeigt werden, weil ihre Namen nicht in UTF-8 vorliegen. Bitte benennen Sie sie im Dateimanager um.</translation>
    </message>
    <message>
        <source>You have no image history yet</source>
        <translation>Sie haben noch keine Bilder geöffnet</translation>
    </message>
    <message>
        <source>No image found in current directory</source>
        <translation>In diesem Ordner sind keine Bilder</translation>
    </message>
    <message>
        <source>The selected image could not be found. Please check that the file was not moved and that the disk is connected.</source>
        <translation>Das gewählte Bild wurde nicht gefunden. Bitte prüfen Sie, ob die Datei verschoben wurde und ob der Datenträger angeschlossen ist.</translation>
    </message>
    <message>
        <source>Return to image browser</source>
        <translation>Zurück zum Bildbrowser</translation>
    </message>
    <message>
        <source>Return to recent images</source>
        <translation>Zurück zu den letzten Bildern</translation>
    </message>
    <message>
        <source>No path defined</source>
        <translation>Kein Ordner gewählt</translation>
    </message>
    <message>
        <source>The selected folder could not be found. Please check that the folder was not moved and that the disk is connected.</source>
        <translation>Der gewählte Ordner wurde nicht gefunden. Bitte prüfen Sie, ob er verschoben wurde und ob der Datenträger angeschlossen ist.</translation>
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
    <name>CAnamorphosisCorrection</name>
    <message>
        <source>VOLUME SKEW</source>
        <translation>VOLUMENVERZERRUNG</translation>
    </message>
</context>
<context>
    <name>CAnamorphosisSettings</name>
    <message>
        <source>Horizontal/Vertical</source>
        <translation>Horizontal/Vertikal</translation>
    </message>
    <message>
        <source>Diagonal</source>
        <translation>Diagonal</translation>
    </message>
    <message>
        <source>Horizontal intensity</source>
        <translation>Horizontale Intensität</translation>
    </message>
    <message>
        <source>Vertical intensity</source>
        <translation>Vertikale Intensität</translation>
    </message>
    <message>
        <source>Intensity</source>
        <translation>Intensität</translation>
    </message>
    <message>
        <source>EXIF data present in this image did not allow for a fully automated correction. Please use the &quot;Intensity&quot; slider to more accurately recover the proportions of the image.</source>
        <translation>Die EXIF-Daten dieses Bildes erlauben keine vollautomatische Korrektur. Bitte stellen Sie die Proportionen des Bildes mit dem Regler „Intensität“ genauer ein.</translation>
    </message>
    <message>
        <source>OK</source>
        <translation>OK</translation>
    </message>
</context>
<context>
    <name>CApplication</name>
    <message>
        <source>Sorry but this application doesn&apos;t support opening multiply images</source>
        <translation>Es kann nur ein Bild auf einmal geöffnet werden</translation>
    </message>
</context>
<context>
    <name>CBackgroundSaverProgressWidget</name>
    <message>
        <source>Save File As</source>
        <translation>Speichern unter</translation>
    </message>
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
    <name>CBaseCorrectionToolPane</name>
    <message>
        <source>Reset</source>
        <translation>Zurücksetzen</translation>
    </message>
    <message>
        <source>Apply</source>
        <translation>Anwenden</translation>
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
        <translation>Das gelöschte Calibrum-Modul kann nicht wiederhergestellt werden.</translation>
    </message>
</context>
<context>
    <name>CCafDialog</name>
    <message>
        <source>Open original image</source>
        <translation>Originalbild öffnen</translation>
    </message>
    <message>
        <source>Images</source>
        <translation>Bilder</translation>
    </message>
    <message>
        <source>File does not contain any valid EXIF data</source>
        <translation>Die Datei enthält keine gültigen EXIF-Daten</translation>
    </message>
    <message>
        <source>OK</source>
        <translation>OK</translation>
    </message>
    <message>
        <source>Choose the module that fits your lens:</source>
        <translation>Wählen Sie das Modul, das zu Ihrem Objektiv passt:</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>Abbrechen</translation>
    </message>
    <message>
        <source>The module is being downloaded...</source>
        <translation>Das Modul wird heruntergeladen …</translation>
    </message>
    <message>
        <source>The module could not be downloaded. Please, try again later.</source>
        <translation>Das Modul konnte nicht heruntergeladen werden. Bitte versuchen Sie es später noch einmal.</translation>
    </message>
</context>
<context>
    <name>CCheckForUpdateManager</name>
    <message>
        <source>No service for updates is set.</source>
        <translation>Es ist kein Dienst für Updates eingerichtet.</translation>
    </message>
    <message>
        <source>The service for updates can&apos;t be reached.</source>
        <translation>Der Dienst für Updates ist nicht erreichbar.</translation>
    </message>
    <message>
        <source>The answer of the service for updates can&apos;t be read.</source>
        <translation>Die Antwort des Dienstes für Updates ist nicht lesbar.</translation>
    </message>
    <message>
        <source>You have the newest version.</source>
        <translation>Sie haben die neueste Version.</translation>
    </message>
    <message>
        <source>Version %1 is available. Do you want to read about it?</source>
        <translation>Version %1 ist erschienen. Möchten Sie mehr darüber lesen?</translation>
    </message>
</context>
<context>
    <name>CCropCorrection</name>
    <message>
        <source>Crop</source>
        <translation>Zuschneiden</translation>
    </message>
</context>
<context>
    <name>CCropSettings</name>
    <message>
        <source>Auto</source>
        <translation>Auto</translation>
    </message>
    <message>
        <source>Crop (C)</source>
        <translation>Zuschneiden (C)</translation>
    </message>
    <message>
        <source>Aspect Ratio</source>
        <translation>Seitenverhältnis</translation>
    </message>
    <message>
        <source>Constrain to image</source>
        <translation>Auf das Bild beschränken</translation>
    </message>
    <message>
        <source>Unconstrained</source>
        <translation>Beliebig</translation>
    </message>
    <message>
        <source>Preserve</source>
        <translation>Beibehalten</translation>
    </message>
    <message>
        <source>Automatic mode is only available for Perspective and Horizon tool</source>
        <translation>Der automatische Modus steht nur für die Werkzeuge Perspektive und Horizont zur Verfügung</translation>
    </message>
</context>
<context>
    <name>CCropToolPane</name>
    <message>
        <source>Show grid</source>
        <translation>Raster zeigen</translation>
    </message>
    <message>
        <source>Mask opacity</source>
        <translation>Deckkraft der Maske</translation>
    </message>
</context>
<context>
    <name>CDistortionCorrection</name>
    <message>
        <source>DISTORTION</source>
        <translation>VERZEICHNUNG</translation>
    </message>
</context>
<context>
    <name>CDistortionSettings</name>
    <message>
        <source>The calibration module can&apos;t be deleted, because no copy can be kept to bring it back.</source>
        <translation>Das Calibrum-Modul kann nicht gelöscht werden, weil sich keine Kopie zum Wiederherstellen anlegen lässt.</translation>
    </message>
    <message>
        <source>The automated distortion correction needs information from the original image file before it can be applied.</source>
        <translation>Die automatische Verzeichnungskorrektur braucht Angaben aus der Originaldatei des Bildes, bevor sie angewendet werden kann.</translation>
    </message>
    <message>
        <source>Open original image</source>
        <translation>Originalbild öffnen</translation>
    </message>
    <message>
        <source>No Calibrum module is available to correct this image.</source>
        <translation>Für die Korrektur dieses Bildes ist kein Calibrum-Modul verfügbar.</translation>
    </message>
    <message>
        <source>OK</source>
        <translation>OK</translation>
    </message>
    <message>
        <source>Several possible Calibrum Modules are available to correct Distortion on this image.</source>
        <translation>Für die Verzeichnungskorrektur dieses Bildes kommen mehrere Calibrum-Module in Frage.</translation>
    </message>
    <message>
        <source>Choose module</source>
        <translation>Modul wählen</translation>
    </message>
    <message>
        <source>A Calibrum Module must be downloaded for this image.</source>
        <translation>Für dieses Bild muss ein Calibrum-Modul heruntergeladen werden.</translation>
    </message>
    <message>
        <source>Download module</source>
        <translation>Modul herunterladen</translation>
    </message>
    <message>
        <source>Auto</source>
        <translation>Auto</translation>
    </message>
    <message>
        <source>Automatic with Calibrum Module</source>
        <translation>Automatisch mit Calibrum-Modul</translation>
    </message>
    <message>
        <source>Manual</source>
        <translation>Manuell</translation>
    </message>
    <message>
        <source>Intensity</source>
        <translation>Intensität</translation>
    </message>
    <message>
        <source>Barrel</source>
        <translation>Tonne</translation>
    </message>
    <message>
        <source>Pincushion</source>
        <translation>Kissen</translation>
    </message>
    <message>
        <source>FishEye</source>
        <translation>Fischauge</translation>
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
        <source>there&apos;s not enough memory. Please close other programs and try again.</source>
        <translation>Es ist nicht genug Speicher frei. Bitte schließen Sie andere Programme und versuchen Sie es noch einmal.</translation>
    </message>
    <message>
        <source>another program has changed the input image.</source>
        <translation>Ein anderes Programm hat das Ausgangsbild geändert.</translation>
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
    <message>
        <source>Save again</source>
        <translation>Erneut speichern</translation>
    </message>
    <message>
        <source>Save as...</source>
        <translation>Speichern unter …</translation>
    </message>
</context>
<context>
    <name>CFileDataModel</name>
    <message>
        <source>Invalid file format</source>
        <translation>Ungültiges Dateiformat</translation>
    </message>
    <message>
        <source>A file with the same name already exists in this folder</source>
        <translation>In diesem Ordner gibt es bereits eine Datei mit diesem Namen</translation>
    </message>
    <message>
        <source>This file cannot currently be modified</source>
        <translation>Diese Datei kann zurzeit nicht geändert werden</translation>
    </message>
</context>
<context>
    <name>CFolderPathCtrl</name>
    <message>
        <source>The selected folder could not be found. Please check that the folder was not moved and that the disk is connected.</source>
        <translation>Der gewählte Ordner wurde nicht gefunden. Bitte prüfen Sie, ob er verschoben wurde und ob der Datenträger angeschlossen ist.</translation>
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
    <name>CHorizonCorrection</name>
    <message>
        <source>HORIZON</source>
        <translation>HORIZONT</translation>
    </message>
</context>
<context>
    <name>CHorizonSettings</name>
    <message>
        <source>The horizon of this image could not be automatically corrected.</source>
        <translation>Der Horizont dieses Bildes konnte nicht automatisch korrigiert werden.</translation>
    </message>
    <message>
        <source>Auto</source>
        <translation>Auto</translation>
    </message>
    <message>
        <source>Horizontal level</source>
        <translation>Waagerecht ausrichten</translation>
    </message>
    <message>
        <source>Vertical level</source>
        <translation>Senkrecht ausrichten</translation>
    </message>
    <message>
        <source>Rotation</source>
        <translation>Drehung</translation>
    </message>
</context>
<context>
    <name>CJuvImageWrapper</name>
    <message>
        <source>This image cannot be processed since it was taken with a camera that is not supported by this version of %1.</source>
        <translation>Dieses Bild kann nicht bearbeitet werden, da diese Version von %1 die Kamera nicht unterstützt, mit der es aufgenommen wurde.</translation>
    </message>
    <message>
        <source>There is not enough memory for this picture. Please close other programs and try again.</source>
        <translation>Für dieses Bild ist nicht genug Speicher frei. Bitte schließen Sie andere Programme und versuchen Sie es noch einmal.</translation>
    </message>
    <message>
        <source>This image is too small. Each side must have at least %1 pixels.</source>
        <translation>Dieses Bild ist zu klein. Jede Seite muss mindestens %1 Pixel lang sein.</translation>
    </message>
</context>
<context>
    <name>CKeystoningCorrection</name>
    <message>
        <source>PERSPECTIVE</source>
        <translation>PERSPEKTIVE</translation>
    </message>
</context>
<context>
    <name>CKeystoningSettings</name>
    <message>
        <source>The perspective of this image could not be automatically corrected.</source>
        <translation>Die Perspektive dieses Bildes konnte nicht automatisch korrigiert werden.</translation>
    </message>
    <message>
        <source>Auto</source>
        <translation>Auto</translation>
    </message>
    <message>
        <source>Force vertical parallel</source>
        <translation>Senkrechte parallel ausrichten</translation>
    </message>
    <message>
        <source>Force horizontal parallel</source>
        <translation>Waagerechte parallel ausrichten</translation>
    </message>
    <message>
        <source>Force Rectangle</source>
        <translation>Rechteck ausrichten</translation>
    </message>
    <message>
        <source>8 points</source>
        <translation>8 Punkte</translation>
    </message>
    <message>
        <source>Auto correct</source>
        <translation>Autom. Korrektur</translation>
    </message>
    <message>
        <source>Verticals &amp; Horizontals</source>
        <translation>Senkrechte &amp; Waagerechte</translation>
    </message>
    <message>
        <source>Verticals only</source>
        <translation>Nur Senkrechte</translation>
    </message>
    <message>
        <source>Horizontals only</source>
        <translation>Nur Waagerechte</translation>
    </message>
    <message>
        <source>Intensity</source>
        <translation>Intensität</translation>
    </message>
    <message>
        <source>Up / Down</source>
        <translation>Oben / Unten</translation>
    </message>
    <message>
        <source>Left / Right</source>
        <translation>Links / Rechts</translation>
    </message>
    <message>
        <source>Horizontal / Vertical Ratio</source>
        <translation>Seitenverhältnis</translation>
    </message>
    <message>
        <source>EXIF data present in this image did not allow for a fully automated correction. Please use the &quot;Ratio&quot; slider to more accurately recover the proportions of the image.</source>
        <translation>Die EXIF-Daten dieses Bildes ließen keine vollautomatische Korrektur zu. Stellen Sie die Proportionen mit dem Regler „Seitenverhältnis“ genauer ein.</translation>
    </message>
    <message>
        <source>OK</source>
        <translation>OK</translation>
    </message>
</context>
<context>
    <name>CKeystoningToolPane</name>
    <message>
        <source>Automatic preview</source>
        <translation>Automatische Vorschau</translation>
    </message>
    <message>
        <source>Vertical lines</source>
        <translation>Senkrechte Linien</translation>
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
    <name>CMainWindow</name>
    <message>
        <source>Sorry but this application doesn&apos;t support opening multiply images</source>
        <translation>Es kann nur ein Bild auf einmal geöffnet werden</translation>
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
    <message>
        <source>Overwrite</source>
        <translation>Überschreiben</translation>
    </message>
    <message>
        <source>Save a copy</source>
        <translation>Kopie speichern</translation>
    </message>
    <message>
        <source>Delete the copy</source>
        <translation>Kopie löschen</translation>
    </message>
    <message>
        <source>Put back</source>
        <translation>Zurücklegen</translation>
    </message>
    <message>
        <source>Later</source>
        <translation>Später</translation>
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
        <translation>Waagerechte Hilfslinie anlegen</translation>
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
    <name>CThumbnailsView</name>
    <message>
        <source>Open</source>
        <translation>Öffnen</translation>
    </message>
    <message>
        <source>Rename</source>
        <translation>Umbenennen</translation>
    </message>
    <message>
        <source>Delete</source>
        <translation>Löschen</translation>
    </message>
    <message>
        <source>Display in Explorer</source>
        <translation>Im Dateimanager anzeigen</translation>
    </message>
    <message>
        <source>Do you really want to move &quot;%1&quot; to the trash?</source>
        <translation>Möchten Sie „%1“ wirklich in den Papierkorb verschieben?</translation>
    </message>
    <message>
        <source>Trash not found.</source>
        <translation>Es wurde kein Papierkorb gefunden.</translation>
    </message>
    <message>
        <source>File could not be moved to the trash.</source>
        <translation>Die Datei konnte nicht in den Papierkorb verschoben werden.</translation>
    </message>
</context>
<context>
    <name>CTiltShiftCorrection</name>
    <message>
        <source>MINIATURE EFFECT</source>
        <translation>MINIATUREFFEKT</translation>
    </message>
</context>
<context>
    <name>CTiltShiftSettings</name>
    <message>
        <source>Miniature effect</source>
        <translation>Miniatureffekt</translation>
    </message>
    <message>
        <source>Blur shape</source>
        <translation>Form der Unschärfe</translation>
    </message>
    <message>
        <source>Symmetric position</source>
        <translation>Lage symmetrisch</translation>
    </message>
    <message>
        <source>Symmetric blur</source>
        <translation>Unschärfe symmetrisch</translation>
    </message>
    <message>
        <source>Circular</source>
        <translation>Kreis</translation>
    </message>
    <message>
        <source>Circular soft</source>
        <translation>Kreis, weich</translation>
    </message>
    <message>
        <source>Circular sharp</source>
        <translation>Kreis, scharf</translation>
    </message>
    <message>
        <source>6 Blades</source>
        <translation>6 Lamellen</translation>
    </message>
    <message>
        <source>8 Blades</source>
        <translation>8 Lamellen</translation>
    </message>
    <message>
        <source>9 Blades</source>
        <translation>9 Lamellen</translation>
    </message>
</context>
<context>
    <name>CWarpCorrection</name>
    <message>
        <source>ReShape</source>
        <translation>ReShape</translation>
    </message>
    <message>
        <source>Image can not be processed with current parameters</source>
        <translation>Mit diesen Einstellungen kann das Bild nicht bearbeitet werden</translation>
    </message>
    <message>
        <source>Modifying the grid density will reset all points to their initial state.&lt;br /&gt;Do You want to proceed?</source>
        <translation>Mit einer anderen Rasterdichte kehren alle Punkte an ihren Ausgangsort zurück.&lt;br /&gt;Möchten Sie fortfahren?</translation>
    </message>
</context>
<context>
    <name>CWarpSettings</name>
    <message>
        <source>Grid</source>
        <translation>Raster</translation>
    </message>
    <message>
        <source>Custom</source>
        <translation>Eigenes</translation>
    </message>
    <message>
        <source>Rows &amp; Columns</source>
        <translation>Zeilen und Spalten</translation>
    </message>
    <message>
        <source>Rows</source>
        <translation>Zeilen</translation>
    </message>
    <message>
        <source>Columns</source>
        <translation>Spalten</translation>
    </message>
    <message>
        <source>Link</source>
        <translation>Verknüpfen</translation>
    </message>
    <message>
        <source>Unlink</source>
        <translation>Trennen</translation>
    </message>
    <message>
        <source>Subdivide</source>
        <translation>Verfeinern</translation>
    </message>
    <message>
        <source>Merge</source>
        <translation>Vergröbern</translation>
    </message>
</context>
<context>
    <name>CWarpToolPane</name>
    <message>
        <source>Grid Color</source>
        <translation>Rasterfarbe</translation>
    </message>
    <message>
        <source>Mode</source>
        <translation>Modus</translation>
    </message>
    <message>
        <source>Free Transform</source>
        <translation>Frei verformen</translation>
    </message>
    <message>
        <source>Perspective</source>
        <translation>Perspektive</translation>
    </message>
    <message>
        <source>Volume Deformation</source>
        <translation>Volumenverzerrung</translation>
    </message>
    <message>
        <source>Show settings</source>
        <translation>Einstellungen zeigen</translation>
    </message>
</context>
<context>
    <name>CrashPostDialog</name>
    <message>
        <source>Juv Orthane has ended unexpectedly</source>
        <translation>Juv Orthane wurde unerwartet beendet</translation>
    </message>
    <message>
        <source>We are sorry. A report helps us to find the cause. It holds these files, and nothing else:</source>
        <translation>Das tut uns leid. Ein Bericht hilft uns, die Ursache zu finden. Er enthält diese Dateien und sonst nichts:</translation>
    </message>
    <message>
        <source>Contents of the report</source>
        <translation>Inhalt des Berichts</translation>
    </message>
    <message>
        <source>What were you doing when it happened?</source>
        <translation>Was haben Sie gerade getan?</translation>
    </message>
    <message>
        <source>E-mail address, if we may ask you about it:</source>
        <translation>E-Mail-Adresse, falls wir nachfragen dürfen:</translation>
    </message>
    <message>
        <source>Don&apos;t send</source>
        <translation>Nicht senden</translation>
    </message>
    <message>
        <source>Your user identifier: %1</source>
        <translation>Ihre Benutzerkennung: %1</translation>
    </message>
    <message>
        <source>Send</source>
        <translation>Senden</translation>
    </message>
    <message>
        <source>Keep as a file</source>
        <translation>Als Datei behalten</translation>
    </message>
    <message>
        <source>Close</source>
        <translation>Schließen</translation>
    </message>
    <message>
        <source>The report could not be written.</source>
        <translation>Der Bericht konnte nicht geschrieben werden.</translation>
    </message>
    <message>
        <source>Sending...</source>
        <translation>Wird gesendet …</translation>
    </message>
    <message>
        <source>The report could not be sent. It is kept in %1</source>
        <translation>Der Bericht konnte nicht gesendet werden. Er liegt in %1</translation>
    </message>
</context>
<context>
    <name>CustomFileSystemModel</name>
    <message>
        <source>File system</source>
        <translation>Dateisystem</translation>
    </message>
</context>
<context>
    <name>DirTreeView</name>
    <message>
        <source>Open in Explorer WIN</source>
        <translation>Im Dateimanager öffnen</translation>
    </message>
    <message>
        <source>CreateFolderPH</source>
        <translation>Ordner erstellen</translation>
    </message>
    <message>
        <source>RenameFolderPH</source>
        <translation>Ordner umbenennen</translation>
    </message>
    <message>
        <source>New folder</source>
        <translation>Neuer Ordner</translation>
    </message>
</context>
<context>
    <name>DistortionOutsideWidget</name>
    <message>
        <source>Delete current Calibrum Module</source>
        <translation>Aktuelles Calibrum-Modul löschen</translation>
    </message>
</context>
<context>
    <name>EditorPanels</name>
    <message>
        <source>&amp;Hide Controls</source>
        <translation>Regler &amp;ausblenden</translation>
    </message>
    <message>
        <source>&amp;Show Controls</source>
        <translation>Regler &amp;einblenden</translation>
    </message>
    <message>
        <source>Reset all</source>
        <translation>Alles zurücksetzen</translation>
    </message>
    <message>
        <source>Reset all tools</source>
        <translation>Alle Werkzeuge zurücksetzen</translation>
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
    <message>
        <source>Image files</source>
        <translation>Bilddateien</translation>
    </message>
</context>
<context>
    <name>FileSaveDialog</name>
    <message>
        <source>JPEG quality:</source>
        <translation>JPEG-Qualität:</translation>
    </message>
    <message>
        <source>TIFF quality:</source>
        <translation>TIFF-Qualität:</translation>
    </message>
    <message>
        <source>converted and compressed</source>
        <translation>8 Bit, komprimiert</translation>
    </message>
    <message>
        <source>converted</source>
        <translation>8 Bit</translation>
    </message>
    <message>
        <source>normal</source>
        <translation>unverändert</translation>
    </message>
    <message>
        <source>Ok</source>
        <translation>OK</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>Abbrechen</translation>
    </message>
</context>
<context>
    <name>ForeignNames</name>
    <message>
        <source>“%1” can&apos;t be opened, because its name or that of its folder isn&apos;t UTF-8. Please rename it in the file manager.</source>
        <translation>„%1“ kann nicht geöffnet werden, weil der Name der Datei oder ihres Ordners nicht in UTF-8 vorliegt. Bitte benennen Sie sie im Dateimanager um.</translation>
    </message>
</context>
<context>
    <name>HelpMenu</name>
    <message>
        <source>Make Crash</source>
        <translation>Absturz auslösen</translation>
    </message>
    <message>
        <source>Crash image saver</source>
        <translation>Speicherprogramm abstürzen lassen</translation>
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
    <name>LineToolPane</name>
    <message>
        <source>Line Color</source>
        <translation>Linienfarbe</translation>
    </message>
    <message>
        <source>Preview</source>
        <translation>Vorschau</translation>
    </message>
</context>
<context>
    <name>LoadingLabel</name>
    <message>
        <source>Loading: %1 % (Esc cancels)</source>
        <translation>Wird geladen: %1 % (Esc bricht ab)</translation>
    </message>
</context>
<context>
    <name>MainWindow</name>
    <message>
        <source>Open folder</source>
        <translation>Ordner öffnen</translation>
    </message>
    <message>
        <source>Preferences</source>
        <translation>Einstellungen</translation>
    </message>
    <message>
        <source>Online user guide</source>
        <translation>Online-Handbuch</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>Abbrechen</translation>
    </message>
    <message>
        <source>Save</source>
        <translation>Speichern</translation>
    </message>
    <message>
        <source>F&amp;ile</source>
        <translation>&amp;Datei</translation>
    </message>
    <message>
        <source>&amp;Edit</source>
        <translation>&amp;Bearbeiten</translation>
    </message>
    <message>
        <source>&amp;Display</source>
        <translation>&amp;Ansicht</translation>
    </message>
    <message>
        <source>He&amp;lp</source>
        <translation>&amp;Hilfe</translation>
    </message>
    <message>
        <source>Tools</source>
        <translation>Werkzeuge</translation>
    </message>
    <message>
        <source>&amp;About</source>
        <translation>&amp;Über</translation>
    </message>
    <message>
        <source>&amp;Corvane</source>
        <translation>&amp;Corvane</translation>
    </message>
    <message>
        <source>&amp;Open...</source>
        <translation>Ö&amp;ffnen …</translation>
    </message>
    <message>
        <source>&amp;Save</source>
        <translation>&amp;Speichern</translation>
    </message>
    <message>
        <source>Save &amp;As...</source>
        <translation>Speichern &amp;unter …</translation>
    </message>
    <message>
        <source>&amp;Preferences</source>
        <translation>&amp;Einstellungen</translation>
    </message>
    <message>
        <source>&amp;Full Screen</source>
        <translation>&amp;Vollbild</translation>
    </message>
    <message>
        <source>&amp;Hide Controls</source>
        <translation>Regler &amp;ausblenden</translation>
    </message>
    <message>
        <source>Hide controls</source>
        <translation>Regler ausblenden</translation>
    </message>
    <message>
        <source>Clear all guides</source>
        <translation>Alle Hilfslinien löschen</translation>
    </message>
    <message>
        <source>&amp;Online user guide</source>
        <translation>&amp;Online-Handbuch</translation>
    </message>
    <message>
        <source>&amp;Getting started...</source>
        <translation>&amp;Erste Schritte …</translation>
    </message>
    <message>
        <source>&amp;Check for updates...</source>
        <translation>&amp;Nach Updates suchen …</translation>
    </message>
    <message>
        <source>&amp;Visit web site</source>
        <translation>&amp;Website besuchen</translation>
    </message>
    <message>
        <source>&amp;Exit</source>
        <translation>&amp;Beenden</translation>
    </message>
    <message>
        <source>Crop</source>
        <translation>Zuschneiden</translation>
    </message>
    <message>
        <source>Undo</source>
        <translation>Rückgängig</translation>
    </message>
    <message>
        <source>Redo</source>
        <translation>Wiederholen</translation>
    </message>
    <message>
        <source>Close</source>
        <translation>Schließen</translation>
    </message>
    <message>
        <source>Browse...</source>
        <translation>Browser …</translation>
    </message>
    <message>
        <source>Recent images</source>
        <translation>Letzte Bilder</translation>
    </message>
    <message>
        <source>Open folder...</source>
        <translation>Ordner öffnen …</translation>
    </message>
    <message>
        <source>Open recent folder</source>
        <translation>Letzte Ordner</translation>
    </message>
    <message>
        <source>Compare</source>
        <translation>Vergleichen</translation>
    </message>
    <message>
        <source>Compare with the original image</source>
        <translation>Mit dem Original vergleichen</translation>
    </message>
    <message>
        <source>Side by side</source>
        <translation>Nebeneinander</translation>
    </message>
    <message>
        <source>Display corrected and initial image side by side</source>
        <translation>Korrigiertes und ursprüngliches Bild nebeneinander zeigen</translation>
    </message>
    <message>
        <source>Previous image</source>
        <translation>Voriges Bild</translation>
    </message>
    <message>
        <source>Next image</source>
        <translation>Nächstes Bild</translation>
    </message>
    <message>
        <source>Fit</source>
        <translation>Einpassen</translation>
    </message>
    <message>
        <source>Fit to screen</source>
        <translation>Ganzes Bild zeigen</translation>
    </message>
    <message>
        <source>1:1</source>
        <translation>1:1</translation>
    </message>
    <message>
        <source>Zoom to 100 %</source>
        <translation>In Originalgröße zeigen (100 %)</translation>
    </message>
    <message>
        <source>MirrorH</source>
        <translation>Horizontal spiegeln</translation>
    </message>
    <message>
        <source>Flip image horizontally</source>
        <translation>Bild horizontal spiegeln</translation>
    </message>
    <message>
        <source>MirrorV</source>
        <translation>Vertikal spiegeln</translation>
    </message>
    <message>
        <source>Flip image vertically</source>
        <translation>Bild vertikal spiegeln</translation>
    </message>
    <message>
        <source>Rotate left</source>
        <translation>Nach links drehen</translation>
    </message>
    <message>
        <source>Rotate right</source>
        <translation>Nach rechts drehen</translation>
    </message>
    <message>
        <source>Grid</source>
        <translation>Raster</translation>
    </message>
    <message>
        <source>Show Grid overlay</source>
        <translation>Raster einblenden</translation>
    </message>
    <message>
        <source>Show guides</source>
        <translation>Hilfslinien einblenden</translation>
    </message>
    <message>
        <source>Show/hide guides</source>
        <translation>Hilfslinien ein- und ausblenden</translation>
    </message>
    <message>
        <source>Guides toolbar (show/hide)</source>
        <translation>Hilfslinien setzen</translation>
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
    <name>OnboardingDialog</name>
    <message>
        <source>Corvane</source>
        <translation>Corvane</translation>
    </message>
    <message>
        <source>Show on startup:</source>
        <translation>Beim Start zeigen:</translation>
    </message>
    <message>
        <source>Every time</source>
        <translation>Jedes Mal</translation>
    </message>
    <message>
        <source>Once a week</source>
        <translation>Einmal pro Woche</translation>
    </message>
    <message>
        <source>For updates only</source>
        <translation>Nur nach Updates</translation>
    </message>
    <message>
        <source>Never</source>
        <translation>Nie</translation>
    </message>
    <message>
        <source>Close</source>
        <translation>Schließen</translation>
    </message>
</context>
<context>
    <name>PictureOpening</name>
    <message>
        <source>Sorry, file could not be opened</source>
        <translation>Die Datei konnte leider nicht geöffnet werden</translation>
    </message>
    <message>
        <source>Open Image</source>
        <translation>Bild öffnen</translation>
    </message>
    <message>
        <source>Sorry, but this file type is not supported. Please, try again.</source>
        <translation>Dieser Dateityp wird leider nicht unterstützt. Bitte wählen Sie eine andere Datei.</translation>
    </message>
    <message>
        <source>The picture has been modified. Do you want to save changes?</source>
        <translation>Das Bild wurde geändert. Möchten Sie die Änderungen speichern?</translation>
    </message>
    <message>
        <source>Image can not be processed with current parameters</source>
        <translation>Mit diesen Einstellungen kann das Bild nicht bearbeitet werden</translation>
    </message>
    <message>
        <source>Perspective correction cannot be applied from current anchor points location</source>
        <translation>Mit dieser Lage der Ankerpunkte lässt sich die Perspektive nicht korrigieren</translation>
    </message>
    <message>
        <source>%1 cannot find the EXIF data it needs in this file. It is probably not the original image file.</source>
        <translation>%1 findet in dieser Datei nicht die nötigen EXIF-Daten. Vermutlich ist sie nicht das Original aus der Kamera.</translation>
    </message>
</context>
<context>
    <name>PicturePage</name>
    <message>
        <source>Hide Grid overlay</source>
        <translation>Raster ausblenden</translation>
    </message>
    <message>
        <source>Show Grid overlay</source>
        <translation>Raster einblenden</translation>
    </message>
</context>
<context>
    <name>PictureSaving</name>
    <message>
        <source>The picture could not be saved.</source>
        <translation>Das Bild konnte nicht gespeichert werden.</translation>
    </message>
    <message>
        <source>Your image is not saved yet.</source>
        <translation>Ihr Bild ist noch nicht gespeichert.</translation>
    </message>
    <message>
        <source>Waiting for the folder “%1”.</source>
        <translation>Warten auf den Ordner „%1“.</translation>
    </message>
    <message>
        <source>Some of your images are not saved yet.</source>
        <translation>Einige Ihrer Bilder sind noch nicht gespeichert.</translation>
    </message>
    <message>
        <source>Do you want to quit anyway?</source>
        <translation>Möchten Sie trotzdem beenden?</translation>
    </message>
    <message>
        <source>Save File As</source>
        <translation>Speichern unter</translation>
    </message>
    <message>
        <source>Photoshop has been crashed. Would you like to save image to the file?</source>
        <translation>Photoshop ist abgestürzt. Möchten Sie das Bild in einer Datei speichern?</translation>
    </message>
    <message>
        <source>Writing “%1” was interrupted, and the file may be damaged now. A copy of the whole picture is here:</source>
        <translation>Das Schreiben von „%1“ wurde unterbrochen, die Datei ist vielleicht beschädigt. Eine Kopie des ganzen Bildes liegt hier:</translation>
    </message>
    <message>
        <source>The picture is too large for a JPEG file, which can&apos;t have more than 65,500 pixels on a side. Please save it as TIFF.</source>
        <translation>Das Bild ist zu groß für eine JPEG-Datei, die höchstens 65.500 Pixel breit und hoch sein kann. Bitte speichern Sie es als TIFF.</translation>
    </message>
    <message>
        <source>Another program has changed “%1” since you opened it. Those changes would be lost.</source>
        <translation>Ein anderes Programm hat „%1“ geändert, seit Sie das Bild geöffnet haben. Diese Änderungen gingen verloren.</translation>
    </message>
    <message>
        <source>“%1” holds more than the picture that you see: other pages, layers or a film. They would be lost.</source>
        <translation>„%1“ enthält mehr als das Bild, das Sie sehen: weitere Seiten, Ebenen oder einen Film. Sie gingen verloren.</translation>
    </message>
    <message>
        <source>“%1” has printing colors (CMYK). They would become screen colors (RGB).</source>
        <translation>„%1“ hat Druckfarben (CMYK). Daraus würden Bildschirmfarben (RGB).</translation>
    </message>
    <message>
        <source>“%1” has transparent parts. They would become opaque.</source>
        <translation>„%1“ hat durchsichtige Stellen. Sie würden undurchsichtig.</translation>
    </message>
</context>
<context>
    <name>QAbstractFileIconProvider</name>
    <message>
        <source>Folder</source>
        <translation>Ordner</translation>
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
        <source>Sorry, but type of these files are not supported. Please, try again.</source>
        <translation>Diese Dateitypen werden leider nicht unterstützt. Bitte wählen Sie andere Dateien.</translation>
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
        <translation>Waagerechte Hilfslinie</translation>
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
    <name>WarpAnamorphosisOptions</name>
    <message>
        <source>Volume Deformation</source>
        <translation>Volumenverzerrung</translation>
    </message>
    <message>
        <source>Diagonal</source>
        <translation>Diagonal</translation>
    </message>
    <message>
        <source>Horizontal / Vertical</source>
        <translation>Horizontal / Vertikal</translation>
    </message>
    <message>
        <source>Horizontal</source>
        <translation>Horizontal</translation>
    </message>
    <message>
        <source>Vertical</source>
        <translation>Vertikal</translation>
    </message>
</context>
<context>
    <name>WarpFreeTransformOptions</name>
    <message>
        <source>Rotate</source>
        <translation>Drehen</translation>
    </message>
    <message>
        <source>Scale</source>
        <translation>Skalieren</translation>
    </message>
    <message>
        <source>Move</source>
        <translation>Verschieben</translation>
    </message>
</context>
<context>
    <name>WarpPerspectiveOptions</name>
    <message>
        <source>Invalid configuration</source>
        <translation>Ungültige Anordnung</translation>
    </message>
    <message>
        <source>Force parallel</source>
        <translation>Parallel ausrichten</translation>
    </message>
    <message>
        <source>8 points</source>
        <translation>8 Punkte</translation>
    </message>
    <message>
        <source>Horizon</source>
        <translation>Horizont</translation>
    </message>
    <message>
        <source>Draw 2 lines</source>
        <translation>Zeichnen Sie 2 Linien</translation>
    </message>
    <message>
        <source>Draw 4 lines</source>
        <translation>Zeichnen Sie 4 Linien</translation>
    </message>
    <message>
        <source>Draw a line</source>
        <translation>Zeichnen Sie eine Linie</translation>
    </message>
    <message>
        <source>Reset</source>
        <translation>Zurücksetzen</translation>
    </message>
    <message>
        <source>Apply</source>
        <translation>Anwenden</translation>
    </message>
</context>
<context>
    <name>WindowAppearance</name>
    <message>
        <source>&amp;Standard Display</source>
        <translation>&amp;Normale Ansicht</translation>
    </message>
    <message>
        <source>&amp;Full Screen</source>
        <translation>&amp;Vollbild</translation>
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
<context>
    <name>preferences</name>
    <message>
        <source>About </source>
        <translation>Über </translation>
    </message>
    <message>
        <source>Save</source>
        <translation>Speichern</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>Abbrechen</translation>
    </message>
</context>
<context>
    <name>preferencesDlg</name>
    <message>
        <source>Preferences</source>
        <translation>Einstellungen</translation>
    </message>
    <message>
        <source>Close</source>
        <translation>Schließen</translation>
    </message>
    <message>
        <source>Language:</source>
        <translation>Sprache:</translation>
    </message>
    <message>
        <source>Background color</source>
        <translation>Hintergrund</translation>
    </message>
    <message>
        <source>Overlay grid size</source>
        <translation>Rastergröße</translation>
    </message>
    <message>
        <source>Display image size / Unit</source>
        <translation>Bildgröße anzeigen</translation>
    </message>
    <message>
        <source>&lt;html&gt;&lt;head/&gt;&lt;body&gt;&lt;p&gt;Automatically check for updates every 24h &amp;nbsp;&amp;nbsp;&lt;a href=&quot;check&quot;&gt;Check now&lt;/a&gt;&lt;/p&gt;&lt;/body&gt;&lt;/html&gt;</source>
        <translation>&lt;html&gt;&lt;head/&gt;&lt;body&gt;&lt;p&gt;Täglich nach Updates suchen &amp;nbsp;&amp;nbsp;&lt;a href=&quot;check&quot;&gt;Jetzt suchen&lt;/a&gt;&lt;/p&gt;&lt;/body&gt;&lt;/html&gt;</translation>
    </message>
    <message>
        <source>Send crash reports</source>
        <translation>Absturzberichte senden</translation>
    </message>
    <message>
        <source>Automatically check for updates</source>
        <translation>Automatisch nach Updates suchen</translation>
    </message>
</context>
</TS>
