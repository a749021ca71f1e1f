import { Injectable } from '@angular/core';

/**
 * A header for toasts that have none of their own. If users leave a form while it is being sent, the effect's "Shift
 * saved" would otherwise seem to be about the form that they have opened since.
 */
@Injectable({ providedIn: 'root' })
export class ToastHeader {
  current?: string;

  /** Applies to every toast that is requested in the same task. */
  setForThisTask(text: string): void {
    this.current = text;
    setTimeout(() => (this.current = undefined));
  }
}
