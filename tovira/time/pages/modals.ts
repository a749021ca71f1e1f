import { ElementRef, inject } from '@angular/core';
import { Store, type Action } from '@ngrx/store';
import { SentForms } from './sent-forms.service';

/**
 * For a form: closes it and dispatches its outcome, once. It comes back with what the user has entered if the action
 * fails, whose effect has to follow it with `SentForms`. What is given besides goes to whoever waits for the modal.
 */
export function injectSendForm() {
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const store = inject(Store);
  const sentForms = inject(SentForms);
  let isSent = false;
  return (action: Action, data?: unknown): void => {
    if (isSent) return;
    isSent = true;
    const modal = host.closest('ion-modal');
    if (modal) void sentForms.close(modal, action, () => (isSent = false), data);
    store.dispatch(action);
  };
}
