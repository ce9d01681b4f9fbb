<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="fr">
<context>
    <name>ARModel</name>
    <message>
        <source>Add Custom...</source>
        <translation>Ajouter un format…</translation>
    </message>
</context>
<context>
    <name>ARWidget</name>
    <message>
        <source>Enter ratio (W/H)</source>
        <translation>Saisir un rapport (L/H)</translation>
    </message>
</context>
<context>
    <name>AbstractWarpGridOptionsWidget</name>
    <message>
        <source>Sticky border</source>
        <translation>Bord fixe</translation>
    </message>
    <message>
        <source>Propagation</source>
        <translation>Propagation</translation>
    </message>
</context>
<context>
    <name>BackgroundProgressWidget</name>
    <message>
        <source>Cancel</source>
        <translation>Annuler</translation>
    </message>
</context>
<context>
    <name>BrowserBar</name>
    <message>
        <source>Shooting date</source>
        <translation>Date de prise de vue</translation>
    </message>
    <message>
        <source>Modification date</source>
        <translation>Date de modification</translation>
    </message>
    <message>
        <source>Alphabetical order</source>
        <translation>Ordre alphabétique</translation>
    </message>
    <message>
        <source>File type</source>
        <translation>Type de fichier</translation>
    </message>
    <message>
        <source>Ascending</source>
        <translation>Croissant</translation>
    </message>
    <message>
        <source>Descending</source>
        <translation>Décroissant</translation>
    </message>
    <message>
        <source>Thumbnail size</source>
        <translation>Taille des vignettes</translation>
    </message>
    <message>
        <source>Sort by</source>
        <translation>Trier par</translation>
    </message>
</context>
<context>
    <name>BrowserPage</name>
    <message>
        <source>Image
browser</source>
        <translation>Navigateur
d’images</translation>
    </message>
    <message>
        <source>Recent
images</source>
        <translation>Images
récentes</translation>
    </message>
    <message>
        <source>Open new image</source>
        <translation>Ouvrir une image</translation>
    </message>
    <message>
        <source>Open folder</source>
        <translation>Ouvrir un dossier</translation>
    </message>
    <message>
        <source>Some pictures in this folder can&apos;t be shown, because their names aren&apos;t UTF-8. Please rename them in the file manager.</source>
        <translation>Certaines images de ce dossier ne peuvent pas être affichées, car leurs noms ne sont pas en UTF-8. Veuillez les renommer dans le gestionnaire de fichiers.</translation>
    </message>
    <message>
        <source>You have no image history yet</source>
        <translation>Vous n’avez encore ouvert aucune image</translation>
    </message>
    <message>
        <source>No image found in current directory</source>
        <translation>Aucune image dans ce dossier</translation>
    </message>
    <message>
        <source>The selected image could not be found. Please check that the file was not moved and that the disk is connected.</source>
        <translation>L’image choisie est introuvable. Vérifiez que le fichier n’a pas été déplacé et que le disque est connecté.</translation>
    </message>
    <message>
        <source>Return to image browser</source>
        <translation>Retour au navigateur d’images</translation>
    </message>
    <message>
        <source>Return to recent images</source>
        <translation>Retour aux images récentes</translation>
    </message>
    <message>
        <source>No path defined</source>
        <translation>Aucun chemin défini</translation>
    </message>
    <message>
        <source>The selected folder could not be found. Please check that the folder was not moved and that the disk is connected.</source>
        <translation>Le dossier choisi est introuvable. Vérifiez qu’il n’a pas été déplacé et que le disque est connecté.</translation>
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
        <translation>64 bits</translation>
    </message>
    <message>
        <source>© Juv Labs. All rights reserved.</source>
        <translation>© Juv Labs. Tous droits réservés.</translation>
    </message>
</context>
<context>
    <name>CAnamorphosisCorrection</name>
    <message>
        <source>VOLUME SKEW</source>
        <translation>DÉFORMATION DE VOLUME</translation>
    </message>
</context>
<context>
    <name>CAnamorphosisSettings</name>
    <message>
        <source>Horizontal/Vertical</source>
        <translation>Horizontale/Verticale</translation>
    </message>
    <message>
        <source>Diagonal</source>
        <translation>Diagonale</translation>
    </message>
    <message>
        <source>Horizontal intensity</source>
        <translation>Intensité horizontale</translation>
    </message>
    <message>
        <source>Vertical intensity</source>
        <translation>Intensité verticale</translation>
    </message>
    <message>
        <source>Intensity</source>
        <translation>Intensité</translation>
    </message>
    <message>
        <source>EXIF data present in this image did not allow for a fully automated correction. Please use the &quot;Intensity&quot; slider to more accurately recover the proportions of the image.</source>
        <translation>Les données EXIF de cette image ne permettent pas une correction entièrement automatique. Veuillez utiliser le curseur «&#xa0;Intensité&#xa0;» pour retrouver plus précisément les proportions de l’image.</translation>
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
        <translation>Désolé, il n’est pas possible d’ouvrir plusieurs images à la fois</translation>
    </message>
</context>
<context>
    <name>CBackgroundSaverProgressWidget</name>
    <message>
        <source>Save File As</source>
        <translation>Enregistrer sous</translation>
    </message>
    <message>
        <source>Saving %1 of %2</source>
        <translation>Enregistrement %1 sur %2</translation>
    </message>
    <message>
        <source>Show %1 error</source>
        <translation>Afficher %1 erreur</translation>
    </message>
    <message>
        <source>Show %1 errors</source>
        <translation>Afficher %1 erreurs</translation>
    </message>
    <message>
        <source>Canceled</source>
        <translation>Annulé</translation>
    </message>
    <message>
        <source>Done</source>
        <translation>Terminé</translation>
    </message>
</context>
<context>
    <name>CBaseApplication</name>
    <message>
        <source>Cannot find resource package for blur shapes at %1.
Please, reinstall the application.</source>
        <translation>Les formes de flou sont introuvables dans %1.
Veuillez réinstaller l’application.</translation>
    </message>
</context>
<context>
    <name>CBaseCorrectionToolPane</name>
    <message>
        <source>Reset</source>
        <translation>Réinitialiser</translation>
    </message>
    <message>
        <source>Apply</source>
        <translation>Appliquer</translation>
    </message>
</context>
<context>
    <name>CBaseGraphicsView</name>
    <message>
        <source>Before</source>
        <translation>Avant</translation>
    </message>
    <message>
        <source>After</source>
        <translation>Après</translation>
    </message>
