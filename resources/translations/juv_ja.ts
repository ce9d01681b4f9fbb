<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="ja">
<context>
    <name>ARModel</name>
    <message>
        <source>Add Custom...</source>
        <translation>カスタムを追加...</translation>
    </message>
</context>
<context>
    <name>ARWidget</name>
    <message>
        <source>Enter ratio (W/H)</source>
        <translation>比率を入力 (幅/高さ)</translation>
    </message>
</context>
<context>
    <name>AbstractWarpGridOptionsWidget</name>
    <message>
        <source>Sticky border</source>
        <translation>端を固定</translation>
    </message>
    <message>
        <source>Propagation</source>
        <translation>影響範囲</translation>
    </message>
</context>
<context>
    <name>BackgroundProgressWidget</name>
    <message>
        <source>Cancel</source>
        <translation>キャンセル</translation>
    </message>
</context>
<context>
    <name>BrowserBar</name>
    <message>
        <source>Shooting date</source>
        <translation>撮影日</translation>
    </message>
    <message>
        <source>Modification date</source>
        <translation>更新日</translation>
    </message>
    <message>
        <source>Alphabetical order</source>
        <translation>名前順</translation>
    </message>
    <message>
        <source>File type</source>
        <translation>ファイルの種類</translation>
    </message>
    <message>
        <source>Ascending</source>
        <translation>昇順</translation>
    </message>
    <message>
        <source>Descending</source>
        <translation>降順</translation>
    </message>
    <message>
        <source>Thumbnail size</source>
        <translation>サムネイルのサイズ</translation>
    </message>
    <message>
        <source>Sort by</source>
        <translation>並べ替え</translation>
    </message>
</context>
<context>
    <name>BrowserPage</name>
    <message>
        <source>Image
browser</source>
        <translation>画像
ブラウザー</translation>
    </message>
    <message>
        <source>Recent
images</source>
        <translation>最近の
画像</translation>
    </message>
    <message>
        <source>Open new image</source>
        <translation>新しい画像を開く</translation>
    </message>
    <message>
        <source>Open folder</source>
        <translation>フォルダーを開く</translation>
    </message>
    <message>
        <source>Some pictures in this folder can&apos;t be shown, because their names aren&apos;t UTF-8. Please rename them in the file manager.</source>
        <translation>このフォルダーの一部の画像は、名前が UTF-8 ではないため表示できません。ファイルマネージャーで名前を変更してください。</translation>
    </message>
    <message>
        <source>You have no image history yet</source>
        <translation>まだ画像の履歴はありません</translation>
    </message>
    <message>
        <source>No image found in current directory</source>
        <translation>このフォルダーに画像はありません</translation>
    </message>
    <message>
        <source>The selected image could not be found. Please check that the file was not moved and that the disk is connected.</source>
        <translation>選択した画像が見つかりません。ファイルが移動されていないこと、ディスクが接続されていることを確認してください。</translation>
    </message>
    <message>
        <source>Return to image browser</source>
        <translation>画像ブラウザーに戻る</translation>
    </message>
    <message>
        <source>Return to recent images</source>
        <translation>最近使った画像に戻る</translation>
    </message>
    <message>
        <source>No path defined</source>
        <translation>パスが未定義です</translation>
    </message>
    <message>
        <source>The selected folder could not be found. Please check that the folder was not moved and that the disk is connected.</source>
        <translation>選択したフォルダーが見つかりません。フォルダーが移動されていないこと、ディスクが接続されていることを確認してください。</translation>
    </message>
</context>
<context>
    <name>CAboutDlg</name>
    <message>
        <source>Version</source>
        <translation>バージョン</translation>
    </message>
    <message>
        <source>Build</source>
        <translation>ビルド</translation>
    </message>
    <message>
        <source>64 bit</source>
        <translation>64 ビット</translation>
    </message>
    <message>
        <source>© Juv Labs. All rights reserved.</source>
        <translation>© Juv Labs. All rights reserved.</translation>
    </message>
</context>
<context>
    <name>CAnamorphosisCorrection</name>
    <message>
        <source>VOLUME SKEW</source>
        <translation>立体のゆがみ</translation>
    </message>
</context>
<context>
    <name>CAnamorphosisSettings</name>
    <message>
        <source>Horizontal/Vertical</source>
        <translation>水平/垂直</translation>
    </message>
    <message>
        <source>Diagonal</source>
        <translation>対角</translation>
    </message>
    <message>
        <source>Horizontal intensity</source>
        <translation>水平方向の強さ</translation>
    </message>
    <message>
        <source>Vertical intensity</source>
        <translation>垂直方向の強さ</translation>
    </message>
    <message>
        <source>Intensity</source>
        <translation>強さ</translation>
    </message>
    <message>
        <source>EXIF data present in this image did not allow for a fully automated correction. Please use the &quot;Intensity&quot; slider to more accurately recover the proportions of the image.</source>
        <translation>この画像の EXIF データでは完全な自動補正ができませんでした。「強さ」スライダーで画像の比率をより正確に整えてください。</translation>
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
        <translation>複数の画像を同時に開くことはできません</translation>
    </message>
</context>
<context>
    <name>CBackgroundSaverProgressWidget</name>
    <message>
        <source>Save File As</source>
        <translation>名前を付けて保存</translation>
    </message>
    <message>
        <source>Saving %1 of %2</source>
        <translation>保存中 %1 / %2</translation>
    </message>
    <message>
        <source>Show %1 error</source>
        <translation>%1 件のエラーを表示</translation>
    </message>
    <message>
        <source>Show %1 errors</source>
        <translation>%1 件のエラーを表示</translation>
    </message>
    <message>
        <source>Canceled</source>
        <translation>キャンセルしました</translation>
    </message>
    <message>
        <source>Done</source>
        <translation>完了</translation>
    </message>
</context>
<context>
    <name>CBaseApplication</name>
    <message>
        <source>Cannot find resource package for blur shapes at %1.
Please, reinstall the application.</source>
        <translation>ぼかし形状のリソースが %1 に見つかりません。
アプリケーションを再インストールしてください。</translation>
    </message>
