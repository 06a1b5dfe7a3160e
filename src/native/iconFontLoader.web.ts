import iconFont from '@assets/generated/icons.ttf';
import { createStore } from '@/core/signals';

export const ICON_FONT = 'Ionicons';

/** Browsers draw a text again when its font arrives, and leave the place empty until then. */
export const iconFontLoaded = createStore(true);

if (globalThis.FontFace && globalThis.document?.fonts) {
  const face = new FontFace(ICON_FONT, `url(${JSON.stringify(iconFont)})`, { display: 'block' });
  document.fonts.add(face);
  face.load().catch((error) => console.warn('[icons] font could not be loaded', error));
}
