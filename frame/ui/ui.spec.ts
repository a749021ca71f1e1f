/*
 * Checks toasts, the loading overlay, the session time-out warning, titles, questions and the
 * guards against double taps. The controllers are replaced by objects that record what is
 * presented or dismissed. The clock stands still until a test advances it, so limits can be
 * checked to the millisecond. Advancing it asynchronously also lets pending promises settle, which
 * is why some tests advance by 0.
 */
import type { AlertButton, AlertOptions } from '@ionic/core/components';
import { Title } from '@angular/platform-browser';
import { TestBed } from '@angular/core/testing';
import { AuthActions, LoggerService, ShowToast, ToastType } from '@frame/contracts';
import { Writes } from '@frame/http/writes';
import { TranslationService } from '@frame/language';
import { Actions } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { EMPTY, Subject, firstValueFrom, of, throwError } from 'rxjs';
import { AccessibilityTimeoutComponent } from './accessibility-timeout.component';
import {
  AppLoadingService,
  REAUTHENTICATION_ATTEMPT_COMPLETED,
  REAUTHENTICATION_BROWSER_SIGNIN,
  USER_INITIATE_REAUTHENTICATION,
} from './app-loading.service';
import { DialogService } from './dialog.service';
import { AlertController, LoadingController, ModalController, ToastController, oneAtATime } from './overlays';
import { TitleService } from './title.service';
import { ToastEffects } from './toast.effects';

const logger = { provide: LoggerService, useValue: { debug: vi.fn(), error: vi.fn() } };
/**
 * Texts are their own keys, so the tests can expect keys on the screen.
 */
const translation = {
  provide: TranslationService,
  useValue: { instant: (key: string) => key, shownText: (key: string) => key },
};

// This also replaces `Date`, so `Date.now()` in the code under test moves together with its
// timers.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * A toast counts as shown when it is presented, not when it is created, so one that was replaced
 * during its creation is missing from `shown`. `onDidDismiss` serves all toasts of a test and
 * decides how long they stay.
 */
function startToasts(onDidDismiss: () => Promise<unknown>) {
  const actions = new Subject<object>();
  const shown: unknown[] = [];
  const create = async ({ message, header }: { message: string; header?: string }) => ({
    present: async () => shown.push([header, message].filter(Boolean).join(': ')),
    remove: () => undefined,
    dismiss: async () => true,
    onDidDismiss,
  });
  TestBed.configureTestingModule({
    providers: [
      ToastEffects,
      translation,
      { provide: Actions, useValue: actions },
      { provide: ToastController, useValue: { create } },
    ],
  });
  TestBed.inject(ToastEffects).showToast$.subscribe();
  return { actions, shown };
}

// The first error closes at once, but holds the second back until 4000 ms. At 1000 ms, only the
// waiting toast still counts as running work. At 5000 ms the second has been shown and closed too,
// so nothing is left to wait for.
test('an update of the app also waits for toasts whose turn hasn’t come, if the user closes the first at once', async () => {
  const { actions, shown } = startToasts(async () => ({ role: 'cancel' }));
  const { areRunning } = TestBed.inject(Writes);
  for (const message of ['Not sent', 'Not saved'])
    actions.next(ShowToast({ id: message, type: ToastType.Danger, message }));
  await vi.advanceTimersByTimeAsync(1000);
  expect([shown, areRunning()]).toEqual([['Not sent'], true]);
  await vi.advanceTimersByTimeAsync(4000);
  expect([shown, areRunning()]).toEqual([['Not sent', 'Not saved'], false]);
});