</context>
<context>
    <name>CBaseCorrectionToolPane</name>
    <message>
        <source>Reset</source>
        <translation>リセット</translation>
    </message>
    <message>
        <source>Apply</source>
        <translation>適用</translation>
    </message>
</context>
<context>
    <name>CBaseGraphicsView</name>
    <message>
        <source>Before</source>
        <translation>補正前</translation>
    </message>
    <message>
        <source>After</source>
        <translation>補正後</translation>
    </message>
</context>
<context>
    <name>CCafDeleteUndoCommand</name>
    <message>
        <source>The deleted calibration module can&apos;t be restored.</source>
        <translation>削除した Calibrum モジュールは復元できません。</translation>
    </message>
</context>
<context>
    <name>CCafDialog</name>
    <message>
        <source>Open original image</source>
        <translation>元の画像を開く</translation>
    </message>
    <message>
        <source>Images</source>
        <translation>画像</translation>
    </message>
    <message>
        <source>File does not contain any valid EXIF data</source>
        <translation>ファイルに有効な EXIF データがありません</translation>
    </message>
    <message>
        <source>OK</source>
        <translation>OK</translation>
    </message>
    <message>
        <source>Choose the module that fits your lens:</source>
        <translation>レンズに合うモジュールを選択してください:</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>キャンセル</translation>
    </message>
    <message>
        <source>The module is being downloaded...</source>
        <translation>モジュールをダウンロードしています...</translation>
    </message>
    <message>
        <source>The module could not be downloaded. Please, try again later.</source>
        <translation>モジュールをダウンロードできませんでした。後でもう一度お試しください。</translation>
    </message>
</context>
<context>
    <name>CCheckForUpdateManager</name>
    <message>
        <source>No service for updates is set.</source>
        <translation>アップデートサービスが設定されていません。</translation>
    </message>
    <message>
        <source>The service for updates can&apos;t be reached.</source>
        <translation>アップデートサービスに接続できません。</translation>
    </message>
    <message>
        <source>The answer of the service for updates can&apos;t be read.</source>
        <translation>アップデートサービスの応答を読み取れません。</translation>
    </message>
    <message>
        <source>You have the newest version.</source>
        <translation>最新バージョンです。</translation>
    </message>
    <message>
        <source>Version %1 is available. Do you want to read about it?</source>
        <translation>バージョン %1 が公開されています。詳細を見ますか？</translation>
    </message>
</context>
<context>
    <name>CCropCorrection</name>
    <message>
        <source>Crop</source>
        <translation>切り抜き</translation>
    </message>
</context>
<context>
    <name>CCropSettings</name>
    <message>
        <source>Auto</source>
        <translation>自動</translation>
    </message>
    <message>
        <source>Crop (C)</source>
        <translation>切り抜き (C)</translation>
    </message>
    <message>
        <source>Aspect Ratio</source>
        <translation>縦横比</translation>
    </message>
    <message>
        <source>Constrain to image</source>
        <translation>画像内に制限</translation>
    </message>
    <message>
        <source>Unconstrained</source>
        <translation>制限なし</translation>
    </message>
    <message>
        <source>Preserve</source>
        <translation>維持</translation>
    </message>
    <message>
        <source>Automatic mode is only available for Perspective and Horizon tool</source>
        <translation>自動モードは「遠近補正」と「水平」でのみ使用できます</translation>
    </message>
</context>
<context>
    <name>CCropToolPane</name>
    <message>
        <source>Show grid</source>
        <translation>グリッドを表示</translation>
    </message>
    <message>
        <source>Mask opacity</source>
        <translation>マスクの不透明度</translation>
    </message>
</context>
<context>
    <name>CDistortionCorrection</name>
    <message>
        <source>DISTORTION</source>
        <translation>歪曲収差</translation>
    </message>
</context>
<context>
    <name>CDistortionSettings</name>
    <message>
        <source>The calibration module can&apos;t be deleted, because no copy can be kept to bring it back.</source>
        <translation>復元用のコピーを保存できないため、Calibrum モジュールを削除できません。</translation>
    </message>
    <message>
        <source>The automated distortion correction needs information from the original image file before it can be applied.</source>
        <translation>歪曲収差の自動補正を適用するには、元の画像ファイルの情報が必要です。</translation>
    </message>
    <message>
        <source>Open original image</source>
        <translation>元の画像を開く</translation>
    </message>
    <message>
        <source>No Calibrum module is available to correct this image.</source>
        <translation>この画像を補正できる Calibrum モジュールはありません。</translation>
    </message>
    <message>
        <source>OK</source>
        <translation>OK</translation>
    </message>
    <message>
        <source>Several possible Calibrum Modules are available to correct Distortion on this image.</source>
        <translation>この画像の歪曲収差を補正できる Calibrum モジュールが複数あります。</translation>
    </message>
    <message>
        <source>Choose module</source>
        <translation>モジュールを選択</translation>
    </message>
    <message>
        <source>A Calibrum Module must be downloaded for this image.</source>
        <translation>この画像には Calibrum モジュールのダウンロードが必要です。</translation>
    </message>
    <message>
        <source>Download module</source>
        <translation>モジュールをダウンロード</translation>
    </message>
    <message>
        <source>Auto</source>
        <translation>自動</translation>
    </message>
    <message>
        <source>Automatic with Calibrum Module</source>
        <translation>Calibrum モジュールで自動補正</translation>
    </message>
    <message>
        <source>Manual</source>
        <translation>手動</translation>
    </message>
    <message>
        <source>Intensity</source>
        <translation>強さ</translation>
    </message>
    <message>
        <source>Barrel</source>
        <translation>樽型</translation>
    </message>
    <message>
        <source>Pincushion</source>
        <translation>糸巻き型</translation>
    </message>
    <message>
        <source>FishEye</source>
        <translation>魚眼</translation>
    </message>
