<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN">
<context>
    <name>ARModel</name>
    <message>
        <source>Add Custom...</source>
        <translation>添加自定义...</translation>
    </message>
</context>
<context>
    <name>ARWidget</name>
    <message>
        <source>Enter ratio (W/H)</source>
        <translation>输入比例（宽/高）</translation>
    </message>
</context>
<context>
    <name>AbstractWarpGridOptionsWidget</name>
    <message>
        <source>Sticky border</source>
        <translation>固定边缘</translation>
    </message>
    <message>
        <source>Propagation</source>
        <translation>影响范围</translation>
    </message>
</context>
<context>
    <name>BackgroundProgressWidget</name>
    <message>
        <source>Cancel</source>
        <translation>取消</translation>
    </message>
</context>
<context>
    <name>BrowserBar</name>
    <message>
        <source>Shooting date</source>
        <translation>拍摄日期</translation>
    </message>
    <message>
        <source>Modification date</source>
        <translation>修改日期</translation>
    </message>
    <message>
        <source>Alphabetical order</source>
        <translation>按名称</translation>
    </message>
    <message>
        <source>File type</source>
        <translation>文件类型</translation>
    </message>
    <message>
        <source>Ascending</source>
        <translation>升序</translation>
    </message>
    <message>
        <source>Descending</source>
        <translation>降序</translation>
    </message>
    <message>
        <source>Thumbnail size</source>
        <translation>缩略图大小</translation>
    </message>
    <message>
        <source>Sort by</source>
        <translation>排序方式</translation>
    </message>
</context>
<context>
    <name>BrowserPage</name>
    <message>
        <source>Image
browser</source>
        <translation>图像
浏览器</translation>
    </message>
    <message>
        <source>Recent
images</source>
        <translation>最近的
图像</translation>
    </message>
    <message>
        <source>Open new image</source>
        <translation>打开新图像</translation>
    </message>
    <message>
        <source>Open folder</source>
        <translation>打开文件夹</translation>
    </message>
    <message>
        <source>Some pictures in this folder can&apos;t be shown, because their names aren&apos;t UTF-8. Please rename them in the file manager.</source>
        <translation>此文件夹中的部分图像名称不是 UTF-8 编码，因此无法显示。请在文件管理器中重命名。</translation>
    </message>
    <message>
        <source>You have no image history yet</source>
        <translation>尚无图像历史记录</translation>
    </message>
    <message>
        <source>No image found in current directory</source>
        <translation>当前文件夹中没有图像</translation>
    </message>
    <message>
        <source>The selected image could not be found. Please check that the file was not moved and that the disk is connected.</source>
        <translation>找不到所选图像。请检查文件是否已移动，以及磁盘是否已连接。</translation>
    </message>
    <message>
        <source>Return to image browser</source>
        <translation>返回图像浏览器</translation>
    </message>
    <message>
        <source>Return to recent images</source>
        <translation>返回最近的图像</translation>
    </message>
    <message>
        <source>No path defined</source>
        <translation>未定义路径</translation>
    </message>
    <message>
        <source>The selected folder could not be found. Please check that the folder was not moved and that the disk is connected.</source>
        <translation>找不到所选文件夹。请检查文件夹是否已移动，以及磁盘是否已连接。</translation>
    </message>
</context>
<context>
    <name>CAboutDlg</name>
    <message>
        <source>Version</source>
        <translation>版本</translation>
    </message>
    <message>
        <source>Build</source>
        <translation>内部版本</translation>
    </message>
    <message>
        <source>64 bit</source>
        <translation>64 位</translation>
    </message>
    <message>
        <source>© Juv Labs. All rights reserved.</source>
        <translation>© Juv Labs。保留所有权利。</translation>
    </message>
</context>
<context>
    <name>CAnamorphosisCorrection</name>
    <message>
        <source>VOLUME SKEW</source>
        <translation>体积变形</translation>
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
        <translation>对角线</translation>
    </message>
    <message>
        <source>Horizontal intensity</source>
        <translation>水平强度</translation>
    </message>
    <message>
        <source>Vertical intensity</source>
        <translation>垂直强度</translation>
    </message>
    <message>
        <source>Intensity</source>
        <translation>强度</translation>
    </message>
    <message>
        <source>EXIF data present in this image did not allow for a fully automated correction. Please use the &quot;Intensity&quot; slider to more accurately recover the proportions of the image.</source>
        <translation>此图像的 EXIF 数据不足以进行全自动校正。请使用“强度”滑块更准确地恢复图像的比例。</translation>
    </message>
    <message>
        <source>OK</source>
        <translation>确定</translation>
    </message>
</context>
<context>
    <name>CApplication</name>
    <message>
        <source>Sorry but this application doesn&apos;t support opening multiply images</source>
        <translation>抱歉，无法同时打开多张图像</translation>
    </message>
</context>
<context>
    <name>CBackgroundSaverProgressWidget</name>
    <message>
        <source>Save File As</source>
        <translation>另存为</translation>
    </message>
    <message>
        <source>Saving %1 of %2</source>
        <translation>正在保存第 %1 张，共 %2 张</translation>
    </message>
    <message>
        <source>Show %1 error</source>
        <translation>显示 %1 个错误</translation>
    </message>
    <message>
        <source>Show %1 errors</source>
        <translation>显示 %1 个错误</translation>
    </message>
    <message>
        <source>Canceled</source>
        <translation>已取消</translation>
    </message>
    <message>
        <source>Done</source>
        <translation>完成</translation>
    </message>
</context>
<context>
    <name>CBaseApplication</name>
    <message>
        <source>Cannot find resource package for blur shapes at %1.
Please, reinstall the application.</source>
        <translation>在 %1 中找不到模糊形状资源包。
请重新安装应用程序。</translation>
    </message>
</context>
<context>
    <name>CBaseCorrectionToolPane</name>
    <message>
        <source>Reset</source>
        <translation>重置</translation>
    </message>
    <message>
        <source>Apply</source>
        <translation>应用</translation>
    </message>
