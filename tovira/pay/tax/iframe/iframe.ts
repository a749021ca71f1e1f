/*
 * Starts the form engine in its container, reports to the parent window what happens to the form,
 * and answers the host's requests. A save validates first and only then collects the answers; a
 * blur request closes the field being edited and replies a little later under the name that the
 * host has chosen. The focus and touch listeners and the blur request share `activeField`. The
 * message listener is in place before `init` runs, while the listeners on the form wait until the
 * engine calls `formLoaded`.
 */
import { FrameEvent, HostEvent, OWN_ORIGIN, type FormMessage } from './messages';

/** The script of the page in which the form engine renders a withholding form. */

/** What the page's template and the scripts before this one put on the window. */
const page = window as unknown as Window & {
  formEngineBaseUrl: string;
  formEngineFormPath: string;
  formEnginePlatformName: string;
  formEnginePrefillData: unknown;
  $(selector: string): { fe(operation: string, ...args: unknown[]): void };
  addResizeListener(element: Element, listener: () => void): void;
};

const COMPONENT = '.fe-component';
const REPORTING_FIELDS = `${COMPONENT} input, ${COMPONENT} textarea`;
const TEXT_FIELD_OR_SELECT =
  ':is(input:not([type]), input[type=text], input[type=password], textarea):not([readonly]), select';
const KEYBOARD_ANIMATION_WAIT = 500;
const FOCUS_CHANGE_WAIT = 250;

const platform = page.formEnginePlatformName;
const isIos = platform === 'ios';
let activeField: HTMLElement | null = null;

const post = (message: FormMessage) => {
  page.parent.postMessage(message, OWN_ORIGIN);
};
const fe = (operation: string, ...args: unknown[]) => page.$('.fe-container').fe(operation, ...args);
/**
 * An `Error` that the engine hands to the callback resolves the promise like any other value, so
 * `save` has to look for one itself.
 */
const ask = (operation: string) => new Promise(resolve => fe(operation, resolve));
const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error));

/** Listens on the page, so that it also works for fields that the engine adds later. */
function on(type: string, selector: string, listener: (element: HTMLElement, event: Event) => void): void {
  document.addEventListener(type, event => {
    // The target may be the document, which has no `closest`. Otherwise the listener gets the
    // nearest match, for example the link around a clicked image.
    const element = (event.target as Element).closest?.<HTMLElement>(selector);
    if (element) listener(element, event);
  });
}

function formLoaded(): void {
  post({ eventName: FrameEvent.FormLoaded });
  on('click', 'a[href^="http"]', (link, event) => {
    event.preventDefault();
    post({ eventName: FrameEvent.InstructionUrlClicked, instructionUrl: link.getAttribute('href')! });
  });
  for (const component of document.querySelectorAll(COMPONENT)) {
    page.addResizeListener(component, () => post({ eventName: FrameEvent.FormResized }));
  }
  if (platform !== 'browser') followFocus();
  if (isIos) {
    followTouches();
    on('change', `${COMPONENT} select`, select => select.blur());
  }
}

function followFocus(): void {
  on('focusin', REPORTING_FIELDS, field => {
    post({ eventName: FrameEvent.IFrameElementFocused, shouldHideKeyboard: false });
    activeField = field;
  });
  on('focusout', REPORTING_FIELDS, field => {
    activeField = null;
    // On a move between two fields, `focusout` comes before `focusin`. After 250 ms `activeField`
    // tells the cases apart: set again, the keyboard is still needed; null, no reporting field has
    // taken over.
    setTimeout(() => {
      const shouldHideKeyboard = !activeField && isIos && field.matches(TEXT_FIELD_OR_SELECT);
      post({ eventName: FrameEvent.IFrameBlurred, shouldHideKeyboard });
    }, FOCUS_CHANGE_WAIT);
  });
  on('click', 'input[type=radio], input[type=checkbox]', field => {
    // iOS raises no focus event for them.
    if (isIos) field.focus();
    post({ eventName: FrameEvent.FormResized });
  });
}

/** On iOS a tap inside a frame does not close the keyboard by itself. */
function followTouches(): void {
  let start: Touch | undefined;
  let touched: HTMLElement | undefined;
  on('touchstart', '*', (_, event) => {
    event.stopPropagation();
    start = (event as TouchEvent).touches[0];
  });
  on('touchend', '*', (element, event) => {
    event.stopPropagation();
    const end = (event as TouchEvent).changedTouches[0];
    // Only a touch that ends exactly where it began counts as a tap; a scroll ends elsewhere.
    if (end.screenX !== start?.screenX || end.screenY !== start.screenY) return;
    // The element of the previous tap. A select is not among the `REPORTING_FIELDS`, so it never
    // becomes `activeField`, and a tap away from it has to tell the host directly.
    const before = touched;
    touched = element;
    if (element.matches(TEXT_FIELD_OR_SELECT)) return;
    if (activeField) activeField.blur();
    else if (before?.matches('select')) post({ eventName: FrameEvent.IFrameElementBlurred, shouldHideKeyboard: true });
  });
}

async function save(): Promise<FormMessage> {
  // A falsy result means valid answers. An `Error` ends as `UnhandledError`, and anything else
  // goes to the host as the validation errors, without collecting any data.
  const validationErrors = await ask('validate');
  if (validationErrors instanceof Error) throw validationErrors;
  if (validationErrors) return { eventName: FrameEvent.FormValidationFailed, validationErrors };
  const formData = await ask('getFormData');
  return { eventName: FrameEvent.FormSaveCompleted, formData, previewData: await ask('getPreviewData') };
}

function blurActiveField(eventName: string = FrameEvent.IFrameElementBlurred): void {
  if (activeField) {
    activeField.blur();
    if (isIos) page.focus();
  }
  activeField = null;
  // Replies even if no field was active, because the host continues its save or cancel only on
  // this message.
  setTimeout(() => post({ eventName, shouldHideKeyboard: true }), KEYBOARD_ANIMATION_WAIT);
}

// Before the engine starts: a form that failed to load must still answer a cancel.
page.addEventListener('message', ({ source, data }: MessageEvent<FormMessage | null>) => {
  if (source !== page.parent) return;
  if (data?.eventName === HostEvent.BlurActiveElement) blurActiveField(data.continueAction);
  if (data?.eventName !== HostEvent.FormSaveInitiated) return;
  save().then(post, (error: unknown) => post({ eventName: FrameEvent.UnhandledError, error: messageOf(error) }));
});

try {
  const options = {
    baseUrl: page.formEngineBaseUrl,
    formPath: page.formEngineFormPath,
    enableFieldErrors: true,
    enableSummaryErrors: true,
  };
  fe('init', options, page.formEnginePrefillData, formLoaded);
} catch (error) {
  post({ eventName: FrameEvent.FormLoadFailed, error: messageOf(error) });
}