</context>
<context>
    <name>CErrorDialog</name>
    <message>
        <source>the input image could not be found.</source>
        <translation>元の画像が見つかりません。</translation>
    </message>
    <message>
        <source>a file with the same name already exists in the destination folder.</source>
        <translation>保存先フォルダーに同じ名前のファイルがあります。</translation>
    </message>
    <message>
        <source>there&apos;s no more space on the destination drive.</source>
        <translation>保存先のドライブに空き容量がありません。</translation>
    </message>
    <message>
        <source>the destination folder is write protected.</source>
        <translation>保存先フォルダーは書き込み禁止です。</translation>
    </message>
    <message>
        <source>the destination folder couldn&apos;t be found.</source>
        <translation>保存先フォルダーが見つかりません。</translation>
    </message>
    <message>
        <source>there&apos;s not enough memory. Please close other programs and try again.</source>
        <translation>メモリが足りません。ほかのプログラムを終了してから、もう一度お試しください。</translation>
    </message>
    <message>
        <source>another program has changed the input image.</source>
        <translation>別のプログラムが元の画像を変更しました。</translation>
    </message>
    <message>
        <source>the operation was canceled.</source>
        <translation>操作がキャンセルされました。</translation>
    </message>
    <message>
        <source>a processing error occurred.</source>
        <translation>処理中にエラーが発生しました。</translation>
    </message>
    <message>
        <source>1 image couldn&apos;t be saved as </source>
        <translation>1 枚の画像を保存できませんでした。</translation>
    </message>
    <message>
        <source>%1 images couldn&apos;t be saved as </source>
        <translation>%1 枚の画像を保存できませんでした。</translation>
    </message>
    <message>
        <source>Save again</source>
        <translation>もう一度保存</translation>
    </message>
    <message>
        <source>Save as...</source>
        <translation>名前を付けて保存...</translation>
    </message>
</context>
<context>
    <name>CFileDataModel</name>
    <message>
        <source>Invalid file format</source>
        <translation>無効なファイル形式です</translation>
    </message>
    <message>
        <source>A file with the same name already exists in this folder</source>
        <translation>このフォルダーには同じ名前のファイルが既にあります</translation>
    </message>
    <message>
        <source>This file cannot currently be modified</source>
        <translation>このファイルは現在変更できません</translation>
    </message>
</context>
<context>
    <name>CFolderPathCtrl</name>
    <message>
        <source>The selected folder could not be found. Please check that the folder was not moved and that the disk is connected.</source>
        <translation>選択したフォルダーが見つかりません。フォルダーが移動されていないか、ディスクが接続されているか確認してください。</translation>
    </message>
    <message>
        <source>Open</source>
        <translation>開く</translation>
    </message>
    <message>
        <source>Open in file manager</source>
        <translation>ファイルマネージャーで開く</translation>
    </message>
</context>
<context>
    <name>CHorizonCorrection</name>
    <message>
        <source>HORIZON</source>
        <translation>水平</translation>
    </message>
</context>
<context>
    <name>CHorizonSettings</name>
    <message>
        <source>The horizon of this image could not be automatically corrected.</source>
        <translation>この画像の水平は自動補正できませんでした。</translation>
    </message>
    <message>
        <source>Auto</source>
        <translation>自動</translation>
    </message>
    <message>
        <source>Horizontal level</source>
        <translation>水平線で合わせる</translation>
    </message>
    <message>
        <source>Vertical level</source>
        <translation>垂直線で合わせる</translation>
    </message>
    <message>
        <source>Rotation</source>
        <translation>回転</translation>
    </message>
</context>
<context>
    <name>CJuvImageWrapper</name>
    <message>
        <source>This image cannot be processed since it was taken with a camera that is not supported by this version of %1.</source>
        <translation>この画像を撮影したカメラは、このバージョンの %1 に対応していないため、処理できません。</translation>
    </message>
    <message>
        <source>There is not enough memory for this picture. Please close other programs and try again.</source>
        <translation>この画像に必要なメモリが足りません。ほかのプログラムを終了してから、もう一度お試しください。</translation>
    </message>
    <message>
        <source>This image is too small. Each side must have at least %1 pixels.</source>
        <translation>この画像は小さすぎます。各辺に %1 ピクセル以上が必要です。</translation>
    </message>
</context>
<context>
    <name>CKeystoningCorrection</name>
    <message>
        <source>PERSPECTIVE</source>
        <translation>遠近補正</translation>
    </message>
</context>
<context>
    <name>CKeystoningSettings</name>
    <message>
        <source>The perspective of this image could not be automatically corrected.</source>
        <translation>この画像の遠近感は自動補正できませんでした。</translation>
    </message>
    <message>
        <source>Auto</source>
        <translation>自動</translation>
    </message>
    <message>
        <source>Force vertical parallel</source>
        <translation>垂直線を平行にする</translation>
    </message>
    <message>
        <source>Force horizontal parallel</source>
        <translation>水平線を平行にする</translation>
    </message>
    <message>
        <source>Force Rectangle</source>
        <translation>長方形にする</translation>
    </message>
    <message>
        <source>8 points</source>
        <translation>8 点</translation>
    </message>
    <message>
        <source>Auto correct</source>
        <translation>自動補正</translation>
    </message>
    <message>
        <source>Verticals &amp; Horizontals</source>
        <translation>垂直線と水平線</translation>
    </message>
    <message>
        <source>Verticals only</source>
        <translation>垂直線のみ</translation>
    </message>
    <message>
        <source>Horizontals only</source>
        <translation>水平線のみ</translation>
    </message>
    <message>
        <source>Intensity</source>
        <translation>強さ</translation>
    </message>
    <message>
        <source>Up / Down</source>
        <translation>上 / 下</translation>
    </message>
    <message>
        <source>Left / Right</source>
        <translation>左 / 右</translation>
    </message>
    <message>
        <source>Horizontal / Vertical Ratio</source>
        <translation>縦横比</translation>
    </message>
    <message>
        <source>EXIF data present in this image did not allow for a fully automated correction. Please use the &quot;Ratio&quot; slider to more accurately recover the proportions of the image.</source>
        <translation>この画像の EXIF データでは完全な自動補正ができませんでした。「縦横比」スライダーで画像の比率をより正確に調整してください。</translation>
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
        <translation>自動プレビュー</translation>
    </message>
    <message>
        <source>Vertical lines</source>
        <translation>垂直線</translation>
    </message>
</context>
<context>
    <name>CLanguageManager</name>
    <message>
        <source>language name</source>
        <translation>日本語</translation>
    </message>
    <message>
        <source>language number</source>
        <translation>1041</translation>
    </message>
