/*
 * Gives pages a file system that lives in one map from URL to content. An entry on the page is
 * built from its URL alone and turns its operations into calls, which the service answers from the
 * map. Directories aren't stored: one exists if it is among the fixed ones or if a file's URL
 * starts with its URL.
 */
import type {
  Fail,
  FileFailure,
  PhoneDirectory,
  PhoneEntry,
  PhoneFile,
  PhoneFileWriter,
  Succeed,
} from '@plugins/phone-plugins';
import { PluginFailure, type PluginPage, type PluginService } from './plug-in';

const SERVICE = 'File';
const NOT_FOUND_ERR = 1;
const PATH_EXISTS_ERR = 12;

const DIRECTORIES = {
  android: {
    cacheDirectory: 'file:///data/user/0/lumeno/cache/',
    externalCacheDirectory: 'file:///storage/emulated/0/Android/data/lumeno/cache/',
    dataDirectory: 'file:///data/user/0/lumeno/files/',
  },
  ios: {
    cacheDirectory: 'file:///var/mobile/Containers/Data/Application/lumeno/Library/Caches/',
    externalCacheDirectory: null,
    dataDirectory: 'file:///var/mobile/Containers/Data/Application/lumeno/Library/NoCloud/',
  },
};

/** An entry is identified by its URL. The URL of a directory ends with "/". */
export function installFiles({ window, platform, exec }: PluginPage): void {
  const toEntry = (address: string): PhoneEntry => {
    const isDirectory = address.endsWith('/');
    const fullPath = new URL(address).pathname;
    const entry: PhoneEntry = {
      isFile: !isDirectory,
      isDirectory,
      name: decodeURIComponent(fullPath.split('/').filter(Boolean).at(-1) ?? ''),
      fullPath,
      toURL: () => address,
      toInternalURL: () => `cdvfile://localhost/root${fullPath}`,
      remove: (succeed, fail) => exec(succeed, fail, SERVICE, 'remove', [address]),
    };
    return isDirectory ? toDirectory(entry) : toFile(entry);
  };
  const toDirectory = (entry: PhoneEntry): PhoneDirectory => ({
    ...entry,
    removeRecursively: (succeed, fail) => exec(succeed, fail, SERVICE, 'removeRecursively', [entry.toURL()]),
    createReader() {
      let isRead = false;
      return {
        readEntries(succeed, fail) {
          // A reader returns its entries once and then an empty list, which tells callers that there are no more.
          if (isRead) return succeed([]);
          // Set before the answer arrives, so a second call in the meantime gets the empty list
          // and not the same entries again.
          isRead = true;
          // The phone returns only URLs; the entries with their functions are made here, on the
          // page.
          exec((addresses: string[]) => succeed(addresses.map(toEntry)), fail, SERVICE, 'list', [entry.toURL()]);
        },
      };
    },
    getFile: (name, options, succeed, fail) =>
      exec((address: string) => succeed(toEntry(address) as PhoneFile), fail, SERVICE, 'getFile', [
        entry.toURL(),
        name,
        options,
      ]),
  });
  const toFile = (entry: PhoneEntry): PhoneFile => ({
    ...entry,
    createWriter: succeed => succeed(toWriter(entry.toURL())),
  });
  const toWriter = (address: string): PhoneFileWriter => {
    const writer: PhoneFileWriter = {
      onwriteend: null,
      onerror: null,
      write(data) {
        exec(
          (written: number) => {
            // The next write continues where this one ended: 100 bytes written at 0 move the
            // position to 100. It must move before `onwriteend`, because that handler may start
            // the next write.
            position += written;
            writer.onwriteend?.();
          },
          (error: FileFailure) => writer.onerror?.(error),
          SERVICE,
          'write',
          [address, data, position],
        );
      },
      truncate(size) {
        exec(
          () => {
            // Cutting the file to 40 bytes moves a position of 100 back to 40, while a position of
            // 20 stays.
            position = Math.min(position, size);
            writer.onwriteend?.();
          },
          (error: FileFailure) => writer.onerror?.(error),
          SERVICE,
          'truncate',
          [address, size],
        );
      },
    };
    // Each new writer starts at 0, so its first write goes over the beginning of existing content.
    let position = 0;
    return writer;
  };

  window.cordova!.file = DIRECTORIES[platform];
  window.resolveLocalFileSystemURL = (address: string, succeed: Succeed<PhoneEntry>, fail: Fail<FileFailure>) =>
    exec((found: string) => succeed(toEntry(found)), fail, SERVICE, 'resolve', [address]);
}

