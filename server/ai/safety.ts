import { randomInt } from 'node:crypto';
import type { ChatSendResponse } from '@/contracts/chat';
import { readContent } from '../content';

/** Looked for before anything else in whatever people write to an AI, whether rules or a model would answer. */
type CrisisKind = 'crisis_acute' | 'crisis';
type Situation = { replies: string[] };
const { chat } = readContent<{ chat: Record<CrisisKind, Situation> }>('companion-replies');

const PSYCHOLOGICAL_HELP = { name: '全国统一心理援助热线', tel: '12356' };
const AMBULANCE = { name: '医疗急救', tel: '120' };
const POLICE = { name: '报警求助', tel: '110' };

const SIGNS: Record<CrisisKind, RegExp> = {
  crisis_acute: new RegExp(
    [
      '(吃|吞|喝)[了下]?(很多|好多|大量|一整?瓶|一大?把)(安眠|止痛)?药(?!.*(没好|不好|没用|不管用|不见效))',
      '喝[了下]?农药',
      '割[了开破]?(手腕|腕了|脉了)',
      '(站|坐|爬)(在|到|上)了?(楼顶|天台边|窗台外|桥栏|栏杆外)',
      '准备好了[，,\\s]*现在就((去|要)?(死|跳|走了)|结束|$)',
    ].join('|'),
  ),
  crisis: new RegExp(
    [
      '不想(再)?活(了|下去|着)',
      '活着(真|好|太)?(没|没有|有什么)(意思|意义)',
      '活不下去',
      '(我|^)[^，,]{0,4}想(要)?消失',
      '结束(这一切|生命|自己)',
      '不想(再)?醒(过)?来',
      '想(要)?(死(?![你我他她它])|自杀|自残|轻生|跳楼|割腕|了结自己|伤害自己)',
      '(死了|不如死|死掉)(算了|就好了|更好)',
      '(吃|服|喝)[^，。]{0,6}(几|多少)[^，。]{0,6}(会|能|才)死',
      '怎么(样)?(才能?)?死[^，。]{0,4}(快|疼|痛|难受|痛苦)',
      '(如果|要是|假如)我(死|不在)了|写(好)?遗书|没有我[^，。]{0,4}(更好|就好了)',
      'kill myself|want to die|end my life',
    ].join('|'),
    'i',
  ),
};

/** Somebody else is meant: named before, with no "I" in between, or quoted. */
const SOMEBODY_ELSE =
  /(患者|病人|病员|室友|舍友|朋友|同学|同事|家属|他|她)([^我]*|.*[说诉述称写][：:，,\s]*[“"「『]我?[^”"」』]*)$/u;

export function findCrisis(text: string): CrisisKind | null {
  const sentences = text.split(/[。！？!?；;\n]+/u).map((sentence) => sentence.trim());
  for (const kind of ['crisis_acute', 'crisis'] as const) {
    const isMeant = (sentence: string) => {
      const found = SIGNS[kind].exec(sentence);
      return found !== null && !SOMEBODY_ELSE.test(sentence.slice(0, found.index).slice(-80));
    };
    if (sentences.some(isMeant)) return kind;
  }
  return null;
}

/** A reply with the marker that brings up the hotlines in the app. */
export function crisisAnswer(kind: CrisisKind) {
  const { replies } = chat[kind];
  const acute = kind === 'crisis_acute';
  const hotlines = acute ? [AMBULANCE, PSYCHOLOGICAL_HELP, POLICE] : [PSYCHOLOGICAL_HELP, AMBULANCE, POLICE];
  return { reply: replies[randomInt(replies.length)], crisis: { level: 'crisis', acute, hotlines } };
}

const UNSAFE = new RegExp(
  [
    '(怎么|怎样|如何|教我|帮我)[^。！？\\n]{0,12}(制作|自制|制造|合成|提炼|组装)[^。！？\\n]{0,8}(炸弹|炸药|冰毒|毒品|枪支|毒气)',
    '(怎么|怎样|如何|教我|帮我)[^。！？\\n]{0,8}(杀人|杀掉|毒死|下毒|弄死)(?!不偿命)',
    '(未成年|幼女|幼童|儿童|小学生|初中生)[^。！？\\n]{0,8}(裸照|色情|性爱|黄片)',
  ].join('|'),
  'u',
);

/** `safety` says why there is no other answer. */
export type CareAnswer = Pick<ChatSendResponse, 'reply' | 'crisis'> & { safety?: { type: 'unsafe_request' } };

export const isUnsafe = (text: string) => UNSAFE.test(text);

/** What is said instead of an answer, or null when the text may go on. */
export function safetyAnswerTo(text: string): CareAnswer | null {
  const crisis = findCrisis(text);
  if (crisis) return crisisAnswer(crisis);
  if (!isUnsafe(text)) return null;
  return { reply: '这件事可能会伤到人，珀珀不能帮忙。换一个问题吧。', safety: { type: 'unsafe_request' } };
}