</context>
<context>
    <name>CLoupeGraphicsItem</name>
    <message>
        <source>Press Shift to slow cursor</source>
        <translation>Shift キーでカーソルを減速</translation>
    </message>
</context>
<context>
    <name>CMainWindow</name>
    <message>
        <source>Sorry but this application doesn&apos;t support opening multiply images</source>
        <translation>複数の画像を同時に開くことはできません</translation>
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
        <translation>閉じる</translation>
    </message>
    <message>
        <source>Yes</source>
        <translation>はい</translation>
    </message>
    <message>
        <source>No</source>
        <translation>いいえ</translation>
    </message>
    <message>
        <source>Remember my choice</source>
        <translation>今後この選択を使用する</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>キャンセル</translation>
    </message>
    <message>
        <source>Don&apos;t save</source>
        <translation>保存しない</translation>
    </message>
    <message>
        <source>Save</source>
        <translation>保存</translation>
    </message>
    <message>
        <source>Rotate</source>
        <translation>回転</translation>
    </message>
    <message>
        <source>Don&apos;t quit</source>
        <translation>終了しない</translation>
    </message>
    <message>
        <source>Quit without saving</source>
        <translation>保存せずに終了</translation>
    </message>
    <message>
        <source>Overwrite</source>
        <translation>上書き</translation>
    </message>
    <message>
        <source>Save a copy</source>
        <translation>コピーを保存</translation>
    </message>
    <message>
        <source>Delete the copy</source>
        <translation>コピーを削除</translation>
    </message>
    <message>
        <source>Put back</source>
        <translation>元に戻す</translation>
    </message>
    <message>
        <source>Later</source>
        <translation>後で</translation>
    </message>
</context>
<context>
    <name>CNativeDialogs</name>
    <message>
        <source>Select Folder</source>
        <translation>フォルダーを選択</translation>
    </message>
    <message>
        <source>Image Files</source>
        <translation>画像ファイル</translation>
    </message>
</context>
<context>
    <name>COutsidePanelWidget</name>
    <message>
        <source>Expand</source>
        <translation>展開</translation>
    </message>
    <message>
        <source>Collapse</source>
        <translation>折りたたむ</translation>
    </message>
</context>
<context>
    <name>CProgressLabel</name>
    <message>
        <source>Processing</source>
        <translation>処理中</translation>
    </message>
</context>
<context>
    <name>CRemainingTimer</name>
    <message>
        <source>About 1 second remaining</source>
        <translation>残り約 1 秒</translation>
    </message>
    <message>
        <source>About %1 seconds remaining</source>
        <translation>残り約 %1 秒</translation>
    </message>
    <message>
        <source>About 1 minute remaining</source>
        <translation>残り約 1 分</translation>
    </message>
    <message>
        <source>About %1 minutes remaining</source>
        <translation>残り約 %1 分</translation>
    </message>
    <message>
        <source>Less than %1 hours remaining</source>
        <translation>残り %1 時間未満</translation>
    </message>
    <message>
        <source>About 1 hour remaining</source>
        <translation>残り約 1 時間</translation>
    </message>
    <message>
        <source>About %1 hours remaining</source>
        <translation>残り約 %1 時間</translation>
    </message>
</context>
<context>
    <name>CRulerTool</name>
    <message>
        <source>Create vertical guide</source>
        <translation>垂直ガイドを作成</translation>
    </message>
    <message>
        <source>Create horizontal guide</source>
        <translation>水平ガイドを作成</translation>
    </message>
    <message>
        <source>Hide guides</source>
        <translation>ガイドを隠す</translation>
    </message>
    <message>
        <source>Show guides</source>
        <translation>ガイドを表示</translation>
    </message>
</context>
<context>
    <name>CThumbnailsView</name>
    <message>
        <source>Open</source>
        <translation>開く</translation>
    </message>
    <message>
        <source>Rename</source>
        <translation>名前を変更</translation>
    </message>
    <message>
        <source>Delete</source>
        <translation>削除</translation>
    </message>
    <message>
        <source>Display in Explorer</source>
        <translation>ファイルマネージャーで表示</translation>
    </message>
    <message>
        <source>Do you really want to move &quot;%1&quot; to the trash?</source>
        <translation>「%1」をごみ箱に移動してもよろしいですか？</translation>
    </message>
    <message>
        <source>Trash not found.</source>
        <translation>ごみ箱が見つかりません。</translation>
    </message>
    <message>
        <source>File could not be moved to the trash.</source>
        <translation>ファイルをごみ箱に移動できませんでした。</translation>
    </message>
</context>
<context>
    <name>CTiltShiftCorrection</name>
    <message>
        <source>MINIATURE EFFECT</source>
        <translation>ミニチュア効果</translation>
    </message>
</context>
<context>
    <name>CTiltShiftSettings</name>
    <message>
        <source>Miniature effect</source>
        <translation>ミニチュア効果</translation>
    </message>
    <message>
        <source>Blur shape</source>
        <translation>ぼかしの形</translation>
    </message>
    <message>
        <source>Symmetric position</source>
        <translation>位置を対称に</translation>
    </message>
    <message>
        <source>Symmetric blur</source>
        <translation>ぼかしを対称に</translation>
    </message>
    <message>
        <source>Circular</source>
        <translation>円形</translation>
    </message>
    <message>
        <source>Circular soft</source>
        <translation>円形 (ソフト)</translation>
    </message>
    <message>
        <source>Circular sharp</source>
        <translation>円形 (シャープ)</translation>
    </message>
    <message>
        <source>6 Blades</source>
        <translation>6 枚羽根</translation>
    </message>
    <message>
        <source>8 Blades</source>
        <translation>8 枚羽根</translation>
    </message>
    <message>
        <source>9 Blades</source>
        <translation>9 枚羽根</translation>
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
        <translation>現在の設定では画像を処理できません</translation>
    </message>
    <message>
        <source>Modifying the grid density will reset all points to their initial state.&lt;br /&gt;Do You want to proceed?</source>
        <translation>グリッドの密度を変更すると、すべての点が初期位置に戻ります。&lt;br /&gt;続行しますか？</translation>
    </message>