</context>
<context>
    <name>CBaseGraphicsView</name>
    <message>
        <source>Before</source>
        <translation>校正前</translation>
    </message>
    <message>
        <source>After</source>
        <translation>校正后</translation>
    </message>
</context>
<context>
    <name>CCafDeleteUndoCommand</name>
    <message>
        <source>The deleted calibration module can&apos;t be restored.</source>
        <translation>已删除的 Calibrum 模块无法恢复。</translation>
    </message>
</context>
<context>
    <name>CCafDialog</name>
    <message>
        <source>Open original image</source>
        <translation>打开原始图像</translation>
    </message>
    <message>
        <source>Images</source>
        <translation>图像</translation>
    </message>
    <message>
        <source>File does not contain any valid EXIF data</source>
        <translation>文件不包含有效的 EXIF 数据</translation>
    </message>
    <message>
        <source>OK</source>
        <translation>确定</translation>
    </message>
    <message>
        <source>Choose the module that fits your lens:</source>
        <translation>请选择与您的镜头匹配的模块：</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>取消</translation>
    </message>
    <message>
        <source>The module is being downloaded...</source>
        <translation>正在下载模块...</translation>
    </message>
    <message>
        <source>The module could not be downloaded. Please, try again later.</source>
        <translation>无法下载模块。请稍后重试。</translation>
    </message>
</context>
<context>
    <name>CCheckForUpdateManager</name>
    <message>
        <source>No service for updates is set.</source>
        <translation>未设置更新服务。</translation>
    </message>
    <message>
        <source>The service for updates can&apos;t be reached.</source>
        <translation>无法连接更新服务。</translation>
    </message>
    <message>
        <source>The answer of the service for updates can&apos;t be read.</source>
        <translation>无法读取更新服务的响应。</translation>
    </message>
    <message>
        <source>You have the newest version.</source>
        <translation>您使用的是最新版本。</translation>
    </message>
    <message>
        <source>Version %1 is available. Do you want to read about it?</source>
        <translation>版本 %1 已发布。要了解详情吗？</translation>
    </message>
</context>
<context>
    <name>CCropCorrection</name>
    <message>
        <source>Crop</source>
        <translation>裁剪</translation>
    </message>
</context>
<context>
    <name>CCropSettings</name>
    <message>
        <source>Auto</source>
        <translation>自动</translation>
    </message>
    <message>
        <source>Crop (C)</source>
        <translation>裁剪 (C)</translation>
    </message>
    <message>
        <source>Aspect Ratio</source>
        <translation>宽高比</translation>
    </message>
    <message>
        <source>Constrain to image</source>
        <translation>限制在图像内</translation>
    </message>
    <message>
        <source>Unconstrained</source>
        <translation>不限制</translation>
    </message>
    <message>
        <source>Preserve</source>
        <translation>保持</translation>
    </message>
    <message>
        <source>Automatic mode is only available for Perspective and Horizon tool</source>
        <translation>自动模式仅适用于透视和地平线工具</translation>
    </message>
</context>
<context>
    <name>CCropToolPane</name>
    <message>
        <source>Show grid</source>
        <translation>显示网格</translation>
    </message>
    <message>
        <source>Mask opacity</source>
        <translation>蒙版不透明度</translation>
    </message>
</context>
<context>
    <name>CDistortionCorrection</name>
    <message>
        <source>DISTORTION</source>
        <translation>畸变</translation>
    </message>
</context>
<context>
    <name>CDistortionSettings</name>
    <message>
        <source>The calibration module can&apos;t be deleted, because no copy can be kept to bring it back.</source>
        <translation>无法保留用于恢复的副本，因此不能删除 Calibrum 模块。</translation>
    </message>
    <message>
        <source>The automated distortion correction needs information from the original image file before it can be applied.</source>
        <translation>自动畸变校正需要原始图像文件中的信息才能应用。</translation>
    </message>
    <message>
        <source>Open original image</source>
        <translation>打开原始图像</translation>
    </message>
    <message>
        <source>No Calibrum module is available to correct this image.</source>
        <translation>没有可用于校正此图像的 Calibrum 模块。</translation>
    </message>
    <message>
        <source>OK</source>
        <translation>确定</translation>
    </message>
    <message>
        <source>Several possible Calibrum Modules are available to correct Distortion on this image.</source>
        <translation>有多个 Calibrum 模块可用于校正此图像的畸变。</translation>
    </message>
    <message>
        <source>Choose module</source>
        <translation>选择模块</translation>
    </message>
    <message>
        <source>A Calibrum Module must be downloaded for this image.</source>
        <translation>需要为此图像下载 Calibrum 模块。</translation>
    </message>
    <message>
        <source>Download module</source>
        <translation>下载模块</translation>
    </message>
    <message>
        <source>Auto</source>
        <translation>自动</translation>
    </message>
    <message>
        <source>Automatic with Calibrum Module</source>
        <translation>使用 Calibrum 模块自动校正</translation>
    </message>
    <message>
        <source>Manual</source>
        <translation>手动</translation>
    </message>
    <message>
        <source>Intensity</source>
        <translation>强度</translation>
    </message>
    <message>
        <source>Barrel</source>
        <translation>桶形</translation>
    </message>
    <message>
        <source>Pincushion</source>
        <translation>枕形</translation>
    </message>
    <message>
        <source>FishEye</source>
        <translation>鱼眼</translation>
    </message>
