/** The offline voices that the app knows. A server only says where each is to be had. */
export type VoicePackPreset = {
  packId: string;
  displayName: string;
  languages: readonly string[];
  approxDownloadBytes: number;
  approxInstalledBytes: number;
  license: string;
  runtime: 'sherpa-onnx-vits';
};

/** What an installed pack consists of, by names in its folder. */
export type VoicePackModelLayout = {
  modelFile: string;
  lexiconFile: string;
  tokensFile: string;
  dictDir?: string;
  ruleFsts: readonly string[];
  defaultSpeakerId: number;
};

/** Where several are installed, the first one reads. */
export const OFFLINE_VOICE_PACK_PRESETS: readonly VoicePackPreset[] = [
  {
    packId: 'zh-en-melo',
    displayName: '珀珀中英语音包',
    languages: ['zh', 'en'],
    approxDownloadBytes: 159_556_001,
    approxInstalledBytes: 177_727_817,
    license: 'MIT',
    runtime: 'sherpa-onnx-vits',
  },
  {
    packId: 'zh-lite-aishell3',
    displayName: '珀珀中文轻量包',
    languages: ['zh'],
    approxDownloadBytes: 31_559_701,
    approxInstalledBytes: 42_000_000,
    license: 'Apache-2.0',
    runtime: 'sherpa-onnx-vits',
  },
];

/** The one that is offered. */
export const DEFAULT_VOICE_PACK_ID = 'zh-en-melo';

const MODEL = { modelFile: 'model.onnx', lexiconFile: 'lexicon.txt', tokensFile: 'tokens.txt', defaultSpeakerId: 0 };
const RULES = ['date.fst', 'number.fst', 'phone.fst'];

const LAYOUTS = new Map<string, VoicePackModelLayout>([
  ['zh-en-melo', { ...MODEL, dictDir: 'dict', ruleFsts: RULES }],
  ['zh-lite-aishell3', { ...MODEL, ruleFsts: [...RULES, 'new_heteronym.fst'] }],
]);

export const findVoicePackPreset = (packId: string) =>
  OFFLINE_VOICE_PACK_PRESETS.find((preset) => preset.packId === packId);

/** The smallest that speaks all of these languages; Chinese when none is named. */
export function pickVoicePackForLanguages(languageTags: readonly string[], presets = OFFLINE_VOICE_PACK_PRESETS) {
  const wanted = languageTags.map((tag) => tag.slice(0, 2).toLowerCase()).filter((code) => code !== '');
  if (wanted.length === 0) wanted.push('zh');
  return presets
    .filter(({ languages }) => wanted.every((code) => languages.includes(code)))
    .sort((a, b) => a.approxDownloadBytes - b.approxDownloadBytes)
    .at(0);
}

/** Under these a model may be part of a product that is sold. */
export const ALLOWED_MODEL_LICENSES = ['MIT', 'Apache-2.0', 'CC0-1.0', 'BSD-3-Clause'];

export const auditVoicePackLicenses = (presets = OFFLINE_VOICE_PACK_PRESETS) =>
  presets
    .filter(({ license }) => !ALLOWED_MODEL_LICENSES.includes(license))
    .map(({ packId, license }) => `${packId} 的许可证 ${license} 不在商用白名单内`);

export const voicePackModelLayout = (packId: string) => LAYOUTS.get(packId);

/** Without these the engine cannot read. */
export function requiredVoicePackFiles(packId: string): string[] {
  const layout = voicePackModelLayout(packId);
  return layout ? [layout.modelFile, layout.lexiconFile, layout.tokensFile, ...layout.ruleFsts] : [];
}
