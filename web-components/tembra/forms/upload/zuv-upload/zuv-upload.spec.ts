/*
 * Tests the upload field from dropped files through checks and requests to the resulting rows and
 * events. `setup` replaces `fetch` for one address with a server that answers by file name, mounts
 * the field and returns helpers to drop files, wait, read the rows and press their buttons.
 * Uploads run on after a drop, so a test that needs their outcome awaits `finished` first.
 */
import { expectAccessible, inner, mount, nextEvent, recordEvents, settled, userEvent } from '../../../testing';

const file = (name: string, size = 10, type = 'application/pdf') => new File([new Uint8Array(size)], name, { type });

/** The server refuses files named "refused", and never responds for those named "slow". */
async function setup(attributes = 'url="/files"') {
  const sent: string[] = [];
  vi.spyOn(window, 'fetch').mockImplementation(async (url, options) => {
    if (url !== '/files') return realFetch(url, options);
    const { name } = (options!.body as FormData).get('file') as File;
    sent.push(name);
    // Settles only by rejecting on abort, much as a real `fetch` would, so the upload stays in
    // progress until its row is cleared.
    if (name === 'slow') await new Promise((_, fail) => options!.signal!.addEventListener('abort', fail));
    return new Response(null, { status: name === 'refused' ? 500 : 201 });
  });
  const upload = await mount<HTMLZuvUploadElement>(`<zuv-upload aria-label="Files" ${attributes}></zuv-upload>`);
  const drop = async (...files: File[]) => {
    const dataTransfer = new DataTransfer();
    for (const one of files) dataTransfer.items.add(one);
    inner(upload, 'zuv-dropzone').dispatchEvent(new DragEvent('drop', { dataTransfer, bubbles: true, composed: true }));
    await settled();
  };
  const finished = async () => {
    // The count drops just before errors are copied to the row, so `settled` has to follow.
    await expect.poll(() => upload.getNumberOfFilesInProgress()).toBe(0);
    await settled();
  };
  // Gives each row as its message text, then the last part of the id of each visible button, so an
  // id ending in "-2-retry" becomes "retry". Name and size are in the row's shadow root and so not
  // in the text.
  const rows = () =>
    Array.from(upload.shadowRoot!.querySelectorAll('zuv-upload-file'), row => [
      row.textContent,
      ...Array.from(row.querySelectorAll('zuv-button:not([hidden])'), ({ id }) => id.split('-').pop()),
    ]);
  const press = (action: string, row = 0) => userEvent.click(inner(upload, `[id$="-${row}-${action}"]`));
  return { upload, sent, drop, finished, rows, press };
}

/**
 * Taken before a test installs the spy; read inside the mock, `window.fetch` would be the mock
 * itself and recurse.
 */
const realFetch = window.fetch.bind(window);
afterEach(() => vi.restoreAllMocks());

test('the errors of a file are shown in its row, and the others are still uploaded', async () => {
  const { upload, sent, drop, finished, rows, press } = await setup(
    'url="/files" accept="application/pdf" max-file-size="1500"',
  );
  // Only 1501 exceeds the limit, since 1500 itself is allowed. The two "good" files agree in name,
  // size and type, so they share a key, and five files give four rows.
  await drop(
    file('big', 1501),
    file('picture', 10, 'image/png'),
    file('refused'),
    file('good', 1500),
    file('good', 1500),
  );
  await finished();
  expect(rows()).toEqual([
    ['The file is too big. The limit is 1.5 KB.', 'clear'],
    ['The file type image/png is not accepted. Choose one of these: application/pdf', 'clear'],
    ['The upload failed.', 'retry', 'clear'],
    ['', 'delete'],
  ]);
  await expectAccessible(upload);

  await press('retry', 2);
  await finished();
  // The first two are sent at the same time.
  expect(sent.sort()).toEqual(['good', 'refused', 'refused']);
  expect((await upload.deleteFiles()).map(({ name }) => name)).toEqual(['good']);
});

test('without an address nothing is sent, and the field is in error until the file is cleared', async () => {
  const { upload, drop, finished, rows, press } = await setup('max-number-of-files="1"');
  await drop(file('good'));
  await finished();
  expect([rows(), await upload.uploadHasError()]).toEqual([[['The upload failed.', 'retry', 'clear']], true]);

  // Listening starts before the click, so that neither event can be missed.
  const events = ['zuvUploadFileCleared', 'zuvUploadAllErrorsCleared'].map(name => nextEvent(upload, name));
  await press('clear');
  await Promise.all(events);
  await expect.poll(() => inner(upload, 'zuv-dropzone').shadowRoot!.activeElement?.localName).toBe('input');
});

test('with too many files none is uploaded until the surplus is cleared', async () => {
  const { upload, sent, drop, finished, press } = await setup('url="/files" max-number-of-files="2"');
  // Three files pass the limit of 2, so all stay "listed". Clearing row 1, "b", leaves two, and
  // `removeRow` then starts "a" and "c".
  await drop(file('a'), file('b'), file('c'));
  expect([sent, await upload.uploadHasError()]).toEqual([[], true]);
  await press('clear', 1);
  await finished();
  expect([sent, await upload.uploadHasError()]).toEqual([['a', 'c'], false]);
});

test('clearing a file during its upload aborts it and leaves no error', async () => {
  const { upload, drop, finished, press } = await setup();
  const aborted = recordEvents(upload, 'zuvUploadFileAborted');
  await drop(file('slow'));
  await press('clear');
  // The aborted request still adds an error to its entry, but `renderErrors` skips an entry that
  // has left the list.
  await finished();
  expect([aborted.length, await upload.getFiles(), await upload.uploadHasError()]).toEqual([1, [], false]);
});

test('files that are uploaded already are not sent, and can be deleted', async () => {
  const { upload, sent, press } = await setup();
  const earlier = file('earlier');
  // The entry is marked as uploaded before its row loads, so `onUploadFileLoaded` returns without
  // sending it.
  await upload.uploadFiles([earlier], true);
  await settled();
  const removed = nextEvent(upload, 'zuvUploadFileRemoved');
  await press('delete');
  expect([(await removed).detail, sent]).toEqual([{ file: earlier }, []]);
});

test('a file that is already listed is refused with a message, and not announced as added', async () => {
  const { upload, drop, rows, press } = await setup();
  const note = () => upload.shadowRoot!.querySelector('[role="alert"]')?.textContent;
  const announced = () => inner(inner(upload, 'zuv-dropzone'), '.announcement').textContent;
  await drop(file('slow'));
  expect([note(), announced()]).toEqual([undefined, 'slow added']);
  await drop(file('slow'));
  expect([rows().length, note(), announced()]).toEqual([1, 'Already in the list: slow', '']);
  await press('clear');
  // Dropping an entry also empties `repeated`, which takes the note away.
  await expect.poll(note).toBeUndefined();
});