// All seven arrive at 0 ms. "Saved" and the first "Not loaded" are replaced while they are being
// created, as the same text doesn't wait. "Not sent" follows at 4000 ms and "W-4: Sent" at 8000
// ms, after 4000 ms for each error. A header holds the next one back for 2500 ms: "MW507: Sent"
// comes at 10,500 ms and the last "Saved" at 13,000 ms.
test('a toast replaces the one before it, but not before an error or a toast with a header can be read', async () => {
  // These toasts never close by themselves, so what comes next is due to the waiting times alone.
  const { actions, shown } = startToasts(() => new Promise(() => undefined));
  const { Danger, Success } = ToastType;
  for (const [message, type, header] of [
    ['Saved', Success],
    ['Not loaded', Danger],
    ['Not loaded', Danger],
    ['Not sent', Danger],
    ['Sent', Success, 'W-4'],
    ['Sent', Success, 'MW507'],
    ['Saved', Success],
  ] as const) {
    actions.next(ShowToast({ id: message, type, message, header }));
  }
  await vi.advanceTimersByTimeAsync(1000);
  expect(shown).toEqual(['Not loaded']);
  await vi.advanceTimersByTimeAsync(4000);
  expect(shown).toEqual(['Not loaded', 'Not sent']);
  await vi.advanceTimersByTimeAsync(4000);
  expect(shown).toEqual(['Not loaded', 'Not sent', 'W-4: Sent']);
  await vi.advanceTimersByTimeAsync(6000);
  expect(shown.slice(3)).toEqual(['MW507: Sent', 'Saved']);
});

// The action sheet leaves an error alone because of its color. The plain alert is filtered out
// before the top toast is even looked up, and a text field in it lifts that exception.
test.each([
  ['ion-action-sheet', 'success', 1],
  ['ion-action-sheet', 'danger', 0],
  ['ion-alert', 'success', 0],
  ['ion-alert with a text field', 'success', 1],
])('when %s opens, a toast of the kind "%s" is closed %i times', async (name, color, times) => {
  const dismiss = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      ToastEffects,
      translation,
      { provide: Actions, useValue: EMPTY },
      { provide: ToastController, useValue: { getTop: async () => ({ color, dismiss }) } },
    ],
  });
  const watching = TestBed.inject(ToastEffects).makeRoom$.subscribe();
  // Whatever follows " with " in the name adds an input; the words themselves don't matter.
  const [tag, content] = name.split(' with ');
  const overlay = document.body.appendChild(document.createElement(tag));
  if (content) overlay.append(document.createElement('input'));
  const kind = tag === 'ion-alert' ? 'Alert' : 'ActionSheet';
  overlay.dispatchEvent(new Event(`ion${kind}WillPresent`, { bubbles: true }));
  // No time needs to pass, but the promise of `getTop` has to settle before the toast can be
  // dismissed.
  await vi.advanceTimersByTimeAsync(0);
  overlay.remove();
  watching.unsubscribe();
  expect(dismiss).toHaveBeenCalledTimes(times);
});

describe('the loading overlay', () => {
  let actions: Subject<{ type: string }>;
  let overlays: { isShown: boolean; present(): Promise<void>; dismiss(): Promise<void> }[];
  let loading: AppLoadingService;

  beforeEach(() => {
    actions = new Subject();
    overlays = [];
    // Each call adds an entry, so the length of `overlays` tells whether one overlay was reused or
    // a second one created.
    const create = async () => {
      const overlay = {
        isShown: false,
        present: async () => void (overlay.isShown = true),
        dismiss: async () => void (overlay.isShown = false),
      };
      overlays.push(overlay);
      return overlay;
    };
    TestBed.configureTestingModule({
      providers: [
        logger,
        translation,
        { provide: Actions, useValue: actions },
        { provide: LoadingController, useValue: { create } },
        { provide: USER_INITIATE_REAUTHENTICATION, useValue: 'again' },
        { provide: REAUTHENTICATION_BROWSER_SIGNIN, useValue: 'browser' },
        { provide: REAUTHENTICATION_ATTEMPT_COMPLETED, useValue: 'done' },
      ],
    });
    loading = TestBed.inject(AppLoadingService);
  });

  const after = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);
  const shown = () => overlays.filter(({ isShown }) => isShown).length;

  // The first answer ends A, and its second value is dropped. B keeps the overlay open until it
  // fails. C starts 99 ms later, just before the overlay would close, and so takes it over.
  // Unsubscribing from C counts as its end: 99 ms later the overlay is still there, and after 1 ms
  // more it is gone.
  test('is shared by all work, closes 100 ms after the last of it, and stays open if more follows', async () => {
    const [first, second, third] = [new Subject<number>(), new Subject<number>(), new Subject<number>()];
    const answers: number[] = [];
    loading.watchObservable(first, 'A').subscribe(answer => answers.push(answer));
    loading.watchObservable(second, 'B').subscribe({ error: () => undefined });
    await after(0);
    expect(shown()).toBe(1);
    first.next(1);
    first.next(2);
    await after(200);
    expect([answers, first.observed, shown()]).toEqual([[1], false, 1]);
    second.error('failed');
    await after(99);
    const waiting = loading.watchObservable(third, 'C').subscribe();
    await after(200);
    expect(shown()).toBe(1);
    waiting.unsubscribe();
    await after(99);
    expect(shown()).toBe(1);
    await after(1);
    expect([shown(), overlays.length]).toEqual([0, 1]);
  });

  test.each([
    ['an answer', of(1)],
    ['a failure', throwError(() => 'failed')],
    ['no answer', EMPTY],
  ])('work that ends at once with %s leaves none on the screen', async (_, work) => {
    // Without an error handler, RxJS would throw the failure from a timer, and the case would fail
    // for that reason.
    loading.watchObservable<unknown>(work, 'A').subscribe({ error: () => undefined });
    // Longer than the 100 ms for closing, so that an overlay presented too late would be noticed
    // as well.
    await after(200);
    expect(shown()).toBe(0);
  });

  test.each(['browser', 'done'])('held back while the user signs in again, until "%s"', async end => {
    // This subject never emits, so the work is still running when the overlay is expected back.
    loading.watchObservable(new Subject(), 'A').subscribe();
    await after(0);
    actions.next({ type: 'again' });
    await after(100);
    expect(shown()).toBe(0);
    actions.next({ type: end });
    await after(0);
    expect(shown()).toBe(1);
  });
});

