import { abortError, type UploadAnswer, type UploadOptions } from './files.types';

/** Sends a file as a form. A request of the older kind, since it streams files on the phone and looks the same in a browser. */
export function sendForm(
  url: string,
  appendFile: (form: FormData) => void,
  { method = 'POST', headers = {}, fields = {}, signal }: UploadOptions,
): Promise<UploadAnswer> {
  return new Promise((resolve, reject) => {
    if (signal?.aborted) {
      reject(abortError());
      return;
    }
    const form = new FormData();
    for (const [name, value] of Object.entries(fields)) form.append(name, value);
    appendFile(form);

    const request = new XMLHttpRequest();
    request.open(method, url);
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
    const abort = () => request.abort();
    signal?.addEventListener('abort', abort);
    request.onloadend = () => signal?.removeEventListener('abort', abort);
    request.onload = () =>
      resolve({
        status: request.status,
        body: request.responseText,
        header: (name) => request.getResponseHeader(name),
      });
    request.onerror = () => reject(new TypeError('Network request failed'));
    request.onabort = () => reject(abortError());
    request.send(form);
  });
}
