/**
 * All bytes of an answer. When the connection breaks, the phone's fetch gives what had come until then as if that were
 * all, so it is measured against what the server had announced.
 */
export async function readWhole(response: Response): Promise<Uint8Array<ArrayBuffer>> {
  const bytes = new Uint8Array(await response.arrayBuffer());
  const announced = response.headers.get('content-length');
  if (announced !== null && Number(announced) !== bytes.length) throw new TypeError('The answer broke off');
  return bytes;
}
