/*
 * Runs the service against a fake phone file system that lives in one plain object, where a text
 * stands for a file and null for a folder. `setup` puts that object behind the injected window and
 * returns the service; the tests call the service and then look at what the object still holds.
 * Without content, `setup` gives a window with no plug-in, so the service behaves as in a browser.
 */
import { TestBed } from '@angular/core/testing';
import { LoggerService, pageWindow } from '@frame/contracts';
import { DeviceDetailsService } from '@frame/device';
import { Platform } from '@ionic/angular/platform';
import type { PhoneDirectory, PhoneEntry, PhoneFile, PhoneFileWriter } from '@plugins/phone-plugins';
import { FileSystemService } from './file-system.service';

const CACHE = 'file:///cache/';
const logger = { debug: vi.fn(), info: vi.fn(), warn: vi.fn(), error: vi.fn() };

/** A cache directory with files (their texts) and folders (null). A file named "locked" cannot be removed. */
function fakeCache(content: Record<string, string | null>) {
  const entry = (name: string) => {
    // Both ways of removal share this function, so the name alone decides whether it fails. The
    // code and message come back in the log text that the first test expects.
    const remove: PhoneEntry['remove'] = (removed, failed) => {
      if (name === 'locked') return failed({ code: 6, message: 'No' });
      delete content[name];
      removed();
    };
    const isDirectory = content[name] === null;
    return {
      isDirectory,
      isFile: !isDirectory,
      name,
      fullPath: `/${name}`,
      toURL: () => CACHE + name,
      toInternalURL: () => `cdvfile://cache/${name}`,
      // A folder that isn't empty can't be removed this way.
      remove: isDirectory ? (_: () => void, failed: (error: { code: number }) => void) => failed({ code: 9 }) : remove,
      removeRecursively: remove,
      createWriter: (made: (writer: PhoneFileWriter) => void) => {
        const writer: PhoneFileWriter = {
          onwriteend: null,
          onerror: null,
          // Looks up `onwriteend` when the work ends, not when it starts, because the service sets
          // a new handler for each step.
          truncate: size => {
            content[name] = content[name]!.slice(0, size);
            queueMicrotask(() => writer.onwriteend!());
          },
          write: async blob => {
            const text = await blob.text();
            // Overwrites from the start and keeps the rest, as a file does. Without the
            // truncation, "new" over "a long old statement" would give "newong old statement".
            content[name] = text + content[name]!.slice(text.length);
            writer.onwriteend!();
          },
        };
        made(writer);
      },
    };
  };
  const directory: Partial<PhoneDirectory> = {
    createReader: () => ({ readEntries: listed => listed(Object.keys(content).map(entry)) }),
    getFile: (name, _, found) => {
      // An existing text stays as it is, so emptying the file is left to the service.
      content[name] ??= '';
      found(entry(name) as unknown as PhoneFile);
    },
  };
  return directory as PhoneDirectory;
}

function setup(content?: Record<string, string | null>): FileSystemService {
  const page = content && {
    cordova: { file: { cacheDirectory: CACHE } },
    // For another address neither callback is called, so a wrong directory shows up as a test that
    // times out.
    resolveLocalFileSystemURL: (address: string, found: (entry: PhoneEntry) => void) =>
      address === CACHE && found(fakeCache(content)),
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: pageWindow, useValue: page ?? {} },
      { provide: Platform, useValue: { ready: async () => 'ready' } },
      {
        provide: DeviceDetailsService,
        useValue: { isCordova: () => Boolean(content), isAndroid: () => false, isIOS: () => true },
      },
      { provide: LoggerService, useValue: logger },
    ],
  });
  return TestBed.inject(FileSystemService);
}

// The fake removes entries synchronously, so the result is complete once the call resolves. The
// locked file comes first, which proves that the loop goes on after a failure.
test('clearing removes files and whole folders, and goes on if one can’t be removed', async () => {
  const content = { locked: 'A', photos: null, 'pay.pdf': 'B' };
  await setup(content).lumenoClearCacheDirectory();
  expect(Object.keys(content)).toEqual(['locked']);
  expect(logger.debug).toHaveBeenCalledWith('Failed to remove file.', {
    error: "path: 'file:///cache/locked', code: 6, message: 'No'",
  });
});

test('a saved file replaces a longer one of its name', async () => {
  const content = { 'pay.pdf': 'a long old statement' };
  const saved = await setup(content).saveBlob('pay.pdf', new Blob(['new']));
  expect(content['pay.pdf']).toBe('new');
  expect(saved).toEqual({ url: `${CACHE}pay.pdf`, internalUrl: 'cdvfile://cache/pay.pdf', fullPath: '/pay.pdf' });
});

// The first two names contain a separator, the last two are caught by the list of refused names.
// The empty content shows that no file was created before the refusal.
test.each(['../pay.pdf', 'a\\b', '..', ''])('a name that leads elsewhere is refused: "%s"', async name => {
  const content = {};
  await expect(setup(content).saveBlob(name, new Blob(['x']))).rejects.toThrow('not the name of a file');
  expect(content).toEqual({});
});

test('in a browser clearing does nothing and saving fails', async () => {
  const files = setup();
  await files.lumenoClearCacheDirectory();
  await expect(files.saveBlob('pay.pdf', new Blob())).rejects.toThrow('FileSystemService');
});
