import { Component, input, output } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';

/**
 * The coloured top of every product's hub: the balance of one plan, a button to choose another plan, and one to request
 * time off.
 */
@Component({
  selector: 'pla-time-off-head',
  imports: [PlaSharedModule],
  template: `
    @if (loading() && error()) {
      <div class="pla-surface">
        <pla-list-placeholder showRetry (retry)="reload.emit()">{{ lblErrorToken() | translate }}</pla-list-placeholder>
      </div>
    } @else if (loading()) {
      <pla-list-spinner />
    } @else if (hasFigure()) {
      <pla-figure [label]="lblFigureToken() | translate">
        <ng-content />
        @if (unit(); as unit) {
          &ngsp;<small>{{ unit }}</small>
        }
      </pla-figure>
    }
    @if (choice(); as name) {
      <zuv-button
        isDark
        emphasis="low"
        childIcon="menu-caret-down"
        data-automation="select-plan"
        (zuvMenuTrigger)="choose.emit()"
        >{{ name }}</zuv-button
      >
    }
    @if (mayRequest()) {
      <div class="pla-buttons">
        <zuv-button expand isDark size="large" [disabled]="!hasPlans()" (zuvMenuTrigger)="request.emit()">{{
          'pellora.RequestTimeOff' | translate
        }}</zuv-button>
      </div>
    }
    @if (!hasPlans()) {
      <p class="pla-note">{{ 'mobile.core.noRequestPlans' | translate }}</p>
    }
  `,
  styles: `
    :host {
      --pla-figure-size: 2.5rem;

      display: block;
    }

    small {
      font-size: 1rem;
      text-transform: lowercase;
    }

    /* In German, units are nouns and keep their capital letter. */
    small:lang(de) {
      text-transform: none;
    }

    .pla-buttons {
      margin-bottom: 0;
    }
  `,
})
export class TimeOffHeadComponent {
  readonly loading = input(false);
  readonly error = input<unknown>();
  readonly lblErrorToken = input('mobile.time.timeoff.error.loadPlans');

  /** Whether the user may see the balance, which is projected as content. */
  readonly hasFigure = input(true);
  readonly lblFigureToken = input('mobile.core.pto.available');
  readonly unit = input<string>();

  /** The name of the plan that is shown. */
  readonly choice = input<string>();
  /** Shows "Request time off". */
  readonly mayRequest = input(false);
  /** Whether there is a plan that the user can request time off from. */
  readonly hasPlans = input(true);

  readonly reload = output();
  readonly choose = output();
  readonly request = output();
}
