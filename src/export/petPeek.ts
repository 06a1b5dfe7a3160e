/** The pet's head above a line, drawn in the page itself: exported replies may load no picture. */
export const PET_PEEK_SVG = `<svg class="pet" viewBox="76 10 360 290" aria-hidden="true">
<path d="M256 92c-98 0-166 92-166 196v40h332v-40c0-104-68-196-166-196z" fill="#fffdfa" stroke="#a8897a" stroke-width="6"/>
<path d="M256 98c-2-20 0-34 5-46" stroke="#3f9d6f" stroke-width="10" fill="none" stroke-linecap="round"/>
<path d="M260 56c-14-34-56-42-80-24 6 32 46 46 80 24zM260 56c8-38 50-52 78-38 0 34-38 56-78 38z" fill="#7bc96f" stroke="#3f9d6f" stroke-width="5" stroke-linejoin="round"/>
<circle cx="142" cy="270" r="26" fill="#ffb3ad" opacity=".7"/><circle cx="370" cy="270" r="26" fill="#ffb3ad" opacity=".7"/>
<ellipse cx="192" cy="226" rx="21" ry="26" fill="#4a2b1d"/><ellipse cx="320" cy="226" rx="21" ry="26" fill="#4a2b1d"/>
<circle cx="200" cy="216" r="8" fill="#fff"/><circle cx="328" cy="216" r="8" fill="#fff"/>
<path d="M234 260q11 13 22 1q11 12 22-1" stroke="#6b4030" stroke-width="6" fill="none" stroke-linecap="round"/>
</svg>`;