</context>
<context>
    <name>CErrorDialog</name>
    <message>
        <source>the input image could not be found.</source>
        <translation>找不到原始图像。</translation>
    </message>
    <message>
        <source>a file with the same name already exists in the destination folder.</source>
        <translation>目标文件夹中已有同名文件。</translation>
    </message>
    <message>
        <source>there&apos;s no more space on the destination drive.</source>
        <translation>目标驱动器空间不足。</translation>
    </message>
    <message>
        <source>the destination folder is write protected.</source>
        <translation>目标文件夹有写保护。</translation>
    </message>
    <message>
        <source>the destination folder couldn&apos;t be found.</source>
        <translation>找不到目标文件夹。</translation>
    </message>
    <message>
        <source>there&apos;s not enough memory. Please close other programs and try again.</source>
        <translation>内存不足。请关闭其他程序后重试。</translation>
    </message>
    <message>
        <source>another program has changed the input image.</source>
        <translation>其他程序更改了输入图像。</translation>
    </message>
    <message>
        <source>the operation was canceled.</source>
        <translation>操作已取消。</translation>
    </message>
    <message>
        <source>a processing error occurred.</source>
        <translation>处理时出错。</translation>
    </message>
    <message>
        <source>1 image couldn&apos;t be saved as </source>
        <translation>有 1 张图像无法保存：</translation>
    </message>
    <message>
        <source>%1 images couldn&apos;t be saved as </source>
        <translation>有 %1 张图像无法保存：</translation>
    </message>
    <message>
        <source>Save again</source>
        <translation>重新保存</translation>
    </message>
    <message>
        <source>Save as...</source>
        <translation>另存为...</translation>
    </message>
</context>
<context>
    <name>CFileDataModel</name>
    <message>
        <source>Invalid file format</source>
        <translation>文件格式无效</translation>
    </message>
    <message>
        <source>A file with the same name already exists in this folder</source>
        <translation>此文件夹中已有同名文件</translation>
    </message>
    <message>
        <source>This file cannot currently be modified</source>
        <translation>当前无法修改此文件</translation>
    </message>
</context>
<context>
    <name>CFolderPathCtrl</name>
    <message>
        <source>The selected folder could not be found. Please check that the folder was not moved and that the disk is connected.</source>
        <translation>找不到所选文件夹。请检查文件夹是否已移动以及磁盘是否已连接。</translation>
    </message>
    <message>
        <source>Open</source>
        <translation>打开</translation>
    </message>
    <message>
        <source>Open in file manager</source>
        <translation>在文件管理器中打开</translation>
    </message>
</context>
<context>
    <name>CHorizonCorrection</name>
    <message>
        <source>HORIZON</source>
        <translation>地平线</translation>
    </message>
</context>
<context>
    <name>CHorizonSettings</name>
    <message>
        <source>The horizon of this image could not be automatically corrected.</source>
        <translation>无法自动校正此图像的地平线。</translation>
    </message>
    <message>
        <source>Auto</source>
        <translation>自动</translation>
    </message>
    <message>
        <source>Horizontal level</source>
        <translation>水平校正</translation>
    </message>
    <message>
        <source>Vertical level</source>
        <translation>垂直校正</translation>
    </message>
    <message>
        <source>Rotation</source>
        <translation>旋转</translation>
    </message>
</context>
<context>
    <name>CJuvImageWrapper</name>
    <message>
        <source>This image cannot be processed since it was taken with a camera that is not supported by this version of %1.</source>
        <translation>拍摄此图像的相机不受此版本的 %1 支持，因此无法处理。</translation>
    </message>
    <message>
        <source>There is not enough memory for this picture. Please close other programs and try again.</source>
        <translation>内存不足，无法处理此图像。请关闭其他程序后重试。</translation>
    </message>
    <message>
        <source>This image is too small. Each side must have at least %1 pixels.</source>
        <translation>此图像太小。每条边至少需要 %1 像素。</translation>
    </message>
</context>
<context>
    <name>CKeystoningCorrection</name>
    <message>
        <source>PERSPECTIVE</source>
        <translation>透视</translation>
    </message>
</context>
<context>
    <name>CKeystoningSettings</name>
    <message>
        <source>The perspective of this image could not be automatically corrected.</source>
        <translation>无法自动校正此图像的透视。</translation>
    </message>
    <message>
        <source>Auto</source>
        <translation>自动</translation>
    </message>
    <message>
        <source>Force vertical parallel</source>
        <translation>强制垂直线平行</translation>
    </message>
    <message>
        <source>Force horizontal parallel</source>
        <translation>强制水平线平行</translation>
    </message>
    <message>
        <source>Force Rectangle</source>
        <translation>强制矩形</translation>
    </message>
    <message>
        <source>8 points</source>
        <translation>8 点</translation>
    </message>
    <message>
        <source>Auto correct</source>
        <translation>自动校正</translation>
    </message>
    <message>
        <source>Verticals &amp; Horizontals</source>
        <translation>垂直线和水平线</translation>
    </message>
    <message>
        <source>Verticals only</source>
        <translation>仅垂直线</translation>
    </message>
    <message>
        <source>Horizontals only</source>
        <translation>仅水平线</translation>
    </message>
    <message>
        <source>Intensity</source>
        <translation>强度</translation>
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
        <translation>水平 / 垂直比例</translation>
    </message>
    <message>
        <source>EXIF data present in this image did not allow for a fully automated correction. Please use the &quot;Ratio&quot; slider to more accurately recover the proportions of the image.</source>
        <translation>此图像的 EXIF 数据不足以进行全自动校正。请使用“水平 / 垂直比例”滑块更准确地恢复图像的比例。</translation>
    </message>
    <message>
        <source>OK</source>
        <translation>确定</translation>
    </message>
</context>
<context>
    <name>CKeystoningToolPane</name>
    <message>
        <source>Automatic preview</source>
        <translation>自动预览</translation>
    </message>
    <message>
        <source>Vertical lines</source>
        <translation>垂直线</translation>
    </message>
</context>
<context>
    <name>CLanguageManager</name>
    <message>
        <source>language name</source>
        <translation>简体中文</translation>
    </message>
    <message>
        <source>language number</source>
        <translation>2052</translation>
    </message>
</context>
<context>
    <name>CLoupeGraphicsItem</name>
    <message>
        <source>Press Shift to slow cursor</source>
        <translation>按住 Shift 键可减慢光标</translation>
    </message>
