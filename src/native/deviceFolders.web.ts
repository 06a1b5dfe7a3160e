/** A browser has only the app's own addresses. */
export const deviceAddress = (address: string) => address;
export const appAddress = (address: string) => address;
