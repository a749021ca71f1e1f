/*
 * Ties the HTML controls beside the phone to the phone's state and to callbacks from the caller.
 * Settings flow both ways: an edit in the form goes to `phone.change`, and `showSettings` writes
 * the current values back, which fires no change event and so cannot loop. Buttons whose effect
 * reaches beyond the phone object call the handlers in `PhoneEvents`.
 */
import { listDemoUsers } from './demo-users';
import type { Phone, PhoneSettings } from './phone-device';
import { tapNotification } from './plugins/push';
import { isRecord } from './protocol';

interface PhoneEvents {
  pause(isPaused: boolean): void;
  back(): void;
  sessionTimeout(): void;
  inactivityTimeout(): void;
  reset(): void;
}

/**
 * `JSON.parse` throws on empty or half-typed text; that counts as "no record" here, so it can run
 * on each keystroke.
 */
function isJsonRecord(text: string): boolean {
  try {
    return isRecord(JSON.parse(text));
  } catch {
    return false;
  }
}

const settingsForm = () => document.getElementById('settings') as HTMLFormElement;

/** Some settings can also be changed in the phone's own dialogs. */
export function showSettings(settings: PhoneSettings): void {
  // Control names must equal the keys of `PhoneSettings`: a text field with another name would
  // show "undefined".
  for (const field of settingsForm().elements) {
    const control = field as HTMLInputElement | HTMLSelectElement;
    const value = settings[control.name as keyof PhoneSettings];
    if (control.type === 'checkbox') (control as HTMLInputElement).checked = value === true;
    else control.value = String(value);
  }
}

/** Connects the developer controls next to the phone. */
export function startControls(phone: Phone, events: PhoneEvents): void {
  const onClick = (id: string, run: (button: HTMLElement) => void) => {
    const button = document.getElementById(id)!;
    button.addEventListener('click', () => run(button));
  };

  void listDemoUsers(document.getElementById('demo')!);

  const form = settingsForm();
  showSettings(phone.settings);
  form.addEventListener('submit', event => event.preventDefault());
  form.addEventListener('change', event => {
    const control = event.target as HTMLInputElement;
    // Passes on only the edited setting, such as `{ online: false }`; `Phone.change` merges it
    // into the others.
    phone.change({ [control.name]: control.type === 'checkbox' ? control.checked : control.value });
  });

  let isPaused = false;
  onClick('pause', button => {
    isPaused = !isPaused;
    button.textContent = isPaused ? 'Resume app' : 'Pause app';
    events.pause(isPaused);
  });
  // These handlers are passed without their object, so they must not rely on `this`.
  onClick('back', events.back);
  onClick('session-timeout', events.sessionTimeout);
  onClick('inactivity-timeout', events.inactivityTimeout);
  onClick('reset', events.reset);
  onClick('clear-log', () => phone.log.clear());

  const notification = document.getElementById('notification') as HTMLFormElement;
  const data = notification.elements.namedItem('data') as HTMLInputElement;
  // A non-empty validity message makes the browser block the submit, so the parse below gets text
  // that has passed this check. It runs on input only, so the initial text must be a valid record
  // too.
  data.addEventListener('input', () => data.setCustomValidity(isJsonRecord(data.value) ? '' : 'Write a JSON record.'));
  notification.addEventListener('submit', event => {
    event.preventDefault();
    tapNotification(JSON.parse(data.value) as object);
  });

  // In a small window, the controls cover the phone.
  const controls = document.getElementById('controls')!;
  const opener = document.getElementById('open-controls')!;
  const showControls = (isOpen: boolean) => {
    controls.classList.toggle('is-open', isOpen);
    opener.setAttribute('aria-expanded', String(isOpen));
    (isOpen ? document.getElementById('close-controls')! : opener).focus();
  };
  onClick('open-controls', () => showControls(true));
  onClick('close-controls', () => showControls(false));

  const clock = document.getElementById('clock')!;
  const showTime = () =>
    (clock.textContent = new Date().toLocaleTimeString([], { hour: '2-digit', minute: '2-digit' }));
  // The interval first fires after ten seconds, so the time is drawn once at the start.
  showTime();
  setInterval(showTime, 10_000);
}
