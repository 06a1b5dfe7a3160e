/** Ends the app. False where that is impossible: the app then has to say that it can be closed. */
export function exitApp(): boolean {
  return false;
}