</context>
<context>
    <name>CCafDeleteUndoCommand</name>
    <message>
        <source>The deleted calibration module can&apos;t be restored.</source>
        <translation>Le module Calibrum supprimé ne peut pas être restauré.</translation>
    </message>
</context>
<context>
    <name>CCafDialog</name>
    <message>
        <source>Open original image</source>
        <translation>Ouvrir l’image d’origine</translation>
    </message>
    <message>
        <source>Images</source>
        <translation>Images</translation>
    </message>
    <message>
        <source>File does not contain any valid EXIF data</source>
        <translation>Le fichier ne contient pas de données EXIF valides</translation>
    </message>
    <message>
        <source>OK</source>
        <translation>OK</translation>
    </message>
    <message>
        <source>Choose the module that fits your lens:</source>
        <translation>Choisissez le module qui correspond à votre objectif&#xa0;:</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>Annuler</translation>
    </message>
    <message>
        <source>The module is being downloaded...</source>
        <translation>Téléchargement du module en cours…</translation>
    </message>
    <message>
        <source>The module could not be downloaded. Please, try again later.</source>
        <translation>Le module n’a pas pu être téléchargé. Veuillez réessayer plus tard.</translation>
    </message>
</context>
<context>
    <name>CCheckForUpdateManager</name>
    <message>
        <source>No service for updates is set.</source>
        <translation>Aucun service de mise à jour n’est configuré.</translation>
    </message>
    <message>
        <source>The service for updates can&apos;t be reached.</source>
        <translation>Le service de mise à jour est injoignable.</translation>
    </message>
    <message>
        <source>The answer of the service for updates can&apos;t be read.</source>
        <translation>La réponse du service de mise à jour est illisible.</translation>
    </message>
    <message>
        <source>You have the newest version.</source>
        <translation>Vous avez la version la plus récente.</translation>
    </message>
    <message>
        <source>Version %1 is available. Do you want to read about it?</source>
        <translation>La version %1 est disponible. Voulez-vous en savoir plus&#xa0;?</translation>
    </message>
</context>
<context>
    <name>CCropCorrection</name>
    <message>
        <source>Crop</source>
        <translation>Recadrage</translation>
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
        <translation>Recadrer (C)</translation>
    </message>
    <message>
        <source>Aspect Ratio</source>
        <translation>Proportions</translation>
    </message>
    <message>
        <source>Constrain to image</source>
        <translation>Limiter à l’image</translation>
    </message>
    <message>
        <source>Unconstrained</source>
        <translation>Libres</translation>
    </message>
    <message>
        <source>Preserve</source>
        <translation>Conserver</translation>
    </message>
    <message>
        <source>Automatic mode is only available for Perspective and Horizon tool</source>
        <translation>Le mode automatique n’est disponible que pour les outils Perspective et Horizon</translation>
    </message>
</context>
<context>
    <name>CCropToolPane</name>
    <message>
        <source>Show grid</source>
        <translation>Afficher la grille</translation>
    </message>
    <message>
        <source>Mask opacity</source>
        <translation>Opacité du masque</translation>
    </message>
</context>
<context>
    <name>CDistortionCorrection</name>
    <message>
        <source>DISTORTION</source>
        <translation>DISTORSION</translation>
    </message>
</context>
<context>
    <name>CDistortionSettings</name>
    <message>
        <source>The calibration module can&apos;t be deleted, because no copy can be kept to bring it back.</source>
        <translation>Le module Calibrum ne peut pas être supprimé, car aucune copie ne peut être conservée pour le rétablir.</translation>
    </message>
    <message>
        <source>The automated distortion correction needs information from the original image file before it can be applied.</source>
        <translation>La correction automatique de la distorsion a besoin d’informations du fichier image d’origine pour pouvoir être appliquée.</translation>
    </message>
    <message>
        <source>Open original image</source>
        <translation>Ouvrir l’image d’origine</translation>
    </message>
    <message>
        <source>No Calibrum module is available to correct this image.</source>
        <translation>Aucun module Calibrum n’est disponible pour corriger cette image.</translation>
    </message>
    <message>
        <source>OK</source>
        <translation>OK</translation>
    </message>
    <message>
        <source>Several possible Calibrum Modules are available to correct Distortion on this image.</source>
        <translation>Plusieurs modules Calibrum peuvent corriger la distorsion de cette image.</translation>
    </message>
    <message>
        <source>Choose module</source>
        <translation>Choisir le module</translation>
    </message>
    <message>
        <source>A Calibrum Module must be downloaded for this image.</source>
        <translation>Un module Calibrum doit être téléchargé pour cette image.</translation>
    </message>
    <message>
        <source>Download module</source>
        <translation>Télécharger le module</translation>
    </message>
    <message>
        <source>Auto</source>
        <translation>Auto</translation>
    </message>
    <message>
        <source>Automatic with Calibrum Module</source>
        <translation>Automatique avec un module Calibrum</translation>
    </message>
    <message>
        <source>Manual</source>
        <translation>Manuel</translation>
    </message>
    <message>
        <source>Intensity</source>
        <translation>Intensité</translation>
    </message>
    <message>
        <source>Barrel</source>
        <translation>Barillet</translation>
    </message>
    <message>
        <source>Pincushion</source>
        <translation>Coussinet</translation>
    </message>
    <message>
        <source>FishEye</source>
        <translation>Fisheye</translation>
    </message>
</context>
<context>
    <name>CErrorDialog</name>
    <message>
        <source>the input image could not be found.</source>
        <translation>l’image d’origine est introuvable.</translation>
    </message>
    <message>
        <source>a file with the same name already exists in the destination folder.</source>
        <translation>un fichier du même nom existe déjà dans le dossier de destination.</translation>
    </message>
    <message>
        <source>there&apos;s no more space on the destination drive.</source>
        <translation>il n’y a plus d’espace sur le disque de destination.</translation>
    </message>
    <message>
        <source>the destination folder is write protected.</source>
        <translation>le dossier de destination est protégé en écriture.</translation>
    </message>
    <message>
        <source>the destination folder couldn&apos;t be found.</source>
        <translation>le dossier de destination est introuvable.</translation>
    </message>
    <message>
        <source>there&apos;s not enough memory. Please close other programs and try again.</source>
        <translation>la mémoire disponible ne suffit pas. Veuillez fermer d’autres programmes et réessayer.</translation>
    </message>
    <message>
        <source>another program has changed the input image.</source>
        <translation>un autre programme a modifié l’image d’origine.</translation>
    </message>
    <message>
        <source>the operation was canceled.</source>
        <translation>l’opération a été annulée.</translation>
    </message>
    <message>
        <source>a processing error occurred.</source>
        <translation>une erreur de traitement est survenue.</translation>
    </message>
    <message>
        <source>1 image couldn&apos;t be saved as </source>
        <translation>1 image n’a pas pu être enregistrée&#xa0;: </translation>
    </message>
    <message>
        <source>%1 images couldn&apos;t be saved as </source>
        <translation>%1 images n’ont pas pu être enregistrées&#xa0;: </translation>
    </message>
    <message>
        <source>Save again</source>
        <translation>Réessayer</translation>
    </message>
    <message>
        <source>Save as...</source>
        <translation>Enregistrer sous…</translation>
    </message>
