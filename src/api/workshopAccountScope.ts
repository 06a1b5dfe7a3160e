import { sha256Hex } from '@/core/sha256';

/** Names the folders and entries of one account's documents without naming the account. */
export function workshopAccountScope(userId: string): string {
  if (userId.trim() === '' || userId === 'anonymous') throw new Error('请先登录后再打开文稿');
  return sha256Hex(userId);
}
