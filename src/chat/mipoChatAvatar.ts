/** How the pet is shown in the chat: by a picture that the user chose, or by the face of its outfit. */
export type MipoChatAvatar = { kind: 'custom'; uri: string } | { kind: 'skin'; skinId: string };

export function resolveMipoChatAvatar(
  customUri: string | null | undefined,
  skinId: string | null | undefined,
): MipoChatAvatar {
  const uri = customUri?.trim();
  return uri ? { kind: 'custom', uri } : { kind: 'skin', skinId: skinId?.trim() || 'sprout' };
}

/** The face that goes with the mood of a reply. */
export function resolveMipoChatAvatarAnimation(mood: string | null | undefined): 'happy' | 'tired' | 'idle' {
  if (mood === 'happy') return 'happy';
  return mood === 'sad' ? 'tired' : 'idle';
}
