/*
 * Runs the welcome carousel against a simulated shell and checks when it appears and what it
 * stores. `show` sets the stored value, renders the component and waits until that value has been
 * requested. The answer is handled later, so each test still waits for the dialog or the signal.
 */
import { TestBed } from '@angular/core/testing';
import { TenantTestApp } from '@session/tenant/testing/tenant-test-app';
import { b64EncodeStr } from '@shell/common/utilities';
import { LumenoWelcomeCarouselComponent } from './lumeno-welcome-carousel.component';

const SEEN_KEY = 'firstTimeUser';

async function show(stored?: string) {
  const app = new TenantTestApp({ inShell: true });
  if (stored) app.shell.values.set(SEEN_KEY, stored);
  // The tests' page has no top layer.
  HTMLDialogElement.prototype.showModal ??= function () {
    this.open = true;
  };
  const fixture = TestBed.createComponent(LumenoWelcomeCarouselComponent);
  fixture.autoDetectChanges();
  await vi.waitFor(() => expect(app.shell.requests('getGlobalData')).toContainEqual({ key: SEEN_KEY }));
  const page: HTMLElement = fixture.nativeElement;
  const buttons = () => [...page.querySelectorAll<HTMLElement>('zuv-button')];
  const isWelcomed = () => fixture.componentInstance['notFirstTimeUser']();
  return { app, page, buttons, isWelcomed, carousel: fixture.componentInstance };
}

// The component compares with the exact text `true`, so neither capitals nor an encoded form
// counts as seen.
test.each([undefined, 'TRUE', b64EncodeStr('true')])('a stored %s counts as not welcomed yet', async stored => {
  const { app, page, buttons, carousel } = await show(stored);
  const shownAtEnd: unknown[] = [];
  // Records what the page holds when `ended` fires. The expected `[null]` means one event, with
  // the dialog already gone.
  carousel.ended.subscribe(() => shownAtEnd.push(page.querySelector('dialog')));
  await vi.waitFor(() => expect(page.querySelector('dialog')).not.toBeNull());
  buttons()
    .find(button => button.textContent === 'mobile.common.Skip')!
    .click();
  await vi.waitFor(() => expect(app.shell.values.get(SEEN_KEY)).toBe('true'));
  await vi.waitFor(() => expect(shownAtEnd).toEqual([null]));
});

test('a user who has seen the welcome doesn’t see it again', async () => {
  const { page, isWelcomed } = await show('true');
  await vi.waitFor(() => expect(isWelcomed()).toBe(true));
  expect(page.querySelector('dialog')).toBeNull();
});

test('on a full phone, the welcome doesn’t cover what a later login page says', async () => {
  const { app, page, buttons } = await show();
  app.shell.refusesEverything = true;
  await vi.waitFor(() => expect(page.querySelector('dialog')).not.toBeNull());
  buttons()
    .find(button => button.textContent === 'mobile.common.Skip')!
    .click();
  // This second component shares the root injector with the first, so it finds the signal that
  // closing has set, although the shell refused to store anything.
  const later = TestBed.createComponent(LumenoWelcomeCarouselComponent);
  await vi.waitFor(() => expect(later.componentInstance['notFirstTimeUser']()).toBe(true));
});