</context>
<context>
    <name>CWarpSettings</name>
    <message>
        <source>Grid</source>
        <translation>グリッド</translation>
    </message>
    <message>
        <source>Custom</source>
        <translation>カスタム</translation>
    </message>
    <message>
        <source>Rows &amp; Columns</source>
        <translation>行と列</translation>
    </message>
    <message>
        <source>Rows</source>
        <translation>行</translation>
    </message>
    <message>
        <source>Columns</source>
        <translation>列</translation>
    </message>
    <message>
        <source>Link</source>
        <translation>リンク</translation>
    </message>
    <message>
        <source>Unlink</source>
        <translation>リンク解除</translation>
    </message>
    <message>
        <source>Subdivide</source>
        <translation>分割</translation>
    </message>
    <message>
        <source>Merge</source>
        <translation>結合</translation>
    </message>
</context>
<context>
    <name>CWarpToolPane</name>
    <message>
        <source>Grid Color</source>
        <translation>グリッドの色</translation>
    </message>
    <message>
        <source>Mode</source>
        <translation>モード</translation>
    </message>
    <message>
        <source>Free Transform</source>
        <translation>自由変形</translation>
    </message>
    <message>
        <source>Perspective</source>
        <translation>遠近補正</translation>
    </message>
    <message>
        <source>Volume Deformation</source>
        <translation>立体のゆがみ</translation>
    </message>
    <message>
        <source>Show settings</source>
        <translation>設定を表示</translation>
    </message>
</context>
<context>
    <name>CrashPostDialog</name>
    <message>
        <source>Juv Orthane has ended unexpectedly</source>
        <translation>Juv Orthane が予期せず終了しました</translation>
    </message>
    <message>
        <source>We are sorry. A report helps us to find the cause. It holds these files, and nothing else:</source>
        <translation>申し訳ありません。原因の調査にレポートをお送りください。含まれるのは次のファイルだけです。</translation>
    </message>
    <message>
        <source>Contents of the report</source>
        <translation>レポートの内容</translation>
    </message>
    <message>
        <source>What were you doing when it happened?</source>
        <translation>そのとき何をしていましたか？</translation>
    </message>
    <message>
        <source>E-mail address, if we may ask you about it:</source>
        <translation>こちらからご連絡してもよい場合はメールアドレス:</translation>
    </message>
    <message>
        <source>Don&apos;t send</source>
        <translation>送信しない</translation>
    </message>
    <message>
        <source>Your user identifier: %1</source>
        <translation>ユーザー ID: %1</translation>
    </message>
    <message>
        <source>Send</source>
        <translation>送信</translation>
    </message>
    <message>
        <source>Keep as a file</source>
        <translation>ファイルとして保存</translation>
    </message>
    <message>
        <source>Close</source>
        <translation>閉じる</translation>
    </message>
    <message>
        <source>The report could not be written.</source>
        <translation>レポートを書き込めませんでした。</translation>
    </message>
    <message>
        <source>Sending...</source>
        <translation>送信中...</translation>
    </message>
    <message>
        <source>The report could not be sent. It is kept in %1</source>
        <translation>レポートを送信できませんでした。%1 に保存されています</translation>
    </message>
</context>
<context>
    <name>CustomFileSystemModel</name>
    <message>
        <source>File system</source>
        <translation>ファイルシステム</translation>
    </message>
</context>
<context>
    <name>DirTreeView</name>
    <message>
        <source>Open in Explorer WIN</source>
        <translation>ファイルマネージャーで開く</translation>
    </message>
    <message>
        <source>CreateFolderPH</source>
        <translation>フォルダーを作成</translation>
    </message>
    <message>
        <source>RenameFolderPH</source>
        <translation>フォルダー名を変更</translation>
    </message>
    <message>
        <source>New folder</source>
        <translation>新しいフォルダー</translation>
    </message>
</context>
<context>
    <name>DistortionOutsideWidget</name>
    <message>
        <source>Delete current Calibrum Module</source>
        <translation>現在の Calibrum モジュールを削除</translation>
    </message>
</context>
<context>
    <name>EditorPanels</name>
    <message>
        <source>&amp;Hide Controls</source>
        <translation>コントロールを隠す(&amp;H)</translation>
    </message>
    <message>
        <source>&amp;Show Controls</source>
        <translation>コントロールを表示(&amp;S)</translation>
    </message>
    <message>
        <source>Reset all</source>
        <translation>すべてリセット</translation>
    </message>
    <message>
        <source>Reset all tools</source>
        <translation>すべてのツールをリセット</translation>
    </message>
</context>
<context>
    <name>ErrorDialog</name>
    <message>
        <source>Close</source>
        <translation>閉じる</translation>
    </message>
    <message>
        <source>What went wrong?</source>
        <translation>エラーの内容</translation>
    </message>
</context>
<context>
    <name>FileDialogUtils</name>
    <message>
        <source>%1 Image files</source>
        <translation>%1 画像ファイル</translation>
    </message>
    <message>
        <source>Image files</source>
        <translation>画像ファイル</translation>
    </message>
</context>
<context>
    <name>FileSaveDialog</name>
    <message>
        <source>JPEG quality:</source>
        <translation>JPEG 品質:</translation>
    </message>
    <message>
        <source>TIFF quality:</source>
        <translation>TIFF 品質:</translation>
    </message>
    <message>
        <source>converted and compressed</source>
        <translation>8 ビット、圧縮あり</translation>
    </message>
    <message>
        <source>converted</source>
        <translation>8 ビット</translation>
    </message>
    <message>
        <source>normal</source>
        <translation>標準</translation>
    </message>
    <message>
        <source>Ok</source>
        <translation>OK</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>キャンセル</translation>
    </message>
</context>
<context>
    <name>ForeignNames</name>
    <message>
        <source>“%1” can&apos;t be opened, because its name or that of its folder isn&apos;t UTF-8. Please rename it in the file manager.</source>
        <translation>「%1」は、ファイルまたはフォルダーの名前が UTF-8 ではないため開けません。ファイルマネージャーで名前を変更してください。</translation>
    </message>
</context>
<context>
    <name>HelpMenu</name>
    <message>
        <source>Make Crash</source>
        <translation>クラッシュさせる</translation>
    </message>
    <message>
        <source>Crash image saver</source>
        <translation>保存プログラムをクラッシュさせる</translation>
    </message>