</context>
<context>
    <name>CFileDataModel</name>
    <message>
        <source>Invalid file format</source>
        <translation>Format de fichier non valide</translation>
    </message>
    <message>
        <source>A file with the same name already exists in this folder</source>
        <translation>Un fichier du même nom existe déjà dans ce dossier</translation>
    </message>
    <message>
        <source>This file cannot currently be modified</source>
        <translation>Ce fichier ne peut pas être modifié actuellement</translation>
    </message>
</context>
<context>
    <name>CFolderPathCtrl</name>
    <message>
        <source>The selected folder could not be found. Please check that the folder was not moved and that the disk is connected.</source>
        <translation>Le dossier sélectionné est introuvable. Vérifiez qu’il n’a pas été déplacé et que le disque est connecté.</translation>
    </message>
    <message>
        <source>Open</source>
        <translation>Ouvrir</translation>
    </message>
    <message>
        <source>Open in file manager</source>
        <translation>Ouvrir dans le gestionnaire de fichiers</translation>
    </message>
</context>
<context>
    <name>CHorizonCorrection</name>
    <message>
        <source>HORIZON</source>
        <translation>HORIZON</translation>
    </message>
</context>
<context>
    <name>CHorizonSettings</name>
    <message>
        <source>The horizon of this image could not be automatically corrected.</source>
        <translation>L’horizon de cette image n’a pas pu être corrigé automatiquement.</translation>
    </message>
    <message>
        <source>Auto</source>
        <translation>Auto</translation>
    </message>
    <message>
        <source>Horizontal level</source>
        <translation>Aligner à l’horizontale</translation>
    </message>
    <message>
        <source>Vertical level</source>
        <translation>Aligner à la verticale</translation>
    </message>
    <message>
        <source>Rotation</source>
        <translation>Rotation</translation>
    </message>
</context>
<context>
    <name>CJuvImageWrapper</name>
    <message>
        <source>This image cannot be processed since it was taken with a camera that is not supported by this version of %1.</source>
        <translation>Cette image ne peut pas être traitée, car l’appareil avec lequel elle a été prise n’est pas pris en charge par cette version de %1.</translation>
    </message>
    <message>
        <source>There is not enough memory for this picture. Please close other programs and try again.</source>
        <translation>La mémoire disponible ne suffit pas pour cette image. Veuillez fermer d’autres programmes et réessayer.</translation>
    </message>
    <message>
        <source>This image is too small. Each side must have at least %1 pixels.</source>
        <translation>Cette image est trop petite. Chaque côté doit mesurer au moins %1 pixels.</translation>
    </message>
</context>
<context>
    <name>CKeystoningCorrection</name>
    <message>
        <source>PERSPECTIVE</source>
        <translation>PERSPECTIVE</translation>
    </message>
</context>
<context>
    <name>CKeystoningSettings</name>
    <message>
        <source>The perspective of this image could not be automatically corrected.</source>
        <translation>La perspective de cette image n’a pas pu être corrigée automatiquement.</translation>
    </message>
    <message>
        <source>Auto</source>
        <translation>Auto</translation>
    </message>
    <message>
        <source>Force vertical parallel</source>
        <translation>Forcer les verticales parallèles</translation>
    </message>
    <message>
        <source>Force horizontal parallel</source>
        <translation>Forcer les horizontales parallèles</translation>
    </message>
    <message>
        <source>Force Rectangle</source>
        <translation>Forcer un rectangle</translation>
    </message>
    <message>
        <source>8 points</source>
        <translation>8 points</translation>
    </message>
    <message>
        <source>Auto correct</source>
        <translation>Correction auto</translation>
    </message>
    <message>
        <source>Verticals &amp; Horizontals</source>
        <translation>Verticales et horizontales</translation>
    </message>
    <message>
        <source>Verticals only</source>
        <translation>Verticales seules</translation>
    </message>
    <message>
        <source>Horizontals only</source>
        <translation>Horizontales seules</translation>
    </message>
    <message>
        <source>Intensity</source>
        <translation>Intensité</translation>
    </message>
    <message>
        <source>Up / Down</source>
        <translation>Haut / Bas</translation>
    </message>
    <message>
        <source>Left / Right</source>
        <translation>Gauche / Droite</translation>
    </message>
    <message>
        <source>Horizontal / Vertical Ratio</source>
        <translation>Rapport hor. / vert.</translation>
    </message>
    <message>
        <source>EXIF data present in this image did not allow for a fully automated correction. Please use the &quot;Ratio&quot; slider to more accurately recover the proportions of the image.</source>
        <translation>Les données EXIF de cette image n’ont pas permis une correction entièrement automatique. Utilisez le curseur «&#xa0;Rapport hor. / vert.&#xa0;» pour retrouver plus précisément ses proportions.</translation>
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
        <translation>Aperçu automatique</translation>
    </message>
    <message>
        <source>Vertical lines</source>
        <translation>Lignes verticales</translation>
    </message>
</context>
<context>
    <name>CLanguageManager</name>
    <message>
        <source>language name</source>
        <translation>Français</translation>
    </message>
    <message>
        <source>language number</source>
        <translation>1036</translation>
    </message>
</context>
<context>
    <name>CLoupeGraphicsItem</name>
    <message>
        <source>Press Shift to slow cursor</source>
        <translation>Maj ralentit le pointeur</translation>
    </message>