</context>
<context>
    <name>CMainWindow</name>
    <message>
        <source>Sorry but this application doesn&apos;t support opening multiply images</source>
        <translation>抱歉，不支持同时打开多张图像</translation>
    </message>
</context>
<context>
    <name>CMessageBox</name>
    <message>
        <source>OK</source>
        <translation>确定</translation>
    </message>
    <message>
        <source>Close</source>
        <translation>关闭</translation>
    </message>
    <message>
        <source>Yes</source>
        <translation>是</translation>
    </message>
    <message>
        <source>No</source>
        <translation>否</translation>
    </message>
    <message>
        <source>Remember my choice</source>
        <translation>记住我的选择</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>取消</translation>
    </message>
    <message>
        <source>Don&apos;t save</source>
        <translation>不保存</translation>
    </message>
    <message>
        <source>Save</source>
        <translation>保存</translation>
    </message>
    <message>
        <source>Rotate</source>
        <translation>旋转</translation>
    </message>
    <message>
        <source>Don&apos;t quit</source>
        <translation>不退出</translation>
    </message>
    <message>
        <source>Quit without saving</source>
        <translation>不保存并退出</translation>
    </message>
    <message>
        <source>Overwrite</source>
        <translation>覆盖</translation>
    </message>
    <message>
        <source>Save a copy</source>
        <translation>保存副本</translation>
    </message>
    <message>
        <source>Delete the copy</source>
        <translation>删除副本</translation>
    </message>
    <message>
        <source>Put back</source>
        <translation>放回原处</translation>
    </message>
    <message>
        <source>Later</source>
        <translation>稍后</translation>
    </message>
</context>
<context>
    <name>CNativeDialogs</name>
    <message>
        <source>Select Folder</source>
        <translation>选择文件夹</translation>
    </message>
    <message>
        <source>Image Files</source>
        <translation>图像文件</translation>
    </message>
</context>
<context>
    <name>COutsidePanelWidget</name>
    <message>
        <source>Expand</source>
        <translation>展开</translation>
    </message>
    <message>
        <source>Collapse</source>
        <translation>折叠</translation>
    </message>
</context>
<context>
    <name>CProgressLabel</name>
    <message>
        <source>Processing</source>
        <translation>正在处理</translation>
    </message>
</context>
<context>
    <name>CRemainingTimer</name>
    <message>
        <source>About 1 second remaining</source>
        <translation>大约还剩 1 秒</translation>
    </message>
    <message>
        <source>About %1 seconds remaining</source>
        <translation>大约还剩 %1 秒</translation>
    </message>
    <message>
        <source>About 1 minute remaining</source>
        <translation>大约还剩 1 分钟</translation>
    </message>
    <message>
        <source>About %1 minutes remaining</source>
        <translation>大约还剩 %1 分钟</translation>
    </message>
    <message>
        <source>Less than %1 hours remaining</source>
        <translation>剩余不到 %1 小时</translation>
    </message>
    <message>
        <source>About 1 hour remaining</source>
        <translation>大约还剩 1 小时</translation>
    </message>
    <message>
        <source>About %1 hours remaining</source>
        <translation>大约还剩 %1 小时</translation>
    </message>
</context>
<context>
    <name>CRulerTool</name>
    <message>
        <source>Create vertical guide</source>
        <translation>创建垂直参考线</translation>
    </message>
    <message>
        <source>Create horizontal guide</source>
        <translation>创建水平参考线</translation>
    </message>
    <message>
        <source>Hide guides</source>
        <translation>隐藏参考线</translation>
    </message>
    <message>
        <source>Show guides</source>
        <translation>显示参考线</translation>
    </message>
</context>
<context>
    <name>CThumbnailsView</name>
    <message>
        <source>Open</source>
        <translation>打开</translation>
    </message>
    <message>
        <source>Rename</source>
        <translation>重命名</translation>
    </message>
    <message>
        <source>Delete</source>
        <translation>删除</translation>
    </message>
    <message>
        <source>Display in Explorer</source>
        <translation>在文件管理器中显示</translation>
    </message>
    <message>
        <source>Do you really want to move &quot;%1&quot; to the trash?</source>
        <translation>确定要将“%1”移到回收站吗？</translation>
    </message>
    <message>
        <source>Trash not found.</source>
        <translation>找不到回收站。</translation>
    </message>
    <message>
        <source>File could not be moved to the trash.</source>
        <translation>无法将文件移到回收站。</translation>
    </message>
</context>
<context>
    <name>CTiltShiftCorrection</name>
    <message>
        <source>MINIATURE EFFECT</source>
        <translation>微缩效果</translation>
    </message>
</context>
<context>
    <name>CTiltShiftSettings</name>
    <message>
        <source>Miniature effect</source>
        <translation>微缩效果</translation>
    </message>
    <message>
        <source>Blur shape</source>
        <translation>模糊形状</translation>
    </message>
    <message>
        <source>Symmetric position</source>
        <translation>位置对称</translation>
    </message>
    <message>
        <source>Symmetric blur</source>
        <translation>模糊对称</translation>
    </message>
    <message>
        <source>Circular</source>
        <translation>圆形</translation>
    </message>
    <message>
        <source>Circular soft</source>
        <translation>圆形（柔和）</translation>
    </message>
    <message>
        <source>Circular sharp</source>
        <translation>圆形（锐利）</translation>
    </message>
    <message>
        <source>6 Blades</source>
        <translation>6 片光圈</translation>
    </message>
    <message>
        <source>8 Blades</source>
        <translation>8 片光圈</translation>
    </message>
    <message>
        <source>9 Blades</source>
        <translation>9 片光圈</translation>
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
        <translation>无法用当前参数处理图像</translation>
    </message>
    <message>
        <source>Modifying the grid density will reset all points to their initial state.&lt;br /&gt;Do You want to proceed?</source>
        <translation>更改网格密度会将所有点恢复到初始位置。&lt;br /&gt;是否继续？</translation>
    </message>