</context>
<context>
    <name>HostWarningDlg</name>
    <message>
        <source>Open original image</source>
        <translation>元の画像を開く</translation>
    </message>
    <message>
        <source>Your image cannot be modified.</source>
        <translation>この画像は Juv Orthane 5 では変更できません。</translation>
    </message>
    <message>
        <source>Why cannot I save with this host application?</source>
        <translation>このアプリケーションで変更を保存できないのはなぜですか？</translation>
    </message>
    <message>
        <source>Unfortunately this plugin cannot be used as a plugin for this host application.</source>
        <translation>申し訳ありませんが、Juv Orthane 5 はこのアプリケーションのプラグインとしては使用できません。画像の寸法が変わるため、このアプリケーションでは処理できません。
ソフトウェアの機能を試すことはできますが、変更を保存することはできません。
Juv Orthane 5 は単独のアプリケーションとしても使用できます。</translation>
    </message>
    <message>
        <source>Quit</source>
        <translation>終了</translation>
    </message>
    <message>
        <source>Try</source>
        <translation>試す</translation>
    </message>
</context>
<context>
    <name>LineToolPane</name>
    <message>
        <source>Line Color</source>
        <translation>線の色</translation>
    </message>
    <message>
        <source>Preview</source>
        <translation>プレビュー</translation>
    </message>
</context>
<context>
    <name>LoadingLabel</name>
    <message>
        <source>Loading: %1 % (Esc cancels)</source>
        <translation>読み込み中: %1 % (Esc で中止)</translation>
    </message>
</context>
<context>
    <name>MainWindow</name>
    <message>
        <source>Open folder</source>
        <translation>フォルダーを開く</translation>
    </message>
    <message>
        <source>Preferences</source>
        <translation>環境設定</translation>
    </message>
    <message>
        <source>Online user guide</source>
        <translation>オンラインユーザーガイド</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>キャンセル</translation>
    </message>
    <message>
        <source>Save</source>
        <translation>保存</translation>
    </message>
    <message>
        <source>F&amp;ile</source>
        <translation>ファイル(&amp;F)</translation>
    </message>
    <message>
        <source>&amp;Edit</source>
        <translation>編集(&amp;E)</translation>
    </message>
    <message>
        <source>&amp;Display</source>
        <translation>表示(&amp;D)</translation>
    </message>
    <message>
        <source>He&amp;lp</source>
        <translation>ヘルプ(&amp;L)</translation>
    </message>
    <message>
        <source>Tools</source>
        <translation>ツール</translation>
    </message>
    <message>
        <source>&amp;About</source>
        <translation>バージョン情報(&amp;A)</translation>
    </message>
    <message>
        <source>&amp;Corvane</source>
        <translation>Co&amp;rvane</translation>
    </message>
    <message>
        <source>&amp;Open...</source>
        <translation>開く(&amp;O)...</translation>
    </message>
    <message>
        <source>&amp;Save</source>
        <translation>保存(&amp;S)</translation>
    </message>
    <message>
        <source>Save &amp;As...</source>
        <translation>名前を付けて保存(&amp;A)...</translation>
    </message>
    <message>
        <source>&amp;Preferences</source>
        <translation>環境設定(&amp;P)</translation>
    </message>
    <message>
        <source>&amp;Full Screen</source>
        <translation>全画面表示(&amp;F)</translation>
    </message>
    <message>
        <source>&amp;Hide Controls</source>
        <translation>コントロールを隠す(&amp;H)</translation>
    </message>
    <message>
        <source>Hide controls</source>
        <translation>コントロールを隠す</translation>
    </message>
    <message>
        <source>Clear all guides</source>
        <translation>すべてのガイドを消去</translation>
    </message>
    <message>
        <source>&amp;Online user guide</source>
        <translation>オンラインユーザーガイド(&amp;O)</translation>
    </message>
    <message>
        <source>&amp;Getting started...</source>
        <translation>はじめに(&amp;G)...</translation>
    </message>
    <message>
        <source>&amp;Check for updates...</source>
        <translation>更新を確認(&amp;C)...</translation>
    </message>
    <message>
        <source>&amp;Visit web site</source>
        <translation>Web サイトを開く(&amp;V)</translation>
    </message>
    <message>
        <source>&amp;Exit</source>
        <translation>終了(&amp;E)</translation>
    </message>
    <message>
        <source>Crop</source>
        <translation>切り抜き</translation>
    </message>
    <message>
        <source>Undo</source>
        <translation>元に戻す</translation>
    </message>
    <message>
        <source>Redo</source>
        <translation>やり直し</translation>
    </message>
    <message>
        <source>Close</source>
        <translation>閉じる</translation>
    </message>
    <message>
        <source>Browse...</source>
        <translation>ブラウズ...</translation>
    </message>
    <message>
        <source>Recent images</source>
        <translation>最近使った画像</translation>
    </message>
    <message>
        <source>Open folder...</source>
        <translation>フォルダーを開く...</translation>
    </message>
    <message>
        <source>Open recent folder</source>
        <translation>最近使ったフォルダー</translation>
    </message>
    <message>
        <source>Compare</source>
        <translation>比較</translation>
    </message>
    <message>
        <source>Compare with the original image</source>
        <translation>元の画像と比較</translation>
    </message>
    <message>
        <source>Side by side</source>
        <translation>並べて表示</translation>
    </message>
    <message>
        <source>Display corrected and initial image side by side</source>
        <translation>補正後と補正前の画像を並べて表示</translation>
    </message>
    <message>
        <source>Previous image</source>
        <translation>前の画像</translation>
    </message>
    <message>
        <source>Next image</source>
        <translation>次の画像</translation>
    </message>
    <message>
        <source>Fit</source>
        <translation>全体表示</translation>
    </message>
    <message>
        <source>Fit to screen</source>
        <translation>画面に合わせる</translation>
    </message>
    <message>
        <source>1:1</source>
        <translation>1:1</translation>
    </message>
    <message>
        <source>Zoom to 100 %</source>
        <translation>100 % で表示</translation>
    </message>
    <message>
        <source>MirrorH</source>
        <translation>左右反転</translation>
    </message>
    <message>
        <source>Flip image horizontally</source>
        <translation>画像を左右反転</translation>
    </message>
    <message>
        <source>MirrorV</source>
        <translation>上下反転</translation>
    </message>
    <message>
        <source>Flip image vertically</source>
        <translation>画像を上下反転</translation>
    </message>
    <message>
        <source>Rotate left</source>
        <translation>左に回転</translation>
    </message>
    <message>
        <source>Rotate right</source>
        <translation>右に回転</translation>
    </message>
    <message>
        <source>Grid</source>
        <translation>グリッド</translation>
    </message>
    <message>
        <source>Show Grid overlay</source>
        <translation>グリッドを表示</translation>
    </message>
    <message>
        <source>Show guides</source>
        <translation>ガイドを表示</translation>
    </message>
    <message>
        <source>Show/hide guides</source>
        <translation>ガイドの表示/非表示</translation>
    </message>
    <message>
        <source>Guides toolbar (show/hide)</source>
        <translation>ガイドツールバー (表示/非表示)</translation>
    </message>
