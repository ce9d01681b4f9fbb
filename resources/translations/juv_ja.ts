<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="ja">
<context>
    <name>ARModel</name>
    <message>
        <source>Add Custom...</source>
        <translation>カスタムを追加…</translation>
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
    <name>BackgroundProgressWidget</name>
    <message>
        <source>Cancel</source>
        <translation>キャンセル</translation>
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
        <translation>64ビット</translation>
    </message>
    <message>
        <source>© Juv Labs. All rights reserved.</source>
        <translation>© Juv Labs. All rights reserved.</translation>
    </message>
</context>
<context>
    <name>CBackgroundSaverProgressWidget</name>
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
        <translation>削除したキャリブレーションモジュールは復元できません。</translation>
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
    <name>CJuvImageWrapper</name>
    <message>
        <source>This image cannot be processed since it was taken with a camera that is not supported by this version of %1.</source>
        <translation>この画像を撮影したカメラは、このバージョンの %1 に対応していないため、処理できません。</translation>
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
        <translation>Shift キーでカーソルがゆっくり動きます</translation>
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
    <name>NumberLineEdit</name>
    <message>
        <source>Allowed values are from %1 to %2</source>
        <translation>%1 から %2 までの値を入力できます</translation>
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
</TS>
