import { deviceAddress } from './deviceFolders';
import { optionalModule } from './optionalModule';
import type { MipoOfflineTts, MipoSpeech } from './speech.types';

export type * from './speech.types';

/** Every call of a missing module fails, as a broken one's would. */
function failing(name: string): MipoSpeech {
  const fail = () => {
    throw new Error(`This build has no ${name}`);
  };
  return new Proxy({}, { get: () => fail }) as MipoSpeech;
}

/** A plain path of the phone's, from the app's address or from the path in it. */
function devicePath(path: string): string {
  const address = deviceAddress(path.startsWith('file:') ? path : `file://${path}`);
  return decodeURIComponent(address.slice('file://'.length));
}

function withDevicePaths(phone: MipoOfflineTts): MipoOfflineTts {
  return new Proxy(phone, {
    get(target, name) {
      if (name === 'unpackArchive') {
        return (archive: string, folder: string) => target.unpackArchive(devicePath(archive), devicePath(folder));
      }
      if (name === 'load') {
        return (pack: Parameters<MipoOfflineTts['load']>[0]) =>
          target.load({ ...pack, modelDir: devicePath(pack.modelDir) });
      }
      const member: unknown = Reflect.get(target, name, target);
      return typeof member === 'function' ? member.bind(target) : member;
    },
  });
}

export const speech: MipoSpeech = optionalModule<MipoSpeech>('MipoSpeech') ?? failing('MipoSpeech');

const offline = optionalModule<MipoOfflineTts>('MipoOfflineTts');

/** Null in a build without the module. */
export const offlineTts: MipoOfflineTts | null = offline && withDevicePaths(offline);
