/*
 * Checks which models the user is offered and how keys are recognised and masked. `listed` runs
 * ids through the parser in the shape of a provider's answer, and `offer` flattens the directory
 * into its source followed by one string per model, so order and capabilities are compared at
 * once.
 */
import { describe, expect, it } from 'vitest';
import {
  API_KEY_PREFIX,
  isPlausibleApiKey,
  maskApiKey,
  parseProviderModelEntries,
  resolveModelDirectory,
} from './aiProviderCatalog';

const listed = (...ids: string[]) => parseProviderModelEntries({ data: ids.map((id) => ({ id })) });
const offer = (...parameters: Parameters<typeof resolveModelDirectory>) => {
  const { models, source } = resolveModelDirectory(...parameters);
  return [source, ...models.map(({ id, capabilities }) => [id, ...capabilities].join(' '))];
};

describe('the models that are offered', () => {
  it('leaves out dated ones, puts the best known first and stops after five', () => {
    const entries = listed(
      ...['qwen-max', 'qwen-plus', 'qwen-vl-plus', 'qwen-turbo', 'qwen-long'],
      ...['qwen2.5-72b-instruct', 'qwen-plus-2024-09-19', 'qwen-max'],
    );
    // Of eight ids, the dated one and the second `qwen-max` go. Six remain, and
    // `qwen2.5-72b-instruct` is cut as the sixth because no rank fits it.
    expect(offer('qwen', entries)).toEqual([
      'live',
      'qwen-plus chat long_context',
      'qwen-max chat long_context',
      'qwen-turbo chat',
      'qwen-vl-plus chat vision long_context',
      'qwen-long chat long_context',
    ]);
  });

  it('falls back to the known ones when a list has nothing to offer', () => {
    const known = ['fallback', 'moonshot-v1-32k chat', 'moonshot-v1-128k chat long_context', 'moonshot-v1-8k chat'];
    // One id names an embedding model, the other ends in four digits like a date, so neither is
    // kept.
    expect(offer('kimi', listed('kimi-embedding', 'moonshot-v1-8k-0301'))).toEqual(known);
    expect(offer('kimi', parseProviderModelEntries({ error: 'none' }))).toEqual(known);
  });

  it('believes what a provider says of its models, in whatever words', () => {
    const data = [null, { id: ' ' }, { id: ' deepseek-x ', capabilities: ['Image-Input', 'function_call', 3] }];
    expect(offer('deepseek', parseProviderModelEntries(data))).toEqual(['live', 'deepseek-x chat vision']);
    // An empty list says nothing, so the capabilities are inferred from the id.
    expect(offer('deepseek', [{ id: 'deepseek-v4-flash', capabilities: [] }])).toEqual([
      'live',
      'deepseek-v4-flash chat vision long_context',
    ]);
  });
});

it('knows the form of a key and shows no more than its end', () => {
  const key = (rest: string) => isPlausibleApiKey('kimi', ` ${API_KEY_PREFIX}${rest} `);
  // Sixteen letters or digits are the least; fifteen are too few, and an underscore is not
  // admitted.
  expect([key('a1'.repeat(8)), key('a'.repeat(15)), key(`${'a'.repeat(16)}_`)]).toEqual([true, false, false]);
  expect(maskApiKey('abcd')).toBe('****');
  expect(maskApiKey(' abcde ')).toBe(`${API_KEY_PREFIX}****bcde`);
});
