/**
 * Turns a key press on an element with a role into a click on it or on its neighbour. pressedBy
 * finds the control that is meant, and the document's listener focuses and clicks it.
 */
const STEPS: Record<string, number> = { ArrowDown: 1, ArrowRight: 1, ArrowUp: -1, ArrowLeft: -1 };

function pressedBy(control: HTMLElement, key: string): HTMLElement | undefined {
  const role = control.getAttribute('role') ?? '';
  if (key === ' ') return /^(?:checkbox|radio|switch|tab)$/u.test(role) ? control : undefined;
  const step = STEPS[key];
  // Any other role gets a selector that matches nothing, so the arrows keep their usual effect
  // there.
  const group = step && control.closest({ radio: '[role=radiogroup]', tab: '[role=tablist]' }[role] ?? ':not(*)');
  if (!group) return undefined;
  const choices = [...group.querySelectorAll<HTMLElement>(`[role=${role}]:not([aria-disabled=true])`)];
  // An index past either end gives undefined, so arrows stop there instead of going round.
  return choices[choices.indexOf(control) + step];
}

/** What browsers do for controls of their own: space presses boxes and tabs, and arrows choose among tabs or radios. */
export function answerControlKeys() {
  const pressed = (event: KeyboardEvent) => {
    const { target, key, defaultPrevented } = event;
    const control = !defaultPrevented && target instanceof HTMLElement && pressedBy(target, key);
    if (!control) return;
    event.preventDefault();
    // The focus moves too, so that the next arrow starts from here.
    control.focus();
    control.click();
  };
  document.addEventListener('keydown', pressed);
  return () => document.removeEventListener('keydown', pressed);
}
