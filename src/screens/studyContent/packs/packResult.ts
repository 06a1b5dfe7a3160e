import { isRecord } from '@/core/text';

/** The pack that was made with the user's own key. */
export function parsePackResult(json: unknown): string {
  if (!isRecord(json) || typeof json.packId !== 'string' || !json.packId) throw new Error('服务端没有返回学习包编号');
  return json.packId;
}