</context>
<context>
    <name>CWarpSettings</name>
    <message>
        <source>Grid</source>
        <translation>网格</translation>
    </message>
    <message>
        <source>Custom</source>
        <translation>自定义</translation>
    </message>
    <message>
        <source>Rows &amp; Columns</source>
        <translation>行和列</translation>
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
        <translation>链接</translation>
    </message>
    <message>
        <source>Unlink</source>
        <translation>取消链接</translation>
    </message>
    <message>
        <source>Subdivide</source>
        <translation>细分</translation>
    </message>
    <message>
        <source>Merge</source>
        <translation>合并</translation>
    </message>
</context>
<context>
    <name>CWarpToolPane</name>
    <message>
        <source>Grid Color</source>
        <translation>网格颜色</translation>
    </message>
    <message>
        <source>Mode</source>
        <translation>模式</translation>
    </message>
    <message>
        <source>Free Transform</source>
        <translation>自由变换</translation>
    </message>
    <message>
        <source>Perspective</source>
        <translation>透视</translation>
    </message>
    <message>
        <source>Volume Deformation</source>
        <translation>体积变形</translation>
    </message>
    <message>
        <source>Show settings</source>
        <translation>显示设置</translation>
    </message>
</context>
<context>
    <name>CrashPostDialog</name>
    <message>
        <source>Juv Orthane has ended unexpectedly</source>
        <translation>Juv Orthane 意外退出</translation>
    </message>
    <message>
        <source>We are sorry. A report helps us to find the cause. It holds these files, and nothing else:</source>
        <translation>非常抱歉。报告有助于我们查明原因，其中仅包含以下文件：</translation>
    </message>
    <message>
        <source>Contents of the report</source>
        <translation>报告内容</translation>
    </message>
    <message>
        <source>What were you doing when it happened?</source>
        <translation>当时您在做什么？</translation>
    </message>
    <message>
        <source>E-mail address, if we may ask you about it:</source>
        <translation>电子邮件地址（如果我们可以联系您）：</translation>
    </message>
    <message>
        <source>Don&apos;t send</source>
        <translation>不发送</translation>
    </message>
    <message>
        <source>Your user identifier: %1</source>
        <translation>您的用户标识：%1</translation>
    </message>
    <message>
        <source>Send</source>
        <translation>发送</translation>
    </message>
    <message>
        <source>Keep as a file</source>
        <translation>保留为文件</translation>
    </message>
    <message>
        <source>Close</source>
        <translation>关闭</translation>
    </message>
    <message>
        <source>The report could not be written.</source>
        <translation>无法写入报告。</translation>
    </message>
    <message>
        <source>Sending...</source>
        <translation>正在发送...</translation>
    </message>
    <message>
        <source>The report could not be sent. It is kept in %1</source>
        <translation>无法发送报告，已保存在 %1</translation>
    </message>
</context>
<context>
    <name>CustomFileSystemModel</name>
    <message>
        <source>File system</source>
        <translation>文件系统</translation>
    </message>
</context>
<context>
    <name>DirTreeView</name>
    <message>
        <source>Open in Explorer WIN</source>
        <translation>在文件管理器中打开</translation>
    </message>
    <message>
        <source>CreateFolderPH</source>
        <translation>新建文件夹</translation>
    </message>
    <message>
        <source>RenameFolderPH</source>
        <translation>重命名文件夹</translation>
    </message>
    <message>
        <source>New folder</source>
        <translation>新建文件夹</translation>
    </message>
</context>
<context>
    <name>DistortionOutsideWidget</name>
    <message>
        <source>Delete current Calibrum Module</source>
        <translation>删除当前 Calibrum 模块</translation>
    </message>
</context>
<context>
    <name>EditorPanels</name>
    <message>
        <source>&amp;Hide Controls</source>
        <translation>隐藏控件(&amp;H)</translation>
    </message>
    <message>
        <source>&amp;Show Controls</source>
        <translation>显示控件(&amp;S)</translation>
    </message>
    <message>
        <source>Reset all</source>
        <translation>全部重置</translation>
    </message>
    <message>
        <source>Reset all tools</source>
        <translation>重置所有工具</translation>
    </message>
</context>
<context>
    <name>ErrorDialog</name>
    <message>
        <source>Close</source>
        <translation>关闭</translation>
    </message>
    <message>
        <source>What went wrong?</source>
        <translation>出了什么问题？</translation>
    </message>
</context>
<context>
    <name>FileDialogUtils</name>
    <message>
        <source>%1 Image files</source>
        <translation>%1 图像文件</translation>
    </message>
    <message>
        <source>Image files</source>
        <translation>图像文件</translation>
    </message>
</context>
<context>
    <name>FileSaveDialog</name>
    <message>
        <source>JPEG quality:</source>
        <translation>JPEG 质量：</translation>
    </message>
    <message>
        <source>TIFF quality:</source>
        <translation>TIFF 质量：</translation>
    </message>
    <message>
        <source>converted and compressed</source>
        <translation>8 位，压缩</translation>
    </message>
    <message>
        <source>converted</source>
        <translation>8 位</translation>
    </message>
    <message>
        <source>normal</source>
        <translation>不变</translation>
    </message>
    <message>
        <source>Ok</source>
        <translation>确定</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>取消</translation>
    </message>
</context>
<context>
    <name>ForeignNames</name>
    <message>
        <source>“%1” can&apos;t be opened, because its name or that of its folder isn&apos;t UTF-8. Please rename it in the file manager.</source>
        <translation>无法打开“%1”，因为文件或其所在文件夹的名称不是 UTF-8 编码。请在文件管理器中重命名。</translation>
    </message>
</context>
<context>
    <name>HelpMenu</name>
    <message>
        <source>Make Crash</source>
        <translation>触发崩溃</translation>
    </message>
    <message>
        <source>Crash image saver</source>
        <translation>使保存程序崩溃</translation>
    </message>