describe('the session time-out warning', () => {
  const dispatch = vi.fn();
  const dismiss = vi.fn(async () => true);
  let element: HTMLElement;

  // Returns a function that advances the clock by a step, and then gives the visible countdown and
  // the text for screen readers. Steps add up: 1000, 29,000 and 15,000 ms lead to 0:15 of a
  // minute.
  function open(milliseconds: number) {
    dispatch.mockClear();
    TestBed.configureTestingModule({
      providers: [
        translation,
        { provide: Store, useValue: { dispatch } },
        { provide: ModalController, useValue: { dismiss } },
      ],
    });
    const fixture = TestBed.createComponent(AccessibilityTimeoutComponent);
    // Must be set before the first `detectChanges`, which initializes the component.
    fixture.componentInstance.timeOutTime = Date.now() + milliseconds;
    fixture.detectChanges();
    element = fixture.nativeElement;
    return async (step: number) => {
      await vi.advanceTimersByTimeAsync(step);
      fixture.detectChanges();
      const announced = element.querySelector('[role=timer]')!.textContent.trim();
      return [element.querySelector('.countdown')!.textContent, announced];
    };
  }

  test('counts down, tells screen readers at 30, 15 and 0 seconds, and ends the session', async () => {
    const after = open(60_000);
    expect(await after(0)).toEqual(['1:00', '']);
    expect(element.querySelector('.countdown')!.getAttribute('aria-label')).toBe(
      '1 pellora.Validate_Lowercase_Minutes 00 pellora.Validate_Lowercase_Seconds',
    );
    expect(await after(1000)).toEqual(['0:59', '']);
    const left = (seconds: string) =>
      `0 pellora.Validate_Lowercase_Minutes ${seconds} pellora.Validate_Lowercase_Seconds`;
    expect(await after(29_000)).toEqual(['0:30', left('30')]);
    expect(await after(15_000)).toEqual(['0:15', left('15')]);
    expect(dispatch).not.toHaveBeenCalled();
    expect(await after(15_000)).toEqual(['0:00', left('00')]);
    await after(5000);
    // Comparing the whole list of calls also rules out that the session is ended twice.
    expect(dispatch.mock.calls).toEqual([[AuthActions.SessionTimedOut()]]);
  });

  test('ends the session when the phone wakes up after the time has passed', async () => {
    const after = open(60_000);
    await after(1000);
    // Moves the date without running timers, as when a phone sleeps. Counting ticks would still
    // leave 58 seconds at the next check, but by the date the end passed almost an hour ago.
    vi.setSystemTime(Date.now() + 3_600_000);
    await after(1000);
    expect(dispatch.mock.calls).toEqual([[AuthActions.SessionTimedOut()]]);
  });

  test('closes the dialog first if the user stays, even if the time runs out meanwhile', async () => {
    const after = open(60_000);
    await after(59_900);
    const pressedAt = Date.now();
    let close = (_: boolean) => undefined as void;
    // Keeps the dialog closing until `close` is called. The promise runs its callback at once, so
    // `close` is already the real one when the button is clicked.
    dismiss.mockReturnValueOnce(new Promise(resolve => (close = resolve)));
    element.querySelectorAll<HTMLElement>('zuv-button')[1]!.click();
    // Now 60,200 ms have passed, more than the session had, and still neither outcome may be
    // dispatched.
    await after(300);
    expect(dispatch).not.toHaveBeenCalled();
    close(true);
    // Destroys the component as soon as the dialog is closed. The answer must still be dispatched,
    // with the time of the tap and not that of the closing.
    TestBed.resetTestingModule();
    await vi.advanceTimersByTimeAsync(60_000);
    expect(dispatch.mock.calls).toEqual([[AuthActions.StaySignedIn(pressedAt)]]);
  });
});

