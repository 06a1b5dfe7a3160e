import { readFileSync } from 'node:fs';

/** Written content that ships with the server: `readContent('exam-catalog')` reads `content/exam-catalog.json`. */
export const readContent = <T>(name: string): T =>
  JSON.parse(readFileSync(new URL(`./content/${name}.json`, import.meta.url), 'utf8')) as T;