</context>
<context>
    <name>HostWarningDlg</name>
    <message>
        <source>Open original image</source>
        <translation>打开原始图像</translation>
    </message>
    <message>
        <source>Your image cannot be modified.</source>
        <translation>无法使用 Juv Orthane 5 修改您的图像。</translation>
    </message>
    <message>
        <source>Why cannot I save with this host application?</source>
        <translation>为什么无法在此宿主应用程序中保存我的修改？</translation>
    </message>
    <message>
        <source>Unfortunately this plugin cannot be used as a plugin for this host application.</source>
        <translation>很抱歉，Juv Orthane 5 无法用作此宿主应用程序的插件。它会改变图像的尺寸，而当前的宿主应用程序不支持此操作。
您仍可以试用本软件及其功能，但无法保存所做的更改。
Juv Orthane 5 也可以作为独立应用程序使用。</translation>
    </message>
    <message>
        <source>Quit</source>
        <translation>退出</translation>
    </message>
    <message>
        <source>Try</source>
        <translation>试用</translation>
    </message>
</context>
<context>
    <name>LineToolPane</name>
    <message>
        <source>Line Color</source>
        <translation>线条颜色</translation>
    </message>
    <message>
        <source>Preview</source>
        <translation>预览</translation>
    </message>
</context>
<context>
    <name>LoadingLabel</name>
    <message>
        <source>Loading: %1 % (Esc cancels)</source>
        <translation>正在加载：%1 %（按 Esc 取消）</translation>
    </message>
</context>
<context>
    <name>MainWindow</name>
    <message>
        <source>Open folder</source>
        <translation>打开文件夹</translation>
    </message>
    <message>
        <source>Preferences</source>
        <translation>首选项</translation>
    </message>
    <message>
        <source>Online user guide</source>
        <translation>在线用户指南</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>取消</translation>
    </message>
    <message>
        <source>Save</source>
        <translation>保存</translation>
    </message>
    <message>
        <source>F&amp;ile</source>
        <translation>文件(&amp;F)</translation>
    </message>
    <message>
        <source>&amp;Edit</source>
        <translation>编辑(&amp;E)</translation>
    </message>
    <message>
        <source>&amp;Display</source>
        <translation>显示(&amp;D)</translation>
    </message>
    <message>
        <source>He&amp;lp</source>
        <translation>帮助(&amp;L)</translation>
    </message>
    <message>
        <source>Tools</source>
        <translation>工具</translation>
    </message>
    <message>
        <source>&amp;About</source>
        <translation>关于(&amp;A)</translation>
    </message>
    <message>
        <source>&amp;Corvane</source>
        <translation>Co&amp;rvane</translation>
    </message>
    <message>
        <source>&amp;Open...</source>
        <translation>打开(&amp;O)...</translation>
    </message>
    <message>
        <source>&amp;Save</source>
        <translation>保存(&amp;S)</translation>
    </message>
    <message>
        <source>Save &amp;As...</source>
        <translation>另存为(&amp;A)...</translation>
    </message>
    <message>
        <source>&amp;Preferences</source>
        <translation>首选项(&amp;P)</translation>
    </message>
    <message>
        <source>&amp;Full Screen</source>
        <translation>全屏(&amp;F)</translation>
    </message>
    <message>
        <source>&amp;Hide Controls</source>
        <translation>隐藏控件(&amp;H)</translation>
    </message>
    <message>
        <source>Hide controls</source>
        <translation>隐藏控件</translation>
    </message>
    <message>
        <source>Clear all guides</source>
        <translation>清除所有参考线</translation>
    </message>
    <message>
        <source>&amp;Online user guide</source>
        <translation>在线用户指南(&amp;O)</translation>
    </message>
    <message>
        <source>&amp;Getting started...</source>
        <translation>入门(&amp;G)...</translation>
    </message>
    <message>
        <source>&amp;Check for updates...</source>
        <translation>检查更新(&amp;C)...</translation>
    </message>
    <message>
        <source>&amp;Visit web site</source>
        <translation>访问网站(&amp;V)</translation>
    </message>
    <message>
        <source>&amp;Exit</source>
        <translation>退出(&amp;E)</translation>
    </message>
    <message>
        <source>Crop</source>
        <translation>裁剪</translation>
    </message>
    <message>
        <source>Undo</source>
        <translation>撤消</translation>
    </message>
    <message>
        <source>Redo</source>
        <translation>重做</translation>
    </message>
    <message>
        <source>Close</source>
        <translation>关闭</translation>
    </message>
    <message>
        <source>Browse...</source>
        <translation>浏览...</translation>
    </message>
    <message>
        <source>Recent images</source>
        <translation>最近的图像</translation>
    </message>
    <message>
        <source>Open folder...</source>
        <translation>打开文件夹...</translation>
    </message>
    <message>
        <source>Open recent folder</source>
        <translation>打开最近的文件夹</translation>
    </message>
    <message>
        <source>Compare</source>
        <translation>比较</translation>
    </message>
    <message>
        <source>Compare with the original image</source>
        <translation>与原始图像比较</translation>
    </message>
    <message>
        <source>Side by side</source>
        <translation>并排</translation>
    </message>
    <message>
        <source>Display corrected and initial image side by side</source>
        <translation>并排显示校正后的图像和原始图像</translation>
    </message>
    <message>
        <source>Previous image</source>
        <translation>上一张图像</translation>
    </message>
    <message>
        <source>Next image</source>
        <translation>下一张图像</translation>
    </message>
    <message>
        <source>Fit</source>
        <translation>适合</translation>
    </message>
    <message>
        <source>Fit to screen</source>
        <translation>适合屏幕</translation>
    </message>
    <message>
        <source>1:1</source>
        <translation>1:1</translation>
    </message>
    <message>
        <source>Zoom to 100 %</source>
        <translation>缩放到 100 %</translation>
    </message>
    <message>
        <source>MirrorH</source>
        <translation>水平翻转</translation>
    </message>
    <message>
        <source>Flip image horizontally</source>
        <translation>水平翻转图像</translation>
    </message>
    <message>
        <source>MirrorV</source>
        <translation>垂直翻转</translation>
    </message>
    <message>
        <source>Flip image vertically</source>
        <translation>垂直翻转图像</translation>
    </message>
    <message>
        <source>Rotate left</source>
        <translation>向左旋转</translation>
    </message>
    <message>
        <source>Rotate right</source>
        <translation>向右旋转</translation>
    </message>
    <message>
        <source>Grid</source>
        <translation>网格</translation>
    </message>
    <message>
        <source>Show Grid overlay</source>
        <translation>显示网格</translation>
    </message>
    <message>
        <source>Show guides</source>
        <translation>显示参考线</translation>
    </message>
    <message>
        <source>Show/hide guides</source>
        <translation>显示/隐藏参考线</translation>
    </message>
    <message>
        <source>Guides toolbar (show/hide)</source>
        <translation>参考线工具栏（显示/隐藏）</translation>
    </message>
