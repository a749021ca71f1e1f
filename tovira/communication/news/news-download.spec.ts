/*
 * Runs the download service against a fake phone, and checks the slices written and the one
 * outcome recorded. `setup` builds the fakes and can make a single step fail, and `download`
 * starts an attachment and waits for its outcome. Both tables download twice with the same
 * service: the first to show that an existing file is overwritten, the second that a failure
 * leaves the service able to start again.
 */
import { TestBed } from '@angular/core/testing';
import { LoggerService, pageWindow } from '@frame/contracts';
import { DeviceDetailsService } from '@frame/device';
import { FileSystemService } from '@frame/storage';
import type { PhoneFileWriter } from '@plugins/phone-plugins';
import { of } from 'rxjs';
import type { NewsInfoItem } from './news-api';
import { NewsInformationDownloadService } from './news-information-download.service';
import { NewsInformationService } from './news-information.service';

type Step = 'resolve' | 'getFile' | 'createWriter' | 'third write' | 'preview';
type Callback = (value?: unknown) => void;

/** A phone that fails at one step, and a loaded file of some size. */
function setup({ size = 1, fileName = 'a.pdf', failsAt }: { size?: number; fileName?: string; failsAt?: Step }) {
  // The sizes written since the last `truncate`, in order.
  const writes: number[] = [];
  const outcomes: string[] = [];
  // Answers in a microtask, as a phone's callbacks also come after the call has returned, and
  // calls exactly one of the two.
  const step = (name: Step, value: unknown, succeed: Callback, fail: Callback) =>
    queueMicrotask(() => (name === failsAt ? fail({ code: 1, message: 'No' }) : succeed(value)));
  const writer: PhoneFileWriter = {
    onwriteend: null,
    onerror: null,
    // Emptying `writes` stands for emptying the file. If the service didn't truncate, the second
    // download would add its slices to those of the first.
    truncate: () => queueMicrotask(() => ((writes.length = 0), writer.onwriteend!())),
    write: slice =>
      queueMicrotask(() => {
        // Two slices are in by now, so the file must be longer than 2 × 104,448 = 208,896 bytes to
        // get here; the failing case uses 400,000.
        if (failsAt === 'third write' && writes.length === 2) return writer.onerror!({ code: 10 });
        writes.push(slice.size);
        writer.onwriteend!();
      }),
  };
  const file = {
    toURL: () => 'file:///cache/a.pdf',
    createWriter: (made: Callback, fail: Callback) => step('createWriter', writer, made, fail),
  };
  // Accepts any name, so the case with "../tokens" passes only if the service itself refuses that
  // name.
  const directory = {
    getFile: (_name: string, _options: object, found: Callback, fail: Callback) => step('getFile', file, found, fail),
  };
  const open = (_url: string, _type: string, { success, error }: Record<string, Callback>) =>
    step('preview', undefined, () => (outcomes.push('previewed'), success()), error);
  const record = (kind: string) => (_id: number, error: Error) => void outcomes.push(`${kind}: ${error.message}`);

  TestBed.configureTestingModule({
    providers: [
      { provide: LoggerService, useValue: { warn: vi.fn() } },
      { provide: DeviceDetailsService, useValue: { isCordova: () => true } },
      { provide: FileSystemService, useValue: { cacheDirectory: Promise.resolve('file:///cache/') } },
      {
        provide: pageWindow,
        useValue: {
          cordova: { plugins: { fileOpener2: { open } } },
          resolveLocalFileSystemURL: (_url: string, found: Callback, fail: Callback) =>
            step('resolve', directory, found, fail),
        },
      },
      {
        provide: NewsInformationService,
        useValue: {
          loadContentAttachment: vi.fn(),
          fileLoad: () =>
            of({
              loading: false,
              file: { data: new Blob([new Uint8Array(size)]), contentType: 'application/pdf', fileName },
            }),
          setContentAttachmentDownloadError: record('download'),
          setContentfileStorageError: record('storage'),
          setContentAttachmentFileSupportError: record('support'),
        },
      },
    ],
  });
  async function download() {
    // Remembered so that a second call waits for its own outcome and doesn't return the first one.
    const before = outcomes.length;
    TestBed.inject(NewsInformationDownloadService).downloadAttachment({ contentId: 7 } as NewsInfoItem);
    await vi.waitFor(() => expect(outcomes).toHaveLength(before + 1));
    return outcomes[before];
  }
  return { writes, download };
}

// The sizes lie around the limit of 104,448 bytes per slice: one byte more needs a second slice,
// and an empty file still gets one write of 0 bytes.
test.each([
  [0, [0]],
  [104_448, [104_448]],
  [104_449, [104_448, 1]],
])('%i bytes are written as %j, over what was there', async (size, slices) => {
  const { writes, download } = setup({ size });
  await download();
  expect(await download()).toBe('previewed');
  expect(writes).toEqual(slices);
});

test.each<[Parameters<typeof setup>[0], string]>([
  [{ failsAt: 'resolve' }, 'download: Unable to resolve file system URL. FileError: { code: 1, message: No }'],
  [{ failsAt: 'getFile' }, 'storage: Error getting or creating file for news & info attachment with ContentId: 7'],
  [{ fileName: '../tokens' }, 'storage: Error getting or creating file'],
  [{ failsAt: 'createWriter' }, 'storage: Error creating FileWriter'],
  [{ failsAt: 'third write', size: 400_000 }, 'storage: Unable to write file'],
  [{ failsAt: 'preview' }, 'support: ContentId: 7, FileName: a.pdf, FileUrl: file:///cache/a.pdf'],
])('%j is recorded, and blocks no later download', async (situation, outcome) => {
  const { download } = setup(situation);
  expect(await download()).toContain(outcome);
  // Would time out if the first failure had left the download marked as running.
  expect(await download()).toContain(outcome);
});