</context>
<context>
    <name>CMainWindow</name>
    <message>
        <source>Sorry but this application doesn&apos;t support opening multiply images</source>
        <translation>Désolé, une seule image peut être ouverte à la fois</translation>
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
        <translation>Fermer</translation>
    </message>
    <message>
        <source>Yes</source>
        <translation>Oui</translation>
    </message>
    <message>
        <source>No</source>
        <translation>Non</translation>
    </message>
    <message>
        <source>Remember my choice</source>
        <translation>Mémoriser mon choix</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>Annuler</translation>
    </message>
    <message>
        <source>Don&apos;t save</source>
        <translation>Ne pas enregistrer</translation>
    </message>
    <message>
        <source>Save</source>
        <translation>Enregistrer</translation>
    </message>
    <message>
        <source>Rotate</source>
        <translation>Pivoter</translation>
    </message>
    <message>
        <source>Don&apos;t quit</source>
        <translation>Ne pas quitter</translation>
    </message>
    <message>
        <source>Quit without saving</source>
        <translation>Quitter sans enregistrer</translation>
    </message>
    <message>
        <source>Overwrite</source>
        <translation>Remplacer</translation>
    </message>
    <message>
        <source>Save a copy</source>
        <translation>Enregistrer une copie</translation>
    </message>
    <message>
        <source>Delete the copy</source>
        <translation>Supprimer la copie</translation>
    </message>
    <message>
        <source>Put back</source>
        <translation>Remettre en place</translation>
    </message>
    <message>
        <source>Later</source>
        <translation>Plus tard</translation>
    </message>
</context>
<context>
    <name>CNativeDialogs</name>
    <message>
        <source>Select Folder</source>
        <translation>Choisir ce dossier</translation>
    </message>
    <message>
        <source>Image Files</source>
        <translation>Fichiers image</translation>
    </message>
</context>
<context>
    <name>COutsidePanelWidget</name>
    <message>
        <source>Expand</source>
        <translation>Développer</translation>
    </message>
    <message>
        <source>Collapse</source>
        <translation>Réduire</translation>
    </message>
</context>
<context>
    <name>CProgressLabel</name>
    <message>
        <source>Processing</source>
        <translation>Traitement en cours</translation>
    </message>
</context>
<context>
    <name>CRemainingTimer</name>
    <message>
        <source>About 1 second remaining</source>
        <translation>Environ 1 seconde restante</translation>
    </message>
    <message>
        <source>About %1 seconds remaining</source>
        <translation>Environ %1 secondes restantes</translation>
    </message>
    <message>
        <source>About 1 minute remaining</source>
        <translation>Environ 1 minute restante</translation>
    </message>
    <message>
        <source>About %1 minutes remaining</source>
        <translation>Environ %1 minutes restantes</translation>
    </message>
    <message>
        <source>Less than %1 hours remaining</source>
        <translation>Moins de %1 heures restantes</translation>
    </message>
    <message>
        <source>About 1 hour remaining</source>
        <translation>Environ 1 heure restante</translation>
    </message>
    <message>
        <source>About %1 hours remaining</source>
        <translation>Environ %1 heures restantes</translation>
    </message>
</context>
<context>
    <name>CRulerTool</name>
    <message>
        <source>Create vertical guide</source>
        <translation>Créer un repère vertical</translation>
    </message>
    <message>
        <source>Create horizontal guide</source>
        <translation>Créer un repère horizontal</translation>
    </message>
    <message>
        <source>Hide guides</source>
        <translation>Masquer les repères</translation>
    </message>
    <message>
        <source>Show guides</source>
        <translation>Afficher les repères</translation>
    </message>
</context>
<context>
    <name>CThumbnailsView</name>
    <message>
        <source>Open</source>
        <translation>Ouvrir</translation>
    </message>
    <message>
        <source>Rename</source>
        <translation>Renommer</translation>
    </message>
    <message>
        <source>Delete</source>
        <translation>Supprimer</translation>
    </message>
    <message>
        <source>Display in Explorer</source>
        <translation>Afficher dans le gestionnaire de fichiers</translation>
    </message>
    <message>
        <source>Do you really want to move &quot;%1&quot; to the trash?</source>
        <translation>Voulez-vous vraiment déplacer «&#xa0;%1&#xa0;» vers la corbeille&#xa0;?</translation>
    </message>
    <message>
        <source>Trash not found.</source>
        <translation>Corbeille introuvable.</translation>
    </message>
    <message>
        <source>File could not be moved to the trash.</source>
        <translation>Le fichier n’a pas pu être déplacé vers la corbeille.</translation>
    </message>
</context>
<context>
    <name>CTiltShiftCorrection</name>
    <message>
        <source>MINIATURE EFFECT</source>
        <translation>EFFET MINIATURE</translation>
    </message>
</context>
<context>
    <name>CTiltShiftSettings</name>
    <message>
        <source>Miniature effect</source>
        <translation>Effet miniature</translation>
    </message>
    <message>
        <source>Blur shape</source>
        <translation>Forme du flou</translation>
    </message>
    <message>
        <source>Symmetric position</source>
        <translation>Position symétrique</translation>
    </message>
    <message>
        <source>Symmetric blur</source>
        <translation>Flou symétrique</translation>
    </message>
    <message>
        <source>Circular</source>
        <translation>Circulaire</translation>
    </message>
    <message>
        <source>Circular soft</source>
        <translation>Circulaire doux</translation>
    </message>
    <message>
        <source>Circular sharp</source>
        <translation>Circulaire net</translation>
    </message>
    <message>
        <source>6 Blades</source>
        <translation>6 lamelles</translation>
    </message>
    <message>
        <source>8 Blades</source>
        <translation>8 lamelles</translation>
    </message>
    <message>
        <source>9 Blades</source>
        <translation>9 lamelles</translation>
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
        <translation>L’image ne peut pas être traitée avec ces réglages</translation>
    </message>
    <message>
        <source>Modifying the grid density will reset all points to their initial state.&lt;br /&gt;Do You want to proceed?</source>
        <translation>Changer la densité de la grille ramènera tous les points à leur position initiale.&lt;br /&gt;Voulez-vous continuer&#xa0;?</translation>
    </message>
</context>
<context>
    <name>CWarpSettings</name>
    <message>
        <source>Grid</source>
        <translation>Grille</translation>
    </message>
    <message>
        <source>Custom</source>
        <translation>Personnalisée</translation>
    </message>
    <message>
        <source>Rows &amp; Columns</source>
        <translation>Lignes et colonnes</translation>
    </message>
    <message>
        <source>Rows</source>
        <translation>Lignes</translation>
    </message>
    <message>
        <source>Columns</source>
        <translation>Colonnes</translation>
    </message>
    <message>
        <source>Link</source>
        <translation>Lier</translation>
    </message>
    <message>
        <source>Unlink</source>
        <translation>Délier</translation>
    </message>
    <message>
        <source>Subdivide</source>
        <translation>Subdiviser</translation>
    </message>
    <message>
        <source>Merge</source>
        <translation>Fusionner</translation>
    </message>