</context>
<context>
    <name>NumberLineEdit</name>
    <message>
        <source>Allowed values are from %1 to %2</source>
        <translation>允许的值为 %1 到 %2</translation>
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
        <translation>启动时显示：</translation>
    </message>
    <message>
        <source>Every time</source>
        <translation>每次</translation>
    </message>
    <message>
        <source>Once a week</source>
        <translation>每周一次</translation>
    </message>
    <message>
        <source>For updates only</source>
        <translation>仅在更新后</translation>
    </message>
    <message>
        <source>Never</source>
        <translation>从不</translation>
    </message>
    <message>
        <source>Close</source>
        <translation>关闭</translation>
    </message>
</context>
<context>
    <name>PictureOpening</name>
    <message>
        <source>Sorry, file could not be opened</source>
        <translation>抱歉，无法打开文件</translation>
    </message>
    <message>
        <source>Open Image</source>
        <translation>打开图像</translation>
    </message>
    <message>
        <source>Sorry, but this file type is not supported. Please, try again.</source>
        <translation>抱歉，不支持此文件类型。请重试。</translation>
    </message>
    <message>
        <source>The picture has been modified. Do you want to save changes?</source>
        <translation>图像已修改。是否保存更改？</translation>
    </message>
    <message>
        <source>Image can not be processed with current parameters</source>
        <translation>无法使用当前参数处理图像</translation>
    </message>
    <message>
        <source>Perspective correction cannot be applied from current anchor points location</source>
        <translation>无法根据当前锚点位置应用透视校正</translation>
    </message>
    <message>
        <source>%1 cannot find the EXIF data it needs in this file. It is probably not the original image file.</source>
        <translation>%1 在此文件中找不到所需的 EXIF 数据。它可能不是原始图像文件。</translation>
    </message>
</context>
<context>
    <name>PicturePage</name>
    <message>
        <source>Hide Grid overlay</source>
        <translation>隐藏网格</translation>
    </message>
    <message>
        <source>Show Grid overlay</source>
        <translation>显示网格</translation>
    </message>
</context>
<context>
    <name>PictureSaving</name>
    <message>
        <source>The picture could not be saved.</source>
        <translation>无法保存图像。</translation>
    </message>
    <message>
        <source>Your image is not saved yet.</source>
        <translation>您的图像尚未保存。</translation>
    </message>
    <message>
        <source>Waiting for the folder “%1”.</source>
        <translation>正在等待文件夹“%1”。</translation>
    </message>
    <message>
        <source>Some of your images are not saved yet.</source>
        <translation>部分图像尚未保存。</translation>
    </message>
    <message>
        <source>Do you want to quit anyway?</source>
        <translation>仍要退出吗？</translation>
    </message>
    <message>
        <source>Save File As</source>
        <translation>另存为</translation>
    </message>
    <message>
        <source>Photoshop has been crashed. Would you like to save image to the file?</source>
        <translation>Photoshop 已崩溃。是否将图像保存到文件？</translation>
    </message>
    <message>
        <source>Writing “%1” was interrupted, and the file may be damaged now. A copy of the whole picture is here:</source>
        <translation>写入“%1”时中断，文件可能已损坏。完整图像的副本位于：</translation>
    </message>
    <message>
        <source>The picture is too large for a JPEG file, which can&apos;t have more than 65,500 pixels on a side. Please save it as TIFF.</source>
        <translation>图像过大，JPEG 文件的边长不能超过 65,500 像素。请将其保存为 TIFF。</translation>
    </message>
    <message>
        <source>Another program has changed “%1” since you opened it. Those changes would be lost.</source>
        <translation>您打开“%1”后，其他程序更改了它。这些更改将会丢失。</translation>
    </message>
    <message>
        <source>“%1” holds more than the picture that you see: other pages, layers or a film. They would be lost.</source>
        <translation>“%1”除了您看到的图像外，还包含其他页面、图层或视频。这些内容将会丢失。</translation>
    </message>
    <message>
        <source>“%1” has printing colors (CMYK). They would become screen colors (RGB).</source>
        <translation>“%1”使用印刷颜色 (CMYK)。它们将变为屏幕颜色 (RGB)。</translation>
    </message>
    <message>
        <source>“%1” has transparent parts. They would become opaque.</source>
        <translation>“%1”含有透明区域。它们将变为不透明。</translation>
    </message>
</context>
<context>
    <name>QAbstractFileIconProvider</name>
    <message>
        <source>Folder</source>
        <translation>文件夹</translation>
    </message>
</context>
<context>
    <name>QFileDialog</name>
    <message>
        <source>%1 already exists.
Do you want to replace it?</source>
        <translation>%1 已存在。
要替换它吗？</translation>
    </message>
