/*
 * Tells the user what came of the answers they sent. The page takes the response from the router's
 * navigation state and passes it down as an input. The inner component then picks one of three
 * texts: an error banner when there is no response, the custom reply if there is one, or else two
 * translated lines. Below that come either phone links or a Close button, not both.
 */
import { Component, computed, inject, input } from '@angular/core';
import { Router } from '@angular/router';
import { ZuvBanner } from '@bindings/generated/elements';
import { NavigationDataService } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { PendoService } from '@tovira/core/analytics/pendo.service';
import { MYSELF, selectProfileById } from '@tovira/core/people';
import { PlaSharedModule } from '@tovira/ui';
import { callUrlOf, formatPhoneNumber } from '@tovira/ui/formats/phone-number';
import { CONTACT_SUPERVISOR, type SubmissionResponse } from './continuity-api';

@Component({
  selector: 'pell-employee-status-form-thanks',
  imports: [PlaSharedModule, ZuvBanner],
  template: `
    @let reply = response();
    <div class="pla-surface pla-padded">
      @if (!reply) {
        <zuv-banner type="important" inline>{{ 'mobile.common.error.somethingWentWrong' | translate }}</zuv-banner>
      } @else if (reply.customReplyText) {
        <p [attr.aria-label]="reply.customReplyText">{{ reply.customReplyText }}</p>
      } @else {
        <h2 [class.text-color-failed]="contactSupervisor()">
          {{ reply.line1Text ?? 'mobile.people.wfc.answersSent' | translate }}
        </h2>
        <p [class.text-color-failed]="contactSupervisor()">{{ reply.line2Text ?? '' | translate }}</p>
      }
    </div>
    @if (reply?.showPhoneNumberButtons && reply?.phoneNumbers?.length) {
      <div class="pla-surface pla-divided">
        @for (phone of reply?.phoneNumbers; track $index) {
          <pla-detail [label]="phone.name"
            ><a [href]="callUrlOf(phone.number, profile()?.companyCountryCode)">{{
              'mobile.people.wfc.call'
                | translate: { number: formatPhoneNumber(phone.number, profile()?.companyCountryCode) }
            }}</a></pla-detail
          >
        }
      </div>
    } @else {
      <div class="pla-buttons">
        <zuv-button (zuvMenuTrigger)="close()">{{ 'pellora.CloseButton' | translate }}</zuv-button>
      </div>
    }
  `,
  styles: `
    h2 {
      margin-top: 0;
    }
    a {
      color: var(--ion-color-primary);
    }
    .text-color-failed {
      color: var(--ion-color-danger-shade);
    }
  `,
})
export class EmployeeStatusFormThanksComponent {
  private readonly navigation = inject(NavigationDataService);
  /**
   * Its country code is used to format the phone numbers and their links. The template reads it
   * with `?.`, so the links are rendered even while there is no profile.
   */
  protected readonly profile = inject(Store).selectSignal(selectProfileById(MYSELF));
  private readonly pendoService = inject(PendoService);

  /**
   * Left undefined, it leads to the error banner and the Close button.
   */
  readonly response = input<SubmissionResponse>();

  /**
   * A template reaches only the members of its component, so the imported functions are made
   * available as fields.
   */
  protected readonly callUrlOf = callUrlOf;
  protected readonly formatPhoneNumber = formatPhoneNumber;
  /**
   * Colours the two standard lines as a failure. A custom reply isn't affected, and a missing
   * response gives false.
   */
  protected readonly contactSupervisor = computed(() => this.response()?.feedbackType === CONTACT_SUPERVISOR);

  /**
   * Reached only when no phone links are shown. That includes a response that asks for phone
   * buttons but has an empty list of numbers, because the template tests the length too.
   */
  protected close(): void {
    this.pendoService.track({ eventName: 'Workforce continuity thanks closed' });
    this.navigation.home();
  }
}

@Component({
  selector: 'pla-workforce-continuity-thanks-page',
  imports: [EmployeeStatusFormThanksComponent, PlaSharedModule],
  template: `
    <ion-header><pla-app-bar defaultHref="/home" [pageTitle]="'mobile.common.thankYou' | translate" /></ion-header>
    <ion-content
      ><pla-section><pell-employee-status-form-thanks [response]="response" /></pla-section
    ></ion-content>
  `,
})
export class WorkforceContinuityThanksPage {
  /**
   * Must stay above `response`, since field initializers run in order and that one uses the
   * router. While the navigation that creates the page is still running, its state is in
   * `currentNavigation()`; once it has ended that is null, and the last successful navigation is
   * asked instead.
   */
  private readonly router = inject(Router);

  /** None for a user who has not come from the form. */
  protected readonly response: SubmissionResponse | undefined = (
    this.router.currentNavigation() ?? this.router.lastSuccessfulNavigation()
  )?.extras.state?.['response'];
}
