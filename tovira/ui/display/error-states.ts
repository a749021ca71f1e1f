/*
 * Turns failed requests and absent items into a message with one button. Subclasses implement
 * `refreshData` and pipe their streams through the operators of the base class, which emit an
 * error state or null. The component renders the state it is given, and nothing for null.
 */
import { Component, input } from '@angular/core';
import { TranslatePipe } from '@frame/language';
import type { Store } from '@ngrx/store';
import { map, type OperatorFunction } from 'rxjs';
import { ListPlaceholderComponent } from '../list/list-placeholder.component';

/** The current pay period or the year to date. @public */
export enum PeriodScope {
  CURRENT = 'current',
  YTD = 'ytd',
}

interface ErrorState {
  label: { translationKey: string };
  handler: () => unknown;
  /** A translation key. */
  errorMessage: string;
}

type Failure = { status?: number } | null | undefined;

/** Offers a way back if an item no longer exists, and another try after any other failure. @public */
export abstract class ErrorStatesBase {
  readonly notFoundError: ErrorState = {
    label: { translationKey: 'mobile.common.goBack' },
    // Reads `navigation` when the button is tapped, not while this field is initialised, when the
    // constructor may not have assigned it yet.
    handler: () => this.navigation.back(),
    errorMessage: 'mobile.common.serverError.404',
  };

  constructor(
    protected readonly store: Store,
    protected readonly navigation: { back(): unknown },
  ) {}

  abstract refreshData(): unknown;

  /**
   * Any falsy item counts as absent, including one that has not loaded yet, so apply this once
   * loading is over.
   */
  createNotFoundError(): OperatorFunction<unknown, ErrorState | null> {
    return map(item => (item ? null : this.notFoundError));
  }

  /**
   * The counterpart of `createServer404`: a 404 gives null here and the not-found state there, so
   * on the same error at most one of them yields a state. A failure without a status can be tried
   * again.
   */
  createServerError(): OperatorFunction<Failure, ErrorState | null> {
    const tryAgain: ErrorState = {
      label: { translationKey: 'mobile.common.tryAgain' },
      handler: () => this.refreshData(),
      errorMessage: 'mobile.common.communicationHiccup',
    };
    return map(error => (error && error.status !== 404 ? tryAgain : null));
  }

  createServer404(): OperatorFunction<Failure, ErrorState | null> {
    return map(error => (error?.status === 404 ? this.notFoundError : null));
  }
}

@Component({
  selector: 'pla-error-state',
  imports: [ListPlaceholderComponent, TranslatePipe],
  template: `
    @if (state(); as state) {
      <pla-list-placeholder failed [actions]="[state]">{{ state.errorMessage | translate }}</pla-list-placeholder>
    }
  `,
})
export class ErrorStateComponent {
  readonly state = input<ErrorState | null>();
}