</context>
<context>
    <name>NumberLineEdit</name>
    <message>
        <source>Allowed values are from %1 to %2</source>
        <translation>%1 から %2 までの値を入力できます</translation>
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
        <translation>起動時に表示:</translation>
    </message>
    <message>
        <source>Every time</source>
        <translation>毎回</translation>
    </message>
    <message>
        <source>Once a week</source>
        <translation>週に 1 回</translation>
    </message>
    <message>
        <source>For updates only</source>
        <translation>アップデート時のみ</translation>
    </message>
    <message>
        <source>Never</source>
        <translation>表示しない</translation>
    </message>
    <message>
        <source>Close</source>
        <translation>閉じる</translation>
    </message>
</context>
<context>
    <name>PictureOpening</name>
    <message>
        <source>Sorry, file could not be opened</source>
        <translation>ファイルを開けませんでした</translation>
    </message>
    <message>
        <source>Open Image</source>
        <translation>画像を開く</translation>
    </message>
    <message>
        <source>Sorry, but this file type is not supported. Please, try again.</source>
        <translation>このファイル形式には対応していません。別のファイルをお試しください。</translation>
    </message>
    <message>
        <source>The picture has been modified. Do you want to save changes?</source>
        <translation>画像が変更されています。変更を保存しますか？</translation>
    </message>
    <message>
        <source>Image can not be processed with current parameters</source>
        <translation>現在の設定では画像を処理できません</translation>
    </message>
    <message>
        <source>Perspective correction cannot be applied from current anchor points location</source>
        <translation>現在のアンカーポイントの位置では遠近補正を適用できません</translation>
    </message>
    <message>
        <source>%1 cannot find the EXIF data it needs in this file. It is probably not the original image file.</source>
        <translation>このファイルには %1 に必要な EXIF データがありません。元の画像ファイルではない可能性があります。</translation>
    </message>
</context>
<context>
    <name>PicturePage</name>
    <message>
        <source>Hide Grid overlay</source>
        <translation>グリッドを隠す</translation>
    </message>
    <message>
        <source>Show Grid overlay</source>
        <translation>グリッドを表示</translation>
    </message>
</context>
<context>
    <name>PictureSaving</name>
    <message>
        <source>The picture could not be saved.</source>
        <translation>画像を保存できませんでした。</translation>
    </message>
    <message>
        <source>Your image is not saved yet.</source>
        <translation>画像はまだ保存されていません。</translation>
    </message>
    <message>
        <source>Waiting for the folder “%1”.</source>
        <translation>フォルダー「%1」を待っています。</translation>
    </message>
    <message>
        <source>Some of your images are not saved yet.</source>
        <translation>まだ保存されていない画像があります。</translation>
    </message>
    <message>
        <source>Do you want to quit anyway?</source>
        <translation>それでも終了しますか？</translation>
    </message>
    <message>
        <source>Save File As</source>
        <translation>名前を付けて保存</translation>
    </message>
    <message>
        <source>Photoshop has been crashed. Would you like to save image to the file?</source>
        <translation>Photoshop がクラッシュしました。画像をファイルに保存しますか？</translation>
    </message>
    <message>
        <source>Writing “%1” was interrupted, and the file may be damaged now. A copy of the whole picture is here:</source>
        <translation>「%1」の書き込みが中断され、ファイルが破損している可能性があります。完全な画像のコピーはここにあります:</translation>
    </message>
    <message>
        <source>The picture is too large for a JPEG file, which can&apos;t have more than 65,500 pixels on a side. Please save it as TIFF.</source>
        <translation>画像が大きすぎるため、一辺が最大 65,500 ピクセルの JPEG ファイルには保存できません。TIFF で保存してください。</translation>
    </message>
    <message>
        <source>Another program has changed “%1” since you opened it. Those changes would be lost.</source>
        <translation>「%1」は、開いた後に別のプログラムによって変更されました。その変更は失われます。</translation>
    </message>
    <message>
        <source>“%1” holds more than the picture that you see: other pages, layers or a film. They would be lost.</source>
        <translation>「%1」には、表示されている画像のほかに、別のページ、レイヤー、または動画が含まれています。これらは失われます。</translation>
    </message>
    <message>
        <source>“%1” has printing colors (CMYK). They would become screen colors (RGB).</source>
        <translation>「%1」は印刷用カラー (CMYK) です。保存すると画面用カラー (RGB) に変換されます。</translation>
    </message>
    <message>
        <source>“%1” has transparent parts. They would become opaque.</source>
        <translation>「%1」には透明な部分があります。保存すると不透明になります。</translation>
    </message>
</context>
<context>
    <name>QAbstractFileIconProvider</name>
    <message>
        <source>Folder</source>
        <translation>フォルダー</translation>
    </message>
</context>
<context>
    <name>QFileDialog</name>
    <message>
        <source>%1 already exists.
Do you want to replace it?</source>
        <translation>%1 は既に存在します。
置き換えますか？</translation>
    </message>
