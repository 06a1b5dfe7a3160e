/*
 * Makes the title and the subtitle of a task from its text and category. Texts with an automatic
 * marker are shortened to their heading, and their amount moves to the subtitle.
 */
import type { Task } from '@/contracts/task';
import { CAT_META, isReminderCategory, type TaskCategory } from './categories';
import { isAnniversary, isCountdown, KNOWLEDGE_TREE_REVIEW_MARKER, REVIEW_PREFIX } from './task';

const AUTOMATIC = ['今日错题复习', KNOWLEDGE_TREE_REVIEW_MARKER, '今日趣味练习', REVIEW_PREFIX];
const isAutomatic = (text: string) => AUTOMATIC.some((marker) => text.includes(marker));

type Described = Pick<Task, 'description'>;

export function taskTitle(task: Described, category: TaskCategory): string {
  const text = (task.description ?? '').trim();
  const automatic = isAutomatic(text);
  // What people write themselves stays as it is, emoji included.
  if (isReminderCategory(category) && category !== 'holiday' && !automatic) return text;
  // Strips leading emoji and blanks; a text of nothing else, such as '🎉🎉', stays whole.
  const plain = text.replace(/^(?:\p{Extended_Pictographic}|\u{fe0f}|\s)+/u, '').trim() || text;
  if (isCountdown({ description: text })) return plain.replace(/^倒数日\s*·\s*/u, '');
  if (isAnniversary({ description: text })) return plain.replace(/^纪念日\s*·\s*/u, '');
  const colon = automatic ? plain.indexOf('：') : -1;
  // A colon at position 0 does not cut, since the title would be empty.
  return colon > 0 ? plain.slice(0, colon) : plain;
}

export function taskSubtitle(task: Described, category: TaskCategory): string {
  const kind = isCountdown(task) ? '倒数日' : isAnniversary(task) ? '纪念日' : CAT_META[category].label;
  const text = task.description ?? '';
  // '个知识点' stands before '个', or '3 个知识点' would be shortened to '3 个'. '今日错题复习 12 道' gives '12 道'.
  const amount = isAutomatic(text) ? /(\d+)\s*(道|个知识点|个|条)/u.exec(text) : null;
  return amount ? `${kind} · ${amount[1]} ${amount[2]}` : kind;
}
