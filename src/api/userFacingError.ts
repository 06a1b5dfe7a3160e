/*
 * Turns any thrown value into a sentence for the user. The message is drawn out and trimmed,
 * Chinese text passes as it is, and other text is looked up in a fixed table. What the table lacks
 * is logged and replaced by the fallback of the caller.
 */
import { isRecord, ownEntry } from '@/core/text';

const GENERIC_MESSAGE = '操作失败，请稍后再试';

/** The short English texts that the server still sends. */
const TRANSLATIONS: Readonly<Record<string, string>> = {
  unauthorized: '请先登录',
  'admin access required': '需要管理员权限',
  'identifier (username or email), password, displayName are required': '用户名/邮箱、密码、昵称都需要填写',
  'invalid email format': '邮箱格式不对',
  'email or username already registered': '这个邮箱/用户名已经注册过了',
  'inviteCode is required': '需要填写邀请码',
  'invalid credentials': '账号或密码不对',
  'not found': '没找到',
  'cannot delete your own account': '不能删除自己的账号',
  'name is required': '需要填写名字',
  'state is required': '缺少状态数据',
  'no food of this type owned': '这个食物你还没有，先去商店买一点吧',
  'not enough coins': '金币不够啦',
  'skin already owned': '这个皮肤你已经有了',
  'skin not owned': '还没拥有这个皮肤',
  'pet is busy (resting/studying/working) already': '珀珀正在进行其他活动，先结束当前活动再试试吧～',
  'pet cannot study right now': '现在没法学习（可能在休息/打工，或精力等条件不够）',
  'pet cannot work this job right now': '现在没法打这份工（可能在休息/学习，或等级、精力等条件不够）',
  'pet cannot play right now': '珀珀现在正在休息、学习或打工，先结束当前活动再陪它玩吧～',
  'no toy of this type owned': '这个玩具你还没有，先去商店买一点吧',
  'description is required': '需要填写任务内容',
  'task not found or nothing to update': '没找到这个任务，或没有可更新的内容',
  'task not found': '没找到这个任务',
  'content is required': '内容不能为空',
  "type must be 'drug' or 'resource'": '类型必须是药品或资料',
  'messages and petStatus are required': '缺少必要的聊天数据',
};

export function translateApiError(message: string): string {
  if (message === '') return GENERIC_MESSAGE;
  // The match is exact, capitals included. Only the table's own entries count, so a message such
  // as "constructor" finds nothing.
  const translation = ownEntry(TRANSLATIONS, message);
  if (translation === undefined) {
    console.warn('[apiErrors] untranslated message shown as generic fallback:', message);
  }
  return translation ?? GENERIC_MESSAGE;
}

/** One Chinese sentence for any failure. What was never meant for the user ends in the caller's own sentence. */
export function userFacingErrorMessage(error: unknown, fallback: string): string {
  const message = rawMessage(error).trim();
  if (message === '') return fallback;
  // One Chinese character is enough: "HTTP 错" is shown unchanged.
  if (/[\u4e00-\u9fff]/u.test(message)) return message;
  const translation = translateApiError(message);
  // The general sentence serves as the sign that nothing was found, so no entry of the table may
  // have it as its translation.
  return translation === GENERIC_MESSAGE ? fallback : translation;
}

/** The same below a line that says what the failure means for the user. */
export function userFacingErrorNotice(error: unknown, { impact, fallback }: { impact: string; fallback: string }) {
  return `${impact}\n${userFacingErrorMessage(error, fallback)}`;
}

function rawMessage(error: unknown): string {
  // Plain records count as errors too, and other values stand for their own message. Whatever is
  // no string then becomes empty, which leads to the fallback.
  const message = error instanceof Error || isRecord(error) ? error.message : error;
  return typeof message === 'string' ? message : '';
}
