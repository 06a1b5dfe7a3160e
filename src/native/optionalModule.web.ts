/** A browser has none of the phone's modules. */
export function optionalModule<T extends object>(_name: string): T | null {
  return null;
}
