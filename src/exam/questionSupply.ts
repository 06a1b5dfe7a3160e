import type { QuestionSupply } from '@/contracts/practice';

/** Daily practice and memorising have no end: questions come in batches, the next one before the last is used up. */
export const DAILY_BATCH_SIZE = 10;
export const PREFETCH_AHEAD = 3;

type SupplyAlert = { title: string; message: string };

function replenishing({ missingCount, estimatedMinutes, reminderQueued }: QuestionSupply): string {
  const estimate = estimatedMinutes ? `预计约 ${estimatedMinutes.min}～${estimatedMinutes.max} 分钟` : '正在后台处理';
  const reminder = reminderQueued ? '，补齐后会在计划页提醒你' : '';
  return `这个组合目前还差 ${missingCount ?? 0} 题。珀珀已在后台补题，${estimate}${reminder}；不用停在当前页面等待。`;
}

const ALERTS: Partial<Record<string, SupplyAlert>> = {
  inventory_only: {
    title: '这个课程题库正在建设',
    message: '该课程只使用审核后批量入库的题目，不会在你等待时临时调用模型生成。',
  },
  consent_required: {
    title: '暂不自动补题',
    message: '当前只能使用已有公共题库；如需后台补题并在完成后提醒，请先在设置中开启“公共内容共创授权”。',
  },
  session_exhausted: {
    title: '这一轮的新题已刷完',
    message: '公共题库仍有题，但最近做过的题已被本轮去重过滤。可以稍后重开一轮，或先换个范围。',
  },
};
const NOTHING_LEFT = { title: '暂时没有题', message: '当前练习范围暂不走自动补题，请换个章节、科目或题型再试。' };

/** Why no more questions came, and what can be done meanwhile. */
export function questionSupplyAlert(supply: QuestionSupply): SupplyAlert {
  const { title, message } =
    supply.status === 'replenishing'
      ? { title: '题库正在补充', message: replenishing(supply) }
      : (ALERTS[supply.status] ?? NOTHING_LEFT);
  const alternatives = supply.alternatives ?? [];
  const meanwhile = alternatives.length > 0 ? ['', '等待时可以：', ...alternatives.map((each) => `• ${each}`)] : [];
  return { title, message: [message, ...meanwhile].join('\n') };
}
