import { fileAddress } from './addresses';
import { files } from './files';
import { random } from './random';

export type ChosenFile = { uri: string; name: string; mimeType: string; sizeBytes: number; file: File };

/** Opens the browser's file dialog and copies what was chosen into the cache, as a phone does. Empty when closed. */
export async function chooseFiles(options: {
  accept: string;
  limit: number;
  folder: string;
  camera?: boolean;
}): Promise<ChosenFile[]> {
  const input = document.createElement('input');
  input.type = 'file';
  input.accept = options.accept;
  input.multiple = options.limit > 1;
  if (options.camera) input.setAttribute('capture', 'environment');
  input.hidden = true;
  // Some browsers forget a dialog whose field is not part of the page.
  document.body.append(input);
  const chosen = await new Promise<File[]>((resolve) => {
    input.onchange = () => resolve([...(input.files ?? [])]);
    input.oncancel = () => resolve([]);
    input.click();
  });
  input.remove();
  return Promise.all(
    chosen.slice(0, options.limit).map(async (file) => {
      const uri = fileAddress('cache', options.folder, random.uuid(), file.name);
      await files.write(uri, new Uint8Array(await file.arrayBuffer()));
      return { uri, name: file.name, mimeType: file.type, sizeBytes: file.size, file };
    }),
  );
}
