/*
 * Renders a titled page without form buttons, whose body is HTML passed through the sanitizing
 * pipe.
 */
import { Component, Input, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { PlaForms, PlaSharedModule, SanitizeHtmlPipe } from '@tovira/ui';

/** Confirms a submission, in HR's own words where the form has some. */
@Component({
  selector: 'hrsd-success-alert',
  imports: [PlaForms, PlaSharedModule, SanitizeHtmlPipe],
  template: `
    <pla-form hideSubmitButton [displayFormActions]="false" [title]="alertTitleKey | translate">
      <div role="status" [innerHTML]="getAlertMessage() | plaSanitizeHtml"></div>
    </pla-form>
  `,
})
export class HrsdSuccessAlertComponent {
  private readonly translation = inject(TranslationService);

  @Input() alertTitleKey = '';
  @Input() successMessage?: string;
  @Input() fallbackMessageKey = '';

  getAlertMessage(): string {
    // A message of blanks alone counts as none. Trimming serves only this test: '  Thanks ' is
    // handed on with its spaces, while '  ' gives the translated fallback.
    return this.successMessage?.trim() ? this.successMessage : this.translation.instant(this.fallbackMessageKey);
  }
}
