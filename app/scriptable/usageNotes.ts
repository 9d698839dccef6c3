/** The instructions at the top of each script, for users who open it on their phone. */
export const writeUsageNote = (title: string, origin: string) => `/*
 * ${title}
 *
 * 1. 在手机上打开 Scriptable，点右上角的“＋”，把这个文件的全部内容粘贴进去，然后点运行。
 * 2. ${NOTES[title]}
 * 3. 想放到主屏幕：添加 Scriptable 小组件，长按编辑，选择这个脚本。
 *
 * 有新版本时脚本会提示，可以跳过。访问密钥只保存在这台设备的钥匙串中。
 * 使用云端前，请先在 ${origin} 登录并开启数据同步，再从“设置 → 配置 MCP / API”复制访问密钥。
 */`;

const NOTES: Record<string, string> = {
  'TAVRIN Board':
    '第一次运行时填写访问密钥。“＋ 新增内容”收藏文字或链接，点开一条可以复制、打开或删除，点右侧按钮查看和添加想法。',
  'TAVRIN BrainDump':
    '第一次运行时选择事项保存在哪里：这台设备、TAVRIN 云端，或一个提醒事项列表。“＋ 新增事项”记下新的事，点文字修改，点方框完成。',
};
