/** Opens the school outfits of the wardrobe, one of them already in view. */
export const educationWardrobe = (previewSkinId?: string) =>
  ['珀珀衣柜', { section: 'skins', category: 'education', previewSkinId }] as const;

/** Opens the pet's lessons. The time makes each request a new one. */
export const studyPage = (from: 'education' | 'wardrobe', now = Date.now()) =>
  ['Tabs', { screen: '宠物', params: { educationStudyRequestId: `${from}-${now}` } }] as const;