</context>
<context>
    <name>CWarpToolPane</name>
    <message>
        <source>Grid Color</source>
        <translation>Couleur de la grille</translation>
    </message>
    <message>
        <source>Mode</source>
        <translation>Mode</translation>
    </message>
    <message>
        <source>Free Transform</source>
        <translation>Transformation libre</translation>
    </message>
    <message>
        <source>Perspective</source>
        <translation>Perspective</translation>
    </message>
    <message>
        <source>Volume Deformation</source>
        <translation>Déformation de volume</translation>
    </message>
    <message>
        <source>Show settings</source>
        <translation>Afficher les réglages</translation>
    </message>
</context>
<context>
    <name>CrashPostDialog</name>
    <message>
        <source>Juv Orthane has ended unexpectedly</source>
        <translation>Juv Orthane s’est arrêté de façon inattendue</translation>
    </message>
    <message>
        <source>We are sorry. A report helps us to find the cause. It holds these files, and nothing else:</source>
        <translation>Nous sommes désolés. Un rapport nous aide à en trouver la cause. Il contient ces fichiers et rien d’autre&#xa0;:</translation>
    </message>
    <message>
        <source>Contents of the report</source>
        <translation>Contenu du rapport</translation>
    </message>
    <message>
        <source>What were you doing when it happened?</source>
        <translation>Que faisiez-vous à ce moment-là&#xa0;?</translation>
    </message>
    <message>
        <source>E-mail address, if we may ask you about it:</source>
        <translation>Adresse e-mail, si nous pouvons vous poser des questions&#xa0;:</translation>
    </message>
    <message>
        <source>Don&apos;t send</source>
        <translation>Ne pas envoyer</translation>
    </message>
    <message>
        <source>Your user identifier: %1</source>
        <translation>Votre identifiant&#xa0;: %1</translation>
    </message>
    <message>
        <source>Send</source>
        <translation>Envoyer</translation>
    </message>
    <message>
        <source>Keep as a file</source>
        <translation>Conserver dans un fichier</translation>
    </message>
    <message>
        <source>Close</source>
        <translation>Fermer</translation>
    </message>
    <message>
        <source>The report could not be written.</source>
        <translation>Le rapport n’a pas pu être écrit.</translation>
    </message>
    <message>
        <source>Sending...</source>
        <translation>Envoi…</translation>
    </message>
    <message>
        <source>The report could not be sent. It is kept in %1</source>
        <translation>Le rapport n’a pas pu être envoyé. Il est conservé dans %1</translation>
    </message>
</context>
<context>
    <name>CustomFileSystemModel</name>
    <message>
        <source>File system</source>
        <translation>Système de fichiers</translation>
    </message>
</context>
<context>
    <name>DirTreeView</name>
    <message>
        <source>Open in Explorer WIN</source>
        <translation>Ouvrir dans le gestionnaire de fichiers</translation>
    </message>
    <message>
        <source>CreateFolderPH</source>
        <translation>Créer un dossier</translation>
    </message>
    <message>
        <source>RenameFolderPH</source>
        <translation>Renommer le dossier</translation>
    </message>
    <message>
        <source>New folder</source>
        <translation>Nouveau dossier</translation>
    </message>
</context>
<context>
    <name>DistortionOutsideWidget</name>
    <message>
        <source>Delete current Calibrum Module</source>
        <translation>Supprimer le module Calibrum actuel</translation>
    </message>
</context>
<context>
    <name>EditorPanels</name>
    <message>
        <source>&amp;Hide Controls</source>
        <translation>&amp;Masquer les réglages</translation>
    </message>
    <message>
        <source>&amp;Show Controls</source>
        <translation>&amp;Afficher les réglages</translation>
    </message>
    <message>
        <source>Reset all</source>
        <translation>Tout réinitialiser</translation>
    </message>
    <message>
        <source>Reset all tools</source>
        <translation>Réinitialiser tous les outils</translation>
    </message>
</context>
<context>
    <name>ErrorDialog</name>
    <message>
        <source>Close</source>
        <translation>Fermer</translation>
    </message>
    <message>
        <source>What went wrong?</source>
        <translation>Que s’est-il passé&#xa0;?</translation>
    </message>
</context>
<context>
    <name>FileDialogUtils</name>
    <message>
        <source>%1 Image files</source>
        <translation>Fichiers image %1</translation>
    </message>
    <message>
        <source>Image files</source>
        <translation>Fichiers image</translation>
    </message>
</context>
<context>
    <name>FileSaveDialog</name>
    <message>
        <source>JPEG quality:</source>
        <translation>Qualité JPEG&#xa0;:</translation>
    </message>
    <message>
        <source>TIFF quality:</source>
        <translation>Qualité TIFF&#xa0;:</translation>
    </message>
    <message>
        <source>converted and compressed</source>
        <translation>8 bits, compressée</translation>
    </message>
    <message>
        <source>converted</source>
        <translation>8 bits</translation>
    </message>
    <message>
        <source>normal</source>
        <translation>inchangée</translation>
    </message>
    <message>
        <source>Ok</source>
        <translation>OK</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>Annuler</translation>
    </message>
</context>
<context>
    <name>ForeignNames</name>
    <message>
        <source>“%1” can&apos;t be opened, because its name or that of its folder isn&apos;t UTF-8. Please rename it in the file manager.</source>
        <translation>«&#xa0;%1&#xa0;» ne peut pas être ouvert, car son nom ou celui de son dossier n’est pas en UTF-8. Veuillez le renommer dans le gestionnaire de fichiers.</translation>
    </message>
</context>
<context>
    <name>HelpMenu</name>
    <message>
        <source>Make Crash</source>
        <translation>Provoquer un plantage</translation>
    </message>
    <message>
        <source>Crash image saver</source>
        <translation>Faire planter l’enregistrement</translation>
    </message>
</context>
<context>
    <name>HostWarningDlg</name>
    <message>
        <source>Open original image</source>
        <translation>Ouvrir l’image d’origine</translation>
    </message>
    <message>
        <source>Your image cannot be modified.</source>
        <translation>Votre image ne peut pas être modifiée avec Juv Orthane 5.</translation>
    </message>
    <message>
        <source>Why cannot I save with this host application?</source>
        <translation>Pourquoi ne puis-je pas enregistrer mes modifications dans cette application&#xa0;?</translation>
    </message>
    <message>
        <source>Unfortunately this plugin cannot be used as a plugin for this host application.</source>
        <translation>Juv Orthane 5 ne peut malheureusement pas être utilisé comme module externe de cette application&#xa0;: il modifie les dimensions des images, ce que celle-ci ne permet pas.
