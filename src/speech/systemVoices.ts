/*
 * Turns the engine's voices into a short list to choose from and decides whether a stored choice
 * still makes sense. Voices are filtered and deduplicated by trimmed name, titled from their
 * language tag, numbered where titles coincide and cut to the limit last.
 */
import { systemVoiceGroupOf } from '@/core/voices';
import type { SpeechVoice } from '@/native/speech.types';
import type { SpeechSettings } from './speechSettings';

export type SystemVoiceOption = {
  /** As the engine calls it, and as it is stored. */
  name: string;
  title: string;
  /** Tells voices of one title apart. */
  subtitle?: string;
};

export const SYSTEM_VOICE_LIST_LIMIT = 12;

/**
 * The keys are in lower case because the tag is lowered before the lookup.
 */
const REGIONS = {
  zh: new Map([
    ['cn', '普通话'],
    ['sg', '新加坡'],
    ['tw', '台湾'],
    ['hk', '香港'],
    ['mo', '澳门'],
  ]),
  en: new Map([
    ['us', '美国'],
    ['gb', '英国'],
    ['au', '澳大利亚'],
    ['ca', '加拿大'],
    ['ie', '爱尔兰'],
    ['in', '印度'],
    ['nz', '新西兰'],
    ['sg', '新加坡'],
    ['za', '南非'],
  ]),
};

export function systemVoiceTitle(tag: string): string {
  const [main, ...others] = tag.trim().toLowerCase().split(/[-_]/);
  // Returns before any region is read, so 'yue-HK' does not mention Hong Kong.
  if (main === 'yue') return '中文（粤语）';
  // A tag of neither group is titled as English. The list below does not get that far with one,
  // since isShown has turned it away.
  const group = systemVoiceGroupOf(tag) ?? 'en';
  // Takes the first later part of two letters or three digits: 'cmn-Hans-CN' skips 'hans' and
  // finds 'cn', which gives 普通话. An unknown or absent region adds no brackets.
  const region = REGIONS[group].get(others.find((part) => /^(?:[a-z]{2}|\d{3})$/.test(part)) ?? '');
  return `${group === 'zh' ? '中文' : '英语'}${region ? `（${region}）` : ''}`;
}

const isShown = (tag: string, language: SpeechSettings['language']) => {
  const group = systemVoiceGroupOf(tag);
  // Only the start is compared, so 'en-US' lets in voices of all English regions.
  return group !== null && (language === 'auto' || language.startsWith(group));
};

/** The phone's voices that can read here, under names that people understand. */
export function describeSystemVoiceOptions(
  voices: readonly SpeechVoice[],
  language: SpeechSettings['language'],
  limit = SYSTEM_VOICE_LIST_LIMIT,
) {
  // From trimmed name to title. A Map keeps the order of insertion, so the options follow the
  // engine's order.
  const taken = new Map<string, string>();
  let filteredOutCount = 0;
  for (const voice of voices) {
    const name = voice.name.trim();
    // These are skipped without counting: filteredOutCount tells only of voices turned away for
    // their language.
    if (voice.networkRequired || name === '' || taken.has(name)) continue;
    if (isShown(voice.language, language)) taken.set(name, systemVoiceTitle(voice.language));
    else filteredOutCount += 1;
  }
  const titles = [...taken.values()];
  const options = [...taken].map(([name, title], at): SystemVoiceOption => {
    // The first and last position agree only when the title occurs once, and then it needs no
    // number.
    if (titles.indexOf(title) === titles.lastIndexOf(title)) return { name, title };
    // Counts equal titles up to and including this one. As this happens before the cut, a smaller
    // limit changes no number.
    const number = titles.slice(0, at + 1).filter((other) => other === title).length;
    return { name, title, subtitle: `声音 ${number}` };
  });
  // A negative limit shows everything; slice would take it as counting from the end.
  const shown = limit >= 0 ? options.slice(0, limit) : options;
  return { options: shown, filteredOutCount, truncatedCount: options.length - shown.length };
}

/** A stored voice stays while the phone lacks it. One that speaks neither Chinese nor English was a mistake. */
export function planStoredVoiceRepair(voices: readonly SpeechVoice[], stored: string | null): 'keep' | 'reset' {
  // The engine's name is trimmed for the comparison because the options carry trimmed names.
  const voice = stored === null ? undefined : voices.find(({ name }) => name.trim() === stored);
  return voice && systemVoiceGroupOf(voice.language) === null ? 'reset' : 'keep';
}
