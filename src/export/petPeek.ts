/** The pet's head above a line, drawn in the page itself: exported replies may load no picture. */
export const PET_PEEK_SVG = `<svg class="pet" viewBox="76 10 360 290" aria-hidden="true">
<path d="M136 168c-26-20-32-50-18-64 22-4 48 12 58 34zM376 168c26-20 32-50 18-64-22-4-48 12-58 34z" fill="#f2ad52"/>
<path d="M142 156c-14-12-18-28-12-36 12 0 26 8 32 20zM370 156c14-12 18-28 12-36-12 0-26 8-32 20z" fill="#ffd9c2"/>
<path d="M256 92c-98 0-166 92-166 196v12h332v-12c0-104-68-196-166-196z" fill="#ffd68a"/>
<path d="M256 100c-2-22 0-36 6-50" stroke="#3f9d6f" stroke-width="9" fill="none" stroke-linecap="round"/>
<path d="M262 54c-14-34-52-40-74-24 6 30 42 44 74 24zM262 54c8-36 44-50 70-38 0 32-34 52-70 38z" fill="#6cbf87"/>
<circle cx="140" cy="284" r="26" fill="#ffb49a" opacity=".7"/><circle cx="372" cy="284" r="26" fill="#ffb49a" opacity=".7"/>
<ellipse cx="190" cy="240" rx="20" ry="25" fill="#3a261b"/><ellipse cx="322" cy="240" rx="20" ry="25" fill="#3a261b"/>
<circle cx="197" cy="230" r="8" fill="#fff"/><circle cx="329" cy="230" r="8" fill="#fff"/>
<path d="M236 276q10 12 20 1q10 11 20-1" stroke="#8a5432" stroke-width="6" fill="none" stroke-linecap="round"/>
</svg>`;
