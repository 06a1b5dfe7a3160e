/*
 * Checks how migrate treats steps that already ran, by reopening one real folder with different
 * lists of steps.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { migrate, openDatabase } from './database';

test('a table that was changed after it was made says which folder to delete', () => {
  const folder = mkdtempSync(join(tmpdir(), 'norvane-database-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const start = (...steps: string[]) => {
    const db = openDatabase(folder);
    try {
      migrate(db, 'notes', steps);
    } finally {
      db.close();
    }
  };
  start('CREATE TABLE notes (id TEXT)');
  const more = 'ALTER TABLE notes ADD COLUMN text TEXT';
  // Only whitespace differs in the first step, so it passes as unchanged and just the new one
  // runs.
  start('CREATE  TABLE notes\n  (id TEXT)', more);
  expect(() => start('CREATE TABLE notes (id TEXT, colour TEXT)', more)).toThrow(folder);
  // Two steps are on record and one is given, as with an older program.
  expect(() => start('CREATE TABLE notes (id TEXT)')).toThrow('请先更新程序');
});