/** The files of all web views, by URL. They exist as long as the phone is open, like files in a cache. */
const files = new Map<string, Blob>();

/**
 * The address must end with "/". Otherwise `/ab` would pass for a directory because of a file
 * `/abc.txt`.
 */
const isDirectory = (address: string) =>
  Object.values(DIRECTORIES).some(directories => Object.values(directories).includes(address)) ||
  [...files.keys()].some(file => file.startsWith(address));
const failure = (code: number) => new PluginFailure({ code } satisfies FileFailure);

export const fileService: PluginService = {
  // Returns the URL under which the entry is known. A file must match exactly; a directory is also
  // found without its final slash, which is then added.
  resolve([address]) {
    const path = String(address);
    if (files.has(path)) return path;
    const directory = path.replace(/\/?$/, '/');
    if (isDirectory(directory)) return directory;
    throw failure(NOT_FOUND_ERR);
  },
  list([directory]) {
    const start = String(directory);
    // Reduces each file to the first part of its path below the directory. The files `a.txt`,
    // `sub/b.txt` and `sub/c.txt` give `a.txt`, `sub/` and `sub/`, and the set below drops the
    // duplicate.
    const names = [...files.keys()]
      .filter(file => file.startsWith(start))
      .map(file => /^[^/]+\/?/.exec(file.slice(start.length))![0]);
    return [...new Set(names)].map(name => start + name);
  },
  getFile([directory, name, options]) {
    const { create = false, exclusive = false } = (options ?? {}) as { create?: boolean; exclusive?: boolean };
    // Encoding keeps a slash in the name from starting a subdirectory: `a/b` becomes `a%2Fb`.
    const address = new URL(encodeURIComponent(String(name)), String(directory)).href;
    // An existing file is refused only if both `create` and `exclusive` are set, a missing one
    // only if `create` isn't.
    if (files.has(address) ? create && exclusive : !create) {
      throw failure(files.has(address) ? PATH_EXISTS_ERR : NOT_FOUND_ERR);
    }
    if (!files.has(address)) files.set(address, new Blob([]));
    return address;
  },
  // Returns undefined for an unknown URL and doesn't throw; the file opener relies on this to
  // report its own failure.
  read: ([address]) => files.get(String(address)),
  write([address, data, position]) {
    const content = files.get(String(address));
    if (!content || !(data instanceof Blob)) throw failure(NOT_FOUND_ERR);
    const start = Number(position);
    // Replaces bytes in the middle and keeps the rest: in a file of 10 bytes, 3 bytes written at 4
    // leave bytes 0 to 3 and 7 to 9 as they were. A blob can't be changed, so a new one takes its
    // place.
    files.set(String(address), new Blob([content.slice(0, start), data, content.slice(start + data.size)]));
    return data.size;
  },
  truncate([address, size]) {
    const content = files.get(String(address));
    if (!content) throw failure(NOT_FOUND_ERR);
    // A size beyond the end leaves the content as it is; the file isn't padded.
    files.set(String(address), content.slice(0, Number(size)));
  },
  remove([address]) {
    if (!files.delete(String(address))) throw failure(NOT_FOUND_ERR);
  },
  removeRecursively([directory]) {
    for (const file of [...files.keys()]) if (file.startsWith(String(directory))) files.delete(file);
  },
};