</context>
<context>
    <name>QObject</name>
    <message>
        <source>Sorry, but this file type is not supported. Please, try again.</source>
        <translation>抱歉，不支持此文件类型。请重试。</translation>
    </message>
    <message>
        <source>Sorry, but type of these files are not supported. Please, try again.</source>
        <translation>抱歉，不支持这些文件类型。请选择其他文件。</translation>
    </message>
    <message>
        <source>Error</source>
        <translation>错误</translation>
    </message>
    <message>
        <source>Windows small space message on drive %1</source>
        <translation>磁盘 %1 上的可用空间不足，Juv Orthane 5 无法启动。
请删除磁盘上不需要的文件，然后重试。</translation>
    </message>
    <message>
        <source>Out of memory. Program will be closed.</source>
        <translation>可用内存不足，Juv Orthane 5 必须关闭。
请关闭其他一些程序，然后重新启动 Juv Orthane 5。</translation>
    </message>
    <message>
        <source>%1 has run out of memory. The application may now become unstable. Please close %2 and Photoshop, quit all other programs running, and try again.</source>
        <translation>%1 的内存已耗尽，应用程序可能会变得不稳定。请关闭 %2 和 Photoshop，退出其他所有正在运行的程序，然后重试。</translation>
    </message>
    <message>
        <source>Unhandled exception. Program will be closed.</source>
        <translation>由于发生意外错误，Juv Orthane 5 必须关闭。</translation>
    </message>
    <message>
        <source>px</source>
        <translation>像素</translation>
    </message>
    <message>
        <source>in</source>
        <translation>英寸</translation>
    </message>
    <message>
        <source>cm</source>
        <translation>厘米</translation>
    </message>
    <message>
        <source>mm</source>
        <translation>毫米</translation>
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
        <translation>线条颜色</translation>
    </message>
    <message>
        <source>Vertical level</source>
        <translation>垂直参考线</translation>
    </message>
    <message>
        <source>Horizontal level</source>
        <translation>水平参考线</translation>
    </message>
    <message>
        <source>Apply</source>
        <translation>应用</translation>
    </message>
    <message>
        <source>Reset</source>
        <translation>重置</translation>
    </message>
</context>
<context>
    <name>WarpAnamorphosisOptions</name>
    <message>
        <source>Volume Deformation</source>
        <translation>体积变形</translation>
    </message>
    <message>
        <source>Diagonal</source>
        <translation>对角线</translation>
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
        <translation>旋转</translation>
    </message>
    <message>
        <source>Scale</source>
        <translation>缩放</translation>
    </message>
    <message>
        <source>Move</source>
        <translation>移动</translation>
    </message>
</context>
<context>
    <name>WarpPerspectiveOptions</name>
    <message>
        <source>Invalid configuration</source>
        <translation>配置无效</translation>
    </message>
    <message>
        <source>Force parallel</source>
        <translation>强制平行</translation>
    </message>
    <message>
        <source>8 points</source>
        <translation>8 点</translation>
    </message>
    <message>
        <source>Horizon</source>
        <translation>水平线</translation>
    </message>
    <message>
        <source>Draw 2 lines</source>
        <translation>画 2 条线</translation>
    </message>
    <message>
        <source>Draw 4 lines</source>
        <translation>画 4 条线</translation>
    </message>
    <message>
        <source>Draw a line</source>
        <translation>画一条线</translation>
    </message>
    <message>
        <source>Reset</source>
        <translation>重置</translation>
    </message>
    <message>
        <source>Apply</source>
        <translation>应用</translation>
    </message>
</context>
<context>
    <name>WindowAppearance</name>
    <message>
        <source>&amp;Standard Display</source>
        <translation>标准显示(&amp;S)</translation>
    </message>
    <message>
        <source>&amp;Full Screen</source>
        <translation>全屏(&amp;F)</translation>
    </message>
</context>
<context>
    <name>aboutDlg</name>
    <message>
        <source>About %1</source>
        <translation>关于 %1</translation>
    </message>
    <message>
        <source>Straight lines, true shapes</source>
        <translation>笔直的线条，真实的形状</translation>
    </message>
</context>
<context>
    <name>baseUIPanelWidget</name>
    <message>
        <source>Reset correction</source>
        <translation>重置校正</translation>
    </message>
</context>
<context>
    <name>preferences</name>
    <message>
        <source>About </source>
        <translation>关于 </translation>
    </message>
    <message>
        <source>Save</source>
        <translation>保存</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>取消</translation>
    </message>
</context>
<context>
    <name>preferencesDlg</name>
    <message>
        <source>Preferences</source>
        <translation>首选项</translation>
    </message>
    <message>
        <source>Close</source>
        <translation>关闭</translation>
    </message>
    <message>
        <source>Language:</source>
        <translation>语言：</translation>
    </message>
    <message>
        <source>Background color</source>
        <translation>背景颜色</translation>
    </message>
    <message>
        <source>Overlay grid size</source>
        <translation>网格大小</translation>
    </message>
    <message>
        <source>Display image size / Unit</source>
        <translation>显示图像尺寸</translation>
    </message>
    <message>
        <source>&lt;html&gt;&lt;head/&gt;&lt;body&gt;&lt;p&gt;Automatically check for updates every 24h &amp;nbsp;&amp;nbsp;&lt;a href=&quot;check&quot;&gt;Check now&lt;/a&gt;&lt;/p&gt;&lt;/body&gt;&lt;/html&gt;</source>
        <translation>&lt;html&gt;&lt;head/&gt;&lt;body&gt;&lt;p&gt;每 24 小时自动检查更新 &amp;nbsp;&amp;nbsp;&lt;a href=&quot;check&quot;&gt;立即检查&lt;/a&gt;&lt;/p&gt;&lt;/body&gt;&lt;/html&gt;</translation>
    </message>
    <message>
        <source>Send crash reports</source>
        <translation>发送崩溃报告</translation>
    </message>
    <message>
        <source>Automatically check for updates</source>
        <translation>自动检查更新</translation>
    </message>
</context>
</TS>
