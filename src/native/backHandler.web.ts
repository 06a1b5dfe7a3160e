import type { BackHandler } from './backHandler.types';

const listeners: { ask: () => boolean }[] = [];
let installed = false;
let guarded = false;

const dealtWith = () => [...listeners].reverse().some(({ ask }) => ask());

/**
 * An entry of the page's history that "back" can use up without leaving the page. Made with each press or key, because
 * browsers pass over entries that a page made by itself.
 */
function guard() {
  if (guarded) return;
  history.pushState(history.state, '');
  guarded = true;
}

function wentBack() {
  if (!guarded) return;
  guarded = false;
  if (dealtWith()) guard();
  else history.back();
}

function escaped(event: KeyboardEvent) {
  if (event.key !== 'Escape' || event.isComposing || event.defaultPrevented) return;
  const typing = event.target instanceof Element && event.target.closest('input, textarea, [contenteditable]');
  if (!typing && dealtWith()) event.preventDefault();
}

/** From the start of the app on: the very first press may open what "back" shall close. */
export function watchBack() {
  if (installed) return;
  installed = true;
  window.addEventListener('popstate', wentBack);
  document.addEventListener('click', guard, true);
  document.addEventListener('keydown', guard, true);
  document.addEventListener('keydown', escaped);
}

export const backHandler: BackHandler = {
  subscribe(listener) {
    watchBack();
    const entry = { ask: listener };
    listeners.push(entry);
    return () => {
      const at = listeners.indexOf(entry);
      if (at >= 0) listeners.splice(at, 1);
    };
  },
};
