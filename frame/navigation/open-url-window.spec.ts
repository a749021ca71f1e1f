/*
 * Checks which window `OpenUrlWindowService` opens, and at which address, with plain objects in
 * place of the browser's windows. `page` is the app's own window, and `opened` is what its `open`
 * returns. All tests share them, so what the service or a test changes has to be restored before
 * the next one.
 */
import { TestBed } from '@angular/core/testing';
import { pageWindow } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { OpenUrlWindowService } from './open-url-window.service';
import { AlertController } from '@frame/ui/overlays';

const opened = { closed: false, opener: {} as unknown, close: vi.fn(), location: { replace: vi.fn() } };
const page = { open: vi.fn<() => unknown>(() => opened), location: { href: '' }, cordova: undefined as unknown };
/**
 * The alert counts as dismissed at once, without a button being pressed. A test that needs the tap
 * takes the handler from the recorded options and calls it.
 */
const create = vi.fn(async (_options: { buttons: { handler?: () => void }[] }) => ({
  present: async () => undefined,
  onDidDismiss: async () => undefined,
}));
let windows: OpenUrlWindowService;

beforeEach(() => {
  // Clears only the recorded calls: `page.open` still returns `opened` afterwards.
  vi.clearAllMocks();
  // A browser gives a new window a reference to the one that opened it. The service sets it to
  // null, so it has to be put back.
  opened.opener = page;
  page.cordova = undefined;
  TestBed.configureTestingModule({
    providers: [
      { provide: pageWindow, useValue: page },
      { provide: AlertController, useValue: { create } },
      { provide: TranslationService, useValue: { instant: (key: string) => key } },
    ],
  });
  windows = TestBed.inject(OpenUrlWindowService);
});

test.each([
  ['/settings', '/settings'],
  ['lumeno://home', 'lumeno://home'],
  ['example.com/a', 'http://example.com/a'],
  ['javascript:alert(1)', 'http://javascript:alert(1)'],
])('"%s" opens as "%s"', (url, address) => {
  windows.open(url);
  expect(page.location.href).toBe(address);
});

test('mail links aren’t changed, and open in a new window', () => {
  windows.openMailTo('ida@example.com');
  expect(page.open).toHaveBeenCalledWith('mailto:ida@example.com', '_blank', undefined);
});

test('a reserved window opens at once and shows its address later', async () => {
  const reserved = windows.reserveWindow();
  expect(page.open).toHaveBeenCalledOnce();
  await expect(reserved.show('https://reports.example/')).resolves.toBe(opened);
  expect(opened.location.replace).toHaveBeenCalledWith('https://reports.example/');
  // Still one call: the address went into the reserved window, not into a second one.
  expect(page.open).toHaveBeenCalledOnce();
});

test('inside the shell, the phone’s browser opens only when the address is known', async () => {
  const open = vi.fn();
  // Must be set before `reserveWindow`, which decides at that moment between the phone's browser
  // and a window.
  page.cordova = { InAppBrowser: { open } };
  const reserved = windows.reserveWindow();
  expect(open).not.toHaveBeenCalled();
  await reserved.show('https://reports.example/');
  expect(open).toHaveBeenCalledWith('https://reports.example/', '_system');
  expect(page.open).not.toHaveBeenCalled();
});

test.each([
  ['reserved', () => void windows.reserveWindow().show('https://reports.example/')],
  ['opened directly', () => windows.openInSystemBrowser('https://reports.example/')],
])('a window that the browser blocks is offered in a message: %s', async (_, open) => {
  // Blocks just the first attempt. The one made by the button gets `opened` again.
  page.open.mockReturnValueOnce(null);
  open();
  await vi.waitFor(() => expect(create).toHaveBeenCalledOnce());
  page.open.mockClear();
  // The last button opens the window; the one before it cancels and has no handler.
  create.mock.lastCall![0].buttons.at(-1)!.handler!();
  expect(page.open).toHaveBeenCalledExactlyOnceWith('https://reports.example/', expect.any(String), undefined);
});

test.each([
  { name: 'a new window', open: () => windows.open('https://other.example', { external: true }), canReach: false },
  { name: 'the system browser', open: () => windows.openInSystemBrowser('https://other.example'), canReach: false },
  { name: 'a reserved window', open: () => windows.reserveWindow(), canReach: false },
  { name: 'the identity server’s window', open: () => windows.reserveWindow({ keepsOpener: true }), canReach: true },
])('$name can reach the app’s own tab: $canReach', ({ open, canReach }) => {
  open();
  expect(opened.opener).toBe(canReach ? page : null);
});
