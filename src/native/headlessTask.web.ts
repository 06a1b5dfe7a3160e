/** Nothing starts the app's work without a page in a browser. */
export function registerHeadlessTask(_name: string, _load: () => (data: unknown) => Promise<void>): void {}
