import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import sharp from 'sharp';
import { readAigcMetadataFromPng } from '../../src/export/aigcPng';
import { startPhone } from './phone';

/** A card to share becomes a picture on a phone whose build cannot draw the pages of a PDF. */
const built = process.argv[2] ?? 'dist/phoneKit';
const folder = mkdtempSync(join(tmpdir(), 'norvane-card-'));
const phone = startPhone({ bundle: join(built, 'index.js'), resources: join(built, 'res'), folder, server: '' });
try {
  await phone.press('分享一张卡片');
  await phone.press('保存到相册');
  await phone.find('分享海报已保存到系统相册');
  const cards = join(folder, 'cache/KitCards');
  const card = readFileSync(join(cards, readdirSync(cards)[0]));
  const { format, width, height } = await sharp(card).metadata();
  // A card that stayed empty would be of one colour.
  const { entropy } = await sharp(card).stats();
  const label = readAigcMetadataFromPng(card)?.ProduceID;
  const got = JSON.stringify([format, width, height, label, entropy > 0.5]);
  if (got !== '["png",2160,2700,"kit-card",true]') throw new Error(`The card came out as ${got}`);
  if (phone.complaints.length > 0) throw new Error(phone.complaints.join('\n'));
} finally {
  phone.stop();
  rmSync(folder, { recursive: true, force: true });
}
console.log('1 card passed');
process.exit();
