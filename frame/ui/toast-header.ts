import { Injectable, inject } from '@angular/core';
import { answerIn } from '@frame/contracts';
import { Actions } from '@ngrx/effects';

/** Whose outcome toasts are about. */
export interface ToastSubject {
  /** The header for toasts that have none of their own. */
  header?: string;
}

/**
 * Knows which outcome a toast belongs to. If users leave a form while it is being sent, the effect's "Shift saved" would
 * otherwise seem to be about the form that they have opened since.
 *
 * Effects and pages show the toast as soon as they learn the outcome. Only the outcome of another write can come in
 * between, so that ends the subject.
 */
@Injectable({ providedIn: 'root' })
export class ToastHeader {
  private subject?: ToastSubject;

  constructor() {
    inject(Actions).subscribe(action => {
      if (answerIn(action).write) this.subject = undefined;
    });
  }

  get current(): string | undefined {
    return this.subject?.header;
  }

  isAbout(subject: ToastSubject): boolean {
    return this.subject === subject;
  }

  begin(subject: ToastSubject): void {
    this.subject = subject;
  }

  end(subject: ToastSubject): void {
    if (this.subject === subject) this.subject = undefined;
  }
}
