/** A stretch of text in one look. */
export type AssistantInlineRun = { text: string; strong: boolean; emphasis?: true };

/** Splits a text at its bold markers. An unmatched marker disappears; nothing else counts as markup. */
export function parseAssistantMessageInlines(source: string): AssistantInlineRun[] {
  const whole = /^\*([^*\n]+)\*$/u.exec(source)?.[1];
  if (whole && whole === whole.trim()) return [{ text: whole, strong: false, emphasis: true }];

  const text = source.replace(/\*\*\*([^*\n]+)\*\*\*/gu, '**$1**');
  const runs: AssistantInlineRun[] = [];
  const add = (segment: string, strong: boolean) => {
    const clean = segment.replaceAll('**', '');
    const last = runs.at(-1);
    if (!clean) return;
    if (last?.strong === strong) last.text += clean;
    else runs.push({ text: clean, strong });
  };

  let at = 0;
  while (at < text.length) {
    const open = text.indexOf('**', at);
    const close = open < 0 ? -1 : text.indexOf('**', open + 2);
    if (close < 0) {
      add(text.slice(at), false);
      break;
    }
    add(text.slice(at, open), false);
    add(text.slice(open + 2, close), true);
    at = close + 2;
  }
  return runs.length > 0 ? runs : [{ text: '', strong: false }];
}
