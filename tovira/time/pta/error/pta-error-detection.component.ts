/*
 * Switches between the page and an error message by the flag that `PtaErrorDetected` sets in the
 * store. The error in the user context then decides which message it is: a temporary failure
 * offers a retry, anything else shows the refusal, with a support code if there is one. Both
 * layouts, with and without a header, render the same `message` template.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, booleanAttribute, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { isTemporaryFailure } from '@frame/http/retry-strategy';
import { LoggerPersistService } from '@frame/logging';
import { Store } from '@ngrx/store';
import { getSupportCode } from '@tovira/core/state/app.reducer';
import { PlaSharedModule } from '@tovira/ui';
import { LoadPtaUserContext, selectPtaUserContext } from '../user-context/pta-user-context.slice';
import { selectPtaErrorDetected } from './pta-error.slice';

/** Wraps a page's header and content, and shows an error instead of them if the user couldn't be loaded. */
@Component({
  selector: 'pta-error-detection',
  imports: [NgTemplateOutlet, PlaSharedModule],
  template: `
    @if (!errorDetected()) {
      <ng-content />
    } @else if (disableHeader()) {
      <ng-container [ngTemplateOutlet]="message" />
    } @else {
      <ion-header>
        <pla-app-bar defaultHref="/home" [pageTitle]="'pta.mob_error' | translate" />
      </ion-header>
      <ion-content><ng-container [ngTemplateOutlet]="message" /></ion-content>
    }
    <ng-template #message>
      @if (isTemporary()) {
        <pla-list-placeholder showRetry (retry)="loadUser()">{{
          'mobile.core.error' | translate
        }}</pla-list-placeholder>
      } @else {
        <pla-list-placeholder failed>
          <p>{{ 'pta.error.401' | translate }}</p>
          <p>{{ 'pta.error.401_support' | translate }}</p>
          @if (supportCode(); as code) {
            <h3>{{ code }}</h3>
          }
        </pla-list-placeholder>
      }
    </ng-template>
  `,
  styles: ':host { display: contents; }',
})
export class PtaErrorDetectionComponent {
  private readonly store = inject(Store);

  /** For pages that keep their header and `ion-content` outside of this component. */
  readonly disableHeader = input(false, { transform: booleanAttribute });

  /**
   * Angular creates projected content even while `<ng-content />` isn't rendered, so the page's
   * components can exist behind the error too.
   */
  protected readonly errorDetected = this.store.selectSignal(selectPtaErrorDetected);
  private readonly context = this.store.selectSignal(selectPtaUserContext);
  protected readonly isTemporary = computed(() => isTemporaryFailure(this.context().userError));
  private readonly ownCode = this.store.selectSignal(getSupportCode);
  /**
   * Undefined until the logger emits a code. `toSignal` needs an injection context here, so it has
   * to run in a field initializer or the constructor.
   */
  private readonly loggerCode = toSignal(inject(LoggerPersistService).supportCode$);
  /** Inside the shell the app has no code of its own; its log has one. */
  protected readonly supportCode = computed(() => this.ownCode() || this.loggerCode());

  /**
   * A retry doesn't hide the message by itself: the flag stays true until `ResetPta` is
   * dispatched.
   */
  protected loadUser(): void {
    this.store.dispatch(LoadPtaUserContext());
  }
}