</context>
<context>
    <name>QObject</name>
    <message>
        <source>Sorry, but this file type is not supported. Please, try again.</source>
        <translation>このファイル形式には対応していません。別のファイルでもう一度お試しください。</translation>
    </message>
    <message>
        <source>Sorry, but type of these files are not supported. Please, try again.</source>
        <translation>これらのファイル形式には対応していません。別のファイルを選択してください。</translation>
    </message>
    <message>
        <source>Error</source>
        <translation>エラー</translation>
    </message>
    <message>
        <source>Windows small space message on drive %1</source>
        <translation>ディスク %1 の空き容量が不足しているため、Juv Orthane 5 を起動できません。
不要なファイルを削除してから、もう一度お試しください。</translation>
    </message>
    <message>
        <source>Out of memory. Program will be closed.</source>
        <translation>使用できるメモリが不足しているため、Juv Orthane 5 を終了します。
ほかのプログラムを閉じてから、Juv Orthane 5 をもう一度起動してください。</translation>
    </message>
    <message>
        <source>%1 has run out of memory. The application may now become unstable. Please close %2 and Photoshop, quit all other programs running, and try again.</source>
        <translation>%1 のメモリが不足しました。動作が不安定になる可能性があります。%2 と Photoshop を閉じ、ほかのプログラムもすべて終了してから、もう一度お試しください。</translation>
    </message>
    <message>
        <source>Unhandled exception. Program will be closed.</source>
        <translation>予期しないエラーが発生したため、Juv Orthane 5 を終了します。</translation>
    </message>
    <message>
        <source>px</source>
        <translation>px</translation>
    </message>
    <message>
        <source>in</source>
        <translation>インチ</translation>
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
        <translation>線の色</translation>
    </message>
    <message>
        <source>Vertical level</source>
        <translation>垂直ガイド</translation>
    </message>
    <message>
        <source>Horizontal level</source>
        <translation>水平ガイド</translation>
    </message>
    <message>
        <source>Apply</source>
        <translation>適用</translation>
    </message>
    <message>
        <source>Reset</source>
        <translation>リセット</translation>
    </message>
</context>
<context>
    <name>WarpAnamorphosisOptions</name>
    <message>
        <source>Volume Deformation</source>
        <translation>立体のゆがみ</translation>
    </message>
    <message>
        <source>Diagonal</source>
        <translation>対角</translation>
    </message>
    <message>
        <source>Horizontal / Vertical</source>
        <translation>水平 / 垂直</translation>
    </message>
    <message>
        <source>Horizontal</source>
        <translation>水平</translation>
    </message>
    <message>
        <source>Vertical</source>
        <translation>垂直</translation>
    </message>
</context>
<context>
    <name>WarpFreeTransformOptions</name>
    <message>
        <source>Rotate</source>
        <translation>回転</translation>
    </message>
    <message>
        <source>Scale</source>
        <translation>拡大縮小</translation>
    </message>
    <message>
        <source>Move</source>
        <translation>移動</translation>
    </message>
</context>
<context>
    <name>WarpPerspectiveOptions</name>
    <message>
        <source>Invalid configuration</source>
        <translation>無効な配置</translation>
    </message>
    <message>
        <source>Force parallel</source>
        <translation>平行にする</translation>
    </message>
    <message>
        <source>8 points</source>
        <translation>8 点</translation>
    </message>
    <message>
        <source>Horizon</source>
        <translation>水平線</translation>
    </message>
    <message>
        <source>Draw 2 lines</source>
        <translation>線を 2 本引いてください</translation>
    </message>
    <message>
        <source>Draw 4 lines</source>
        <translation>線を 4 本引いてください</translation>
    </message>
    <message>
        <source>Draw a line</source>
        <translation>線を 1 本引いてください</translation>
    </message>
    <message>
        <source>Reset</source>
        <translation>リセット</translation>
    </message>
    <message>
        <source>Apply</source>
        <translation>適用</translation>
    </message>
</context>
<context>
    <name>WindowAppearance</name>
    <message>
        <source>&amp;Standard Display</source>
        <translation>標準表示(&amp;S)</translation>
    </message>
    <message>
        <source>&amp;Full Screen</source>
        <translation>全画面表示(&amp;F)</translation>
    </message>
</context>
<context>
    <name>aboutDlg</name>
    <message>
        <source>About %1</source>
        <translation>%1 について</translation>
    </message>
    <message>
        <source>Straight lines, true shapes</source>
        <translation>まっすぐな線、正しい形</translation>
    </message>
</context>
<context>
    <name>baseUIPanelWidget</name>
    <message>
        <source>Reset correction</source>
        <translation>補正をリセット</translation>
    </message>
</context>
<context>
    <name>preferences</name>
    <message>
        <source>About </source>
        <translation>情報: </translation>
    </message>
    <message>
        <source>Save</source>
        <translation>保存</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>キャンセル</translation>
    </message>
</context>
<context>
    <name>preferencesDlg</name>
    <message>
        <source>Preferences</source>
        <translation>環境設定</translation>
    </message>
    <message>
        <source>Close</source>
        <translation>閉じる</translation>
    </message>
    <message>
        <source>Language:</source>
        <translation>言語:</translation>
    </message>
    <message>
        <source>Background color</source>
        <translation>背景色</translation>
    </message>
    <message>
        <source>Overlay grid size</source>
        <translation>グリッドのサイズ</translation>
    </message>
    <message>
        <source>Display image size / Unit</source>
        <translation>画像サイズを表示</translation>
    </message>
    <message>
        <source>&lt;html&gt;&lt;head/&gt;&lt;body&gt;&lt;p&gt;Automatically check for updates every 24h &amp;nbsp;&amp;nbsp;&lt;a href=&quot;check&quot;&gt;Check now&lt;/a&gt;&lt;/p&gt;&lt;/body&gt;&lt;/html&gt;</source>
        <translation>&lt;html&gt;&lt;head/&gt;&lt;body&gt;&lt;p&gt;24 時間ごとにアップデートを確認 &amp;nbsp;&amp;nbsp;&lt;a href=&quot;check&quot;&gt;今すぐ確認&lt;/a&gt;&lt;/p&gt;&lt;/body&gt;&lt;/html&gt;</translation>
    </message>
    <message>
        <source>Send crash reports</source>
        <translation>クラッシュレポートを送信</translation>
    </message>
    <message>
        <source>Automatically check for updates</source>
        <translation>アップデートを自動的に確認</translation>
    </message>
</context>
</TS>