Vous pouvez tout de même essayer le logiciel et ses fonctions, mais vous ne pourrez pas enregistrer vos modifications.
Juv Orthane 5 peut aussi s’utiliser comme application autonome.</translation>
    </message>
    <message>
        <source>Quit</source>
        <translation>Quitter</translation>
    </message>
    <message>
        <source>Try</source>
        <translation>Essayer</translation>
    </message>
</context>
<context>
    <name>LineToolPane</name>
    <message>
        <source>Line Color</source>
        <translation>Couleur des lignes</translation>
    </message>
    <message>
        <source>Preview</source>
        <translation>Aperçu</translation>
    </message>
</context>
<context>
    <name>LoadingLabel</name>
    <message>
        <source>Loading: %1 % (Esc cancels)</source>
        <translation>Chargement&#xa0;: %1&#xa0;% (Échap pour annuler)</translation>
    </message>
</context>
<context>
    <name>MainWindow</name>
    <message>
        <source>Open folder</source>
        <translation>Ouvrir un dossier</translation>
    </message>
    <message>
        <source>Preferences</source>
        <translation>Préférences</translation>
    </message>
    <message>
        <source>Online user guide</source>
        <translation>Guide en ligne</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>Annuler</translation>
    </message>
    <message>
        <source>Save</source>
        <translation>Enregistrer</translation>
    </message>
    <message>
        <source>F&amp;ile</source>
        <translation>&amp;Fichier</translation>
    </message>
    <message>
        <source>&amp;Edit</source>
        <translation>&amp;Édition</translation>
    </message>
    <message>
        <source>&amp;Display</source>
        <translation>&amp;Affichage</translation>
    </message>
    <message>
        <source>He&amp;lp</source>
        <translation>A&amp;ide</translation>
    </message>
    <message>
        <source>Tools</source>
        <translation>Outils</translation>
    </message>
    <message>
        <source>&amp;About</source>
        <translation>À pr&amp;opos</translation>
    </message>
    <message>
        <source>&amp;Corvane</source>
        <translation>&amp;Corvane</translation>
    </message>
    <message>
        <source>&amp;Open...</source>
        <translation>&amp;Ouvrir…</translation>
    </message>
    <message>
        <source>&amp;Save</source>
        <translation>&amp;Enregistrer</translation>
    </message>
    <message>
        <source>Save &amp;As...</source>
        <translation>Enregistrer &amp;sous…</translation>
    </message>
    <message>
        <source>&amp;Preferences</source>
        <translation>&amp;Préférences</translation>
    </message>
    <message>
        <source>&amp;Full Screen</source>
        <translation>&amp;Plein écran</translation>
    </message>
    <message>
        <source>&amp;Hide Controls</source>
        <translation>&amp;Masquer les réglages</translation>
    </message>
    <message>
        <source>Hide controls</source>
        <translation>Masquer les réglages</translation>
    </message>
    <message>
        <source>Clear all guides</source>
        <translation>Effacer tous les repères</translation>
    </message>
    <message>
        <source>&amp;Online user guide</source>
        <translation>&amp;Guide en ligne</translation>
    </message>
    <message>
        <source>&amp;Getting started...</source>
        <translation>&amp;Premiers pas…</translation>
    </message>
    <message>
        <source>&amp;Check for updates...</source>
        <translation>&amp;Rechercher des mises à jour…</translation>
    </message>
    <message>
        <source>&amp;Visit web site</source>
        <translation>&amp;Visiter le site web</translation>
    </message>
    <message>
        <source>&amp;Exit</source>
        <translation>&amp;Quitter</translation>
    </message>
    <message>
        <source>Crop</source>
        <translation>Recadrer</translation>
    </message>
    <message>
        <source>Undo</source>
        <translation>Annuler</translation>
    </message>
    <message>
        <source>Redo</source>
        <translation>Rétablir</translation>
    </message>
    <message>
        <source>Close</source>
        <translation>Fermer</translation>
    </message>
    <message>
        <source>Browse...</source>
        <translation>Parcourir…</translation>
    </message>
    <message>
        <source>Recent images</source>
        <translation>Images récentes</translation>
    </message>
    <message>
        <source>Open folder...</source>
        <translation>Ouvrir un dossier…</translation>
    </message>
    <message>
        <source>Open recent folder</source>
        <translation>Dossiers récents</translation>
    </message>
    <message>
        <source>Compare</source>
        <translation>Comparer</translation>
    </message>
    <message>
        <source>Compare with the original image</source>
        <translation>Comparer avec l’image d’origine</translation>
    </message>
    <message>
        <source>Side by side</source>
        <translation>Côte à côte</translation>
    </message>
    <message>
        <source>Display corrected and initial image side by side</source>
        <translation>Afficher côte à côte l’image corrigée et l’image initiale</translation>
    </message>
    <message>
        <source>Previous image</source>
        <translation>Image précédente</translation>
    </message>
    <message>
        <source>Next image</source>
        <translation>Image suivante</translation>
    </message>
    <message>
        <source>Fit</source>
        <translation>Ajuster</translation>
    </message>
    <message>
        <source>Fit to screen</source>
        <translation>Ajuster à l’écran</translation>
    </message>
    <message>
        <source>1:1</source>
        <translation>1:1</translation>
    </message>
    <message>
        <source>Zoom to 100 %</source>
        <translation>Afficher à 100&#xa0;%</translation>
    </message>
    <message>
        <source>MirrorH</source>
        <translation>Miroir horizontal</translation>
    </message>
    <message>
        <source>Flip image horizontally</source>
        <translation>Retourner l’image horizontalement</translation>
    </message>
    <message>
        <source>MirrorV</source>
        <translation>Miroir vertical</translation>
    </message>
    <message>
        <source>Flip image vertically</source>
        <translation>Retourner l’image verticalement</translation>
    </message>
    <message>
        <source>Rotate left</source>
        <translation>Pivoter vers la gauche</translation>
    </message>
    <message>
        <source>Rotate right</source>
        <translation>Pivoter vers la droite</translation>
    </message>
    <message>
        <source>Grid</source>
        <translation>Grille</translation>
    </message>
    <message>
        <source>Show Grid overlay</source>
        <translation>Afficher la grille</translation>
    </message>
    <message>
        <source>Show guides</source>
        <translation>Afficher les repères</translation>
    </message>
    <message>
        <source>Show/hide guides</source>
        <translation>Afficher ou masquer les repères</translation>
    </message>
    <message>
        <source>Guides toolbar (show/hide)</source>
        <translation>Barre des repères</translation>
    </message>