test('titles end with the product’s name by default', () => {
  TestBed.configureTestingModule({ providers: [translation] });
  const title = TestBed.inject(TitleService);
  const shown = () => TestBed.inject(Title).getTitle();
  title.setTitleByKey('pellora.Search');
  expect(shown()).toBe('pellora.Search | Tovira');
  const uncover = title.coverTitleByKey('pellora.Select');
  expect(shown()).toBe('pellora.Select | Tovira');
  // The covered title is put back as it was, so the product's name isn't added a second time.
  uncover();
  expect(shown()).toBe('pellora.Search | Tovira');
  title.setTitleNoBranding('Search');
  expect(shown()).toBe('Search');
  title.clearTitle();
  expect(shown()).toBe('');
});

// The second tap is ignored while the first call waits for `opened`. The third comes after the
// first has finished and counts again, which makes two.
test('a double tap opens only one overlay', async () => {
  const opened = new Subject<void>();
  let overlays = 0;
  const tap = oneAtATime(async () => {
    overlays++;
    await firstValueFrom(opened);
  });
  const first = tap();
  void tap();
  opened.next();
  await first;
  void tap();
  expect(overlays).toBe(2);
});

// All three calls start before any of them settles. The second finds its texts among those being
// opened and resolves to false, while B differs in its header. Once the first is presented, its
// texts are released, so asking later opens it again: A, B and A are three in all.
test('a question opens once after a double tap, and again later', async () => {
  const present = vi.fn();
  const create = async () => ({ present, onDidDismiss: async () => ({ role: 'confirm' }) });
  TestBed.configureTestingModule({ providers: [translation, { provide: AlertController, useValue: { create } }] });
  const dialogs = TestBed.inject(DialogService);
  const ask = (header: string) => dialogs.confirm({ header, confirm: 'Remove' });
  expect(await Promise.all(['Remove A?', 'Remove A?', 'Remove B?'].map(ask))).toEqual([true, false, true]);
  expect(await ask('Remove A?')).toBe(true);
  expect(present).toHaveBeenCalledTimes(3);
});

// The handler's first answer is false, which keeps the alert open, so the next tap counts. The
// second answer is undefined and lets the alert close. The third tap gets false from the wrapper
// without reaching the handler, hence two calls.
test('while an alert is closing, a second tap on its button does nothing', async () => {
  const handler = vi.fn().mockReturnValueOnce(false);
  let tap!: (value?: unknown) => unknown;
  class Alerts extends AlertController {
    /**
     * Instead of opening an alert, this keeps the handler that the button has after `create` has
     * wrapped it.
     */
    protected override load = async () =>
      ({ create: async ({ buttons }: AlertOptions) => void (tap = (buttons![0] as AlertButton).handler!) }) as never;
  }
  await new Alerts().create({ buttons: [{ text: 'OK', handler }] });
  expect([tap(), tap(), tap()]).toEqual([false, undefined, false]);
  expect(handler).toHaveBeenCalledTimes(2);
});
