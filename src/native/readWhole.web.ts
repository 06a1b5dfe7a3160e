/** All bytes of an answer. A browser fails by itself when the connection breaks. */
export const readWhole = async (response: Response): Promise<Uint8Array<ArrayBuffer>> =>
  new Uint8Array(await response.arrayBuffer());