</context>
<context>
    <name>NumberLineEdit</name>
    <message>
        <source>Allowed values are from %1 to %2</source>
        <translation>Valeurs autorisées&#xa0;: de %1 à %2</translation>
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
        <translation>Afficher au démarrage&#xa0;:</translation>
    </message>
    <message>
        <source>Every time</source>
        <translation>À chaque fois</translation>
    </message>
    <message>
        <source>Once a week</source>
        <translation>Une fois par semaine</translation>
    </message>
    <message>
        <source>For updates only</source>
        <translation>Après les mises à jour</translation>
    </message>
    <message>
        <source>Never</source>
        <translation>Jamais</translation>
    </message>
    <message>
        <source>Close</source>
        <translation>Fermer</translation>
    </message>
</context>
<context>
    <name>PictureOpening</name>
    <message>
        <source>Sorry, file could not be opened</source>
        <translation>Désolé, le fichier n’a pas pu être ouvert</translation>
    </message>
    <message>
        <source>Open Image</source>
        <translation>Ouvrir une image</translation>
    </message>
    <message>
        <source>Sorry, but this file type is not supported. Please, try again.</source>
        <translation>Désolé, ce type de fichier n’est pas pris en charge. Veuillez réessayer.</translation>
    </message>
    <message>
        <source>The picture has been modified. Do you want to save changes?</source>
        <translation>L’image a été modifiée. Voulez-vous enregistrer les modifications&#xa0;?</translation>
    </message>
    <message>
        <source>Image can not be processed with current parameters</source>
        <translation>L’image ne peut pas être traitée avec les réglages actuels</translation>
    </message>
    <message>
        <source>Perspective correction cannot be applied from current anchor points location</source>
        <translation>La position des points d’ancrage ne permet pas de corriger la perspective</translation>
    </message>
    <message>
        <source>%1 cannot find the EXIF data it needs in this file. It is probably not the original image file.</source>
        <translation>%1 ne trouve pas dans ce fichier les données EXIF nécessaires. Ce n’est probablement pas le fichier d’origine.</translation>
    </message>
</context>
<context>
    <name>PicturePage</name>
    <message>
        <source>Hide Grid overlay</source>
        <translation>Masquer la grille</translation>
    </message>
    <message>
        <source>Show Grid overlay</source>
        <translation>Afficher la grille</translation>
    </message>
</context>
<context>
    <name>PictureSaving</name>
    <message>
        <source>The picture could not be saved.</source>
        <translation>L’image n’a pas pu être enregistrée.</translation>
    </message>
    <message>
        <source>Your image is not saved yet.</source>
        <translation>Votre image n’est pas encore enregistrée.</translation>
    </message>
    <message>
        <source>Waiting for the folder “%1”.</source>
        <translation>En attente du dossier «&#xa0;%1&#xa0;».</translation>
    </message>
    <message>
        <source>Some of your images are not saved yet.</source>
        <translation>Certaines images ne sont pas encore enregistrées.</translation>
    </message>
    <message>
        <source>Do you want to quit anyway?</source>
        <translation>Voulez-vous quitter quand même&#xa0;?</translation>
    </message>
    <message>
        <source>Save File As</source>
        <translation>Enregistrer sous</translation>
    </message>
    <message>
        <source>Photoshop has been crashed. Would you like to save image to the file?</source>
        <translation>Photoshop s’est arrêté. Voulez-vous enregistrer l’image dans un fichier&#xa0;?</translation>
    </message>
    <message>
        <source>Writing “%1” was interrupted, and the file may be damaged now. A copy of the whole picture is here:</source>
        <translation>L’écriture de «&#xa0;%1&#xa0;» a été interrompue et le fichier est peut-être endommagé. Une copie de l’image entière se trouve ici&#xa0;:</translation>
    </message>
    <message>
        <source>The picture is too large for a JPEG file, which can&apos;t have more than 65,500 pixels on a side. Please save it as TIFF.</source>
        <translation>L’image est trop grande pour un fichier JPEG, limité à 65&#xa0;500 pixels de côté. Veuillez l’enregistrer au format TIFF.</translation>
    </message>
    <message>
        <source>Another program has changed “%1” since you opened it. Those changes would be lost.</source>
        <translation>Un autre programme a modifié «&#xa0;%1&#xa0;» depuis que vous l’avez ouvert. Ces modifications seraient perdues.</translation>
    </message>
    <message>
        <source>“%1” holds more than the picture that you see: other pages, layers or a film. They would be lost.</source>
        <translation>«&#xa0;%1&#xa0;» contient plus que l’image affichée&#xa0;: d’autres pages, des calques ou un film. Ils seraient perdus.</translation>
    </message>
    <message>
        <source>“%1” has printing colors (CMYK). They would become screen colors (RGB).</source>
        <translation>«&#xa0;%1&#xa0;» contient des couleurs d’impression (CMJN). Elles deviendraient des couleurs d’écran (RVB).</translation>
    </message>
    <message>
        <source>“%1” has transparent parts. They would become opaque.</source>
        <translation>«&#xa0;%1&#xa0;» a des parties transparentes. Elles deviendraient opaques.</translation>
    </message>
</context>
<context>
    <name>QAbstractFileIconProvider</name>
    <message>
        <source>Folder</source>
        <translation>Dossier</translation>
    </message>
</context>
<context>
    <name>QFileDialog</name>
    <message>
        <source>%1 already exists.
Do you want to replace it?</source>
        <translation>%1 existe déjà.
Voulez-vous le remplacer&#xa0;?</translation>
    </message>
</context>
<context>
    <name>QObject</name>
    <message>
        <source>Sorry, but this file type is not supported. Please, try again.</source>
        <translation>Désolé, ce type de fichier n’est pas pris en charge. Veuillez réessayer.</translation>
    </message>
    <message>
        <source>Sorry, but type of these files are not supported. Please, try again.</source>
        <translation>Ces types de fichier ne sont pas pris en charge. Veuillez choisir d’autres fichiers.</translation>
    </message>
    <message>
        <source>Error</source>
        <translation>Erreur</translation>
    </message>
    <message>
        <source>Windows small space message on drive %1</source>
        <translation>Juv Orthane 5 ne peut pas démarrer, car l’espace libre sur le disque %1 est insuffisant.
