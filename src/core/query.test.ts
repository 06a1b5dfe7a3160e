import { expect, it } from 'vitest';
import { form, query, seg, whenSet } from './query';

it('writes queries as a form does, in order and without what is not set', () => {
  expect(form({ q: "a b*c!'()~.-_", n: 0, on: true, gone: undefined })).toBe('q=a+b*c%21%27%28%29%7E.-_&n=0&on=true');
  expect(query({ limit: whenSet(0), tag: whenSet(''), pinned: whenSet(false), mood: whenSet('晴') })).toBe(
    '?mood=%E6%99%B4',
  );
  expect(query({ limit: whenSet(null) })).toBe('');
  expect(seg('a/b c')).toBe('a%2Fb%20c');
});
