/*
 * Asks a person to agree to the feedback rules and stores the agreement. Every way out, whether
 * agreeing, declining or navigating elsewhere, goes through close(), which lets just the first one
 * count. The modal closes before the agreement is saved, so the outcome of saving reaches the user
 * only as a toast when it fails.
 */
import { Component, Input, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationStart, Router } from '@angular/router';
import { LoggerService, ToastType } from '@frame/contracts';
import { NavigationDataService } from '@frame/navigation';
import { unlessDone } from '@tovira/core/http/record-writes';
import { FormSubmission, PlaForms, PlaSharedModule, ToastService } from '@tovira/ui';
import { filter, map } from 'rxjs';
import { PerformancePersonService } from './performance-person.service';

/**
 * Both the create and the patch send this same input.
 */
const SETTINGS = { feedbackSettings: { confirmedPledge: true } };

/** The modal before a person's first feedback. It closes with true when they agree. */
@Component({
  selector: 'pla-feedback-pledge',
  imports: [PlaSharedModule, PlaForms],
  template: `
    <pla-form hideSubmitButton [title]="'mobile.perf.feedback.pledge.title' | translate" (dismissed)="declinePledge()">
      <p>{{ 'mobile.perf.feedback.pledge.intro' | translate }}</p>
      <ul>
        <li>{{ 'mobile.perf.feedback.pledge.honest' | translate }}</li>
        <li>{{ 'mobile.perf.feedback.pledge.specific' | translate }}</li>
        <li>{{ 'mobile.perf.feedback.pledge.open' | translate }}</li>
      </ul>
      <zuv-button slot="actions" emphasis="mid" expand (zuvMenuTrigger)="declinePledge()">
        {{ 'mobile.common.notNow' | translate }}
      </zuv-button>
      <zuv-button slot="actions" expand (zuvMenuTrigger)="agreePledge()">
        {{ 'mobile.perf.feedback.pledge.agree' | translate }}
      </zuv-button>
    </pla-form>
  `,
  styles: `
    p {
      margin-top: 0;
      font-size: 1.125rem;
      font-weight: 600;
    }

    ul {
      padding-inline-start: 1.25rem;
    }

    p,
    li {
      margin-bottom: 12px;
      line-height: 1.45;
    }
  `,
})
export class FeedbackPledgeComponent {
  private readonly nav = inject(NavigationDataService);
  private readonly personService = inject(PerformancePersonService);
  private readonly submission = new FormSubmission();
  private readonly logger = inject(LoggerService);
  private readonly toasts = inject(ToastService);
  /**
   * Set by the first answer and never reset, so an instance can be answered once.
   */
  private isAnswered = false;

  /**
   * Chooses between patch and create in agreePledge. Left at false, it means that the person has
   * no settings record yet.
   */
  @Input() personSettingsExist = false;
  @Input({ required: true }) currentUserId!: string;

  constructor() {
    // Closes the pledge when the user goes to another page.
    inject(Router)
      .events.pipe(
        filter(event => event instanceof NavigationStart),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.close(false));
  }

  agreePledge(): void {
    // Closing comes first and doubles as the guard: a second tap gets false here and sends no
    // second mutation.
    if (!this.close(true)) return;
    const saving$ = this.personSettingsExist
      ? this.personService.patchPersonSettingsById(this.currentUserId, SETTINGS)
      : this.personService.createPersonSettingsById(this.currentUserId, SETTINGS);
    const saved$ = saving$.pipe(
      map(({ id }) => {
        // The service turns an unreadable answer into an empty record instead of failing, so a
        // missing id has to be raised as an error here.
        if (!id) throw new Error('The response has no settings.');
      }),
    );
    // Reads the stored settings, so that a save whose response was lost can be told from one that
    // never took place.
    const isSaved$ = this.personService
      .getPersonFeedbackSettingsById(this.currentUserId)
      .pipe(map(({ feedbackSettings }) => !!feedbackSettings?.confirmedPledge));
    unlessDone(saved$, isSaved$).subscribe({
      next: () => this.logger.info('Person settings successfully set!'),
      error: (error: unknown) => {
        this.logger.error('There was an error setting the person settings!', { error });
        const translationKey = 'mobile.perf.feedback.pledge.failed';
        this.toasts.showToastLocalized({ translationKey, type: ToastType.Danger });
      },
    });
  }

  declinePledge(): void {
    // This navigation also raises NavigationStart, but the pledge already counts as answered by
    // then, so the subscription in the constructor does nothing more.
    if (this.close(false)) this.nav.forward('HomePage');
  }

  /** False for a second tap, while the modal is already closing. */
  private close(agreed: boolean): boolean {
    if (this.isAnswered) return false;
    void this.submission.close(agreed);
    // The assignment is also the return value: true for the first caller.
    return (this.isAnswered = true);
  }
}
