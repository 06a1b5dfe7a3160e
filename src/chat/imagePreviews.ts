import { CHAT_VISION_MAX_IMAGES } from './chatVisionDraft';

const ON_THIS_PHONE = /^(?:file:\/\/|content:\/\/|data:image\/[a-z0-9.+-]+;base64,)/iu;

/**
 * What a message's pictures come to, one entry each: an address on this phone, or null for a picture that it does not
 * have. A message without any still has one place, which says so.
 */
export function chatImagePreviewUris(imageUris: unknown): (string | null)[] {
  if (!Array.isArray(imageUris) || imageUris.length === 0) return [null];
  return imageUris.slice(0, CHAT_VISION_MAX_IMAGES).map((entry) => {
    const uri = typeof entry === 'string' ? entry.trim() : '';
    return ON_THIS_PHONE.test(uri) ? uri : null;
  });
}
