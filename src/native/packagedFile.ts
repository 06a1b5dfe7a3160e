/*
 * Turns an imported asset into base64 by way of a local file. Each step that can end without a
 * usable file throws its own reason.
 */
import { Asset } from 'expo-asset';
import { isAndroidDrawableResourceId } from './addresses';
import { files } from './files';
import { PackagedFileError, type ReadPackagedFile } from './packagedFile.types';

export { PackagedFileError } from './packagedFile.types';

const localUri = async (asset: Asset) => (await asset.downloadAsync()).localUri;

export const readPackagedFile: ReadPackagedFile = async (file) => {
  const asset = Asset.fromModule(file);
  const address = await localUri(asset);
  if (!address) throw new PackagedFileError('not_packaged');
  let uri: string | null = address;
  // A drawable's resource id is not yet a readable file, so a second asset takes it as `uri` and
  // is downloaded in turn.
  if (isAndroidDrawableResourceId(address)) {
    uri = await localUri(new Asset({ name: address, type: asset.type, hash: null, uri: address }));
    if (!uri) throw new PackagedFileError('not_unpacked');
  }
  if (!files.exists(uri) || files.size(uri) === 0) throw new PackagedFileError('empty');
  return { base64: await files.readBase64(uri), type: asset.type };
};
