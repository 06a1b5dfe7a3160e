type Voice = { name: string; lang: string; default?: boolean };

const partsOf = (tag: string) => tag.trim().toLowerCase().split(/[-_]/);

/** The languages that are read aloud here. Mandarin and Cantonese have tags of their own beside "zh". */
export function systemVoiceGroupOf(tag: string): 'zh' | 'en' | null {
  const [main] = partsOf(tag);
  if (main === 'zh' || main === 'cmn' || main === 'yue') return 'zh';
  return main === 'en' ? 'en' : null;
}

/**
 * The voice for a text: the chosen one where it speaks the language, else the nearest to it. Without a name, or where
 * the language has no voice, the engine's usual one.
 */
export function voiceFor<V extends Voice>(voices: readonly V[], name: string, language: string): V | undefined {
  const group = systemVoiceGroupOf(language);
  const tag = partsOf(language).join('-');
  const speakers = voices.filter(({ lang }) =>
    group ? systemVoiceGroupOf(lang) === group : partsOf(lang)[0] === partsOf(language)[0],
  );
  return (
    speakers.find((voice) => voice.name === name) ??
    speakers.find(({ lang }) => partsOf(lang).join('-') === tag) ??
    speakers.find(({ lang }) => partsOf(lang)[0] !== 'yue') ??
    speakers[0] ??
    voices.find((voice) => voice.default) ??
    voices[0]
  );
}
