/** What a line of the chat is about; the first list with a word in it decides. */
const SCENES = {
  emotion_support: [
    '崩溃',
    '焦虑',
    '委屈',
    '想哭',
    '撑不住',
    '不想学',
    '摆烂',
    '心态崩',
    '坚持不下去',
    '好难过',
    '压力好大',
    'emo',
    '撑不下去',
    '熬不住',
    '好烦',
  ],
  duty_shift: [
    '值班',
    '夜班',
    '病区',
    '科室',
    '加班',
    '急诊',
    '查房',
    '凌晨',
    '下夜班',
    '规培',
    '带教',
    '抢救',
    '住院部',
    '夜勤',
  ],
  exam_study: [
    '复习计划',
    '怎么复习',
    '备考',
    '学习计划',
    '今天学什么',
    '刷题安排',
    '冲刺',
    '复习安排',
    '怎么准备',
    '计划一下',
  ],
  medical_learning: [
    '综合征',
    '知识点',
    '鉴别',
    '机制',
    '病理',
    '生理',
    '药理',
    '诊断',
    '治疗',
    '用药',
    '适应症',
    '禁忌',
    '口诀',
    '为什么选',
    '怎么记',
    '怎么补',
    '剂量',
    '指南',
    '解析',
    '考点',
    '这道题',
    '记忆法',
    '总结一下',
  ],
  life_companion: [
    '饿',
    '吃饭',
    '泡面',
    '外卖',
    '喝水',
    '没吃',
    '零食',
    '奶茶',
    '咖啡',
    '睡觉',
    '下班',
    '起床',
    '洗澡',
    '困了',
    '点餐',
    '买点',
    '垫肚子',
  ],
  casual_chat: ['哈哈', '可爱', '嘻嘻', '在吗', '晚安', '早安', '么么', '抱抱', '笑死', '好玩', '无聊', '聊聊天'],
} as const;

/**
 * Only the keys of the table take part, so a new list in it becomes a scene of its own; "unknown"
 * is the answer when nothing decides.
 */
export type ChatScene = keyof typeof SCENES | 'unknown';

/**
 * Longest line, in UTF-16 units after trimming, that still counts as small talk when no word
 * matched.
 */
const SHORT = 6;

/** A word in Latin letters counts only when it stands alone: there is no "emo" in "memory". */
const holds = (text: string, word: string) =>
  /^[a-z]+$/.test(word) ? new RegExp(`(?<![a-z])${word}(?![a-z])`).test(text) : text.includes(word);

/**
 * Object.entries keeps the order in which the lists are written, so that order is the priority:
 * "下夜班想哭" has a word of two lists and becomes emotion_support.
 */
export function detectChatScene(text: string | null | undefined): ChatScene {
  // Lower case comes first because the stand-alone test in `holds` knows only a to z; "EMO" would
  // otherwise go unseen.
  const line = (text ?? '').toLowerCase().trim();
  if (line === '') return 'unknown';
  const scenes = Object.entries(SCENES) as [keyof typeof SCENES, readonly string[]][];
  const found = scenes.find(([, words]) => words.some((word) => holds(line, word)));
  if (found) return found[0];
  // "好的" has 2 units and becomes casual_chat, "明天天气怎么样" has 7 and stays unknown.
  return line.length <= SHORT ? 'casual_chat' : 'unknown';
}