Veuillez supprimer les fichiers inutiles et réessayer.</translation>
    </message>
    <message>
        <source>Out of memory. Program will be closed.</source>
        <translation>Juv Orthane 5 doit se fermer, car la mémoire disponible est insuffisante.
Veuillez fermer d’autres programmes et relancer Juv Orthane 5.</translation>
    </message>
    <message>
        <source>%1 has run out of memory. The application may now become unstable. Please close %2 and Photoshop, quit all other programs running, and try again.</source>
        <translation>%1 n’a plus de mémoire disponible et peut devenir instable. Veuillez fermer %2 et Photoshop, quitter tous les autres programmes et réessayer.</translation>
    </message>
    <message>
        <source>Unhandled exception. Program will be closed.</source>
        <translation>Juv Orthane 5 doit se fermer en raison d’une erreur inattendue.</translation>
    </message>
    <message>
        <source>px</source>
        <translation>px</translation>
    </message>
    <message>
        <source>in</source>
        <translation>po</translation>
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
        <translation>Mo</translation>
    </message>
    <message>
        <source>KB</source>
        <translation>Ko</translation>
    </message>
    <message>
        <source>B</source>
        <translation>o</translation>
    </message>
</context>
<context>
    <name>RulerToolbar</name>
    <message>
        <source>Line color</source>
        <translation>Couleur des lignes</translation>
    </message>
    <message>
        <source>Vertical level</source>
        <translation>Repère vertical</translation>
    </message>
    <message>
        <source>Horizontal level</source>
        <translation>Repère horizontal</translation>
    </message>
    <message>
        <source>Apply</source>
        <translation>Appliquer</translation>
    </message>
    <message>
        <source>Reset</source>
        <translation>Réinitialiser</translation>
    </message>
</context>
<context>
    <name>WarpAnamorphosisOptions</name>
    <message>
        <source>Volume Deformation</source>
        <translation>Déformation de volume</translation>
    </message>
    <message>
        <source>Diagonal</source>
        <translation>Diagonale</translation>
    </message>
    <message>
        <source>Horizontal / Vertical</source>
        <translation>Horizontale / Verticale</translation>
    </message>
    <message>
        <source>Horizontal</source>
        <translation>Horizontale</translation>
    </message>
    <message>
        <source>Vertical</source>
        <translation>Verticale</translation>
    </message>
</context>
<context>
    <name>WarpFreeTransformOptions</name>
    <message>
        <source>Rotate</source>
        <translation>Pivoter</translation>
    </message>
    <message>
        <source>Scale</source>
        <translation>Redimensionner</translation>
    </message>
    <message>
        <source>Move</source>
        <translation>Déplacer</translation>
    </message>
</context>
<context>
    <name>WarpPerspectiveOptions</name>
    <message>
        <source>Invalid configuration</source>
        <translation>Configuration non valide</translation>
    </message>
    <message>
        <source>Force parallel</source>
        <translation>Rendre parallèles</translation>
    </message>
    <message>
        <source>8 points</source>
        <translation>8 points</translation>
    </message>
    <message>
        <source>Horizon</source>
        <translation>Horizon</translation>
    </message>
    <message>
        <source>Draw 2 lines</source>
        <translation>Tracez 2 lignes</translation>
    </message>
    <message>
        <source>Draw 4 lines</source>
        <translation>Tracez 4 lignes</translation>
    </message>
    <message>
        <source>Draw a line</source>
        <translation>Tracez une ligne</translation>
    </message>
    <message>
        <source>Reset</source>
        <translation>Réinitialiser</translation>
    </message>
    <message>
        <source>Apply</source>
        <translation>Appliquer</translation>
    </message>
</context>
<context>
    <name>WindowAppearance</name>
    <message>
        <source>&amp;Standard Display</source>
        <translation>Affichage &amp;standard</translation>
    </message>
    <message>
        <source>&amp;Full Screen</source>
        <translation>&amp;Plein écran</translation>
    </message>
</context>
<context>
    <name>aboutDlg</name>
    <message>
        <source>About %1</source>
        <translation>À propos de %1</translation>
    </message>
    <message>
        <source>Straight lines, true shapes</source>
        <translation>Des lignes droites, des formes justes</translation>
    </message>
</context>
<context>
    <name>baseUIPanelWidget</name>
    <message>
        <source>Reset correction</source>
        <translation>Réinitialiser la correction</translation>
    </message>
</context>
<context>
    <name>preferences</name>
    <message>
        <source>About </source>
        <translation>À propos de </translation>
    </message>
    <message>
        <source>Save</source>
        <translation>Enregistrer</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>Annuler</translation>
    </message>
</context>
<context>
    <name>preferencesDlg</name>
    <message>
        <source>Preferences</source>
        <translation>Préférences</translation>
    </message>
    <message>
        <source>Close</source>
        <translation>Fermer</translation>
    </message>
    <message>
        <source>Language:</source>
        <translation>Langue&#xa0;:</translation>
    </message>
    <message>
        <source>Background color</source>
        <translation>Arrière-plan</translation>
    </message>
    <message>
        <source>Overlay grid size</source>
        <translation>Taille de la grille</translation>
    </message>
    <message>
        <source>Display image size / Unit</source>
        <translation>Afficher la taille de l’image</translation>
    </message>
    <message>
        <source>&lt;html&gt;&lt;head/&gt;&lt;body&gt;&lt;p&gt;Automatically check for updates every 24h &amp;nbsp;&amp;nbsp;&lt;a href=&quot;check&quot;&gt;Check now&lt;/a&gt;&lt;/p&gt;&lt;/body&gt;&lt;/html&gt;</source>
        <translation>&lt;html&gt;&lt;head/&gt;&lt;body&gt;&lt;p&gt;Rechercher chaque jour les mises à jour &amp;nbsp;&amp;nbsp;&lt;a href=&quot;check&quot;&gt;Rechercher&lt;/a&gt;&lt;/p&gt;&lt;/body&gt;&lt;/html&gt;</translation>
    </message>
    <message>
        <source>Send crash reports</source>
        <translation>Envoyer les rapports de plantage</translation>
    </message>
    <message>
        <source>Automatically check for updates</source>
        <translation>Rechercher automatiquement les mises à jour</translation>
    </message>
</context>
</TS>
