import { ApiContractValidationError, ContractSentencesError } from './issues';

/** What a reader finds wrong, each as "path expected text"; nothing when it takes the value. */
export function problemsOf(read: () => unknown): readonly string[] {
  try {
    read();
    return [];
  } catch (error) {
    if (error instanceof ContractSentencesError) return error.issues;
    if (error instanceof ApiContractValidationError) {
      return error.issues.map(({ path, expected }) => `${path} ${expected}`);
    }
    throw error;
  }
}

/** A copy with other values at some places, such as `changed(plan, { 'today.actions.0.kind': 'sleep' })`. */
export function changed<T extends object>(valid: T, changes: object): T {
  const copy = structuredClone(valid);
  for (const [place, value] of Object.entries(changes)) {
    const names = place.split('.');
    const last = names.pop() ?? '';
    const holder = names.reduce<object>((part, name) => Reflect.get(part, name), copy);
    Reflect.set(holder, last, value);
  }
  return copy;
}
