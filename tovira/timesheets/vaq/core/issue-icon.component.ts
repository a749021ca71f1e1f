/*
 * Picks the icon, its colour and a translated text from one flag. The icon itself is hidden from
 * assistive technology, so the visually hidden text is what tells screen readers which kind it is.
 */
import { Component, input } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';

/** The icon for an error or an exception. */
@Component({
  selector: 'vaq-issue-icon',
  imports: [PlaSharedModule],
  template: `
    <zuv-icon
      aria-hidden="true"
      [name]="error() ? 'alert-circle-sharp' : 'warning-sharp'"
      [color]="error() ? 'important' : 'warning'" />
    <span class="pla-sr-only">{{
      (error() ? 'vaq.ta.domain.issue.error' : 'vaq.ta.domain.issue.exception') | translate
    }}</span>
  `,
  styles: ':host { display: inline-flex; }',
})
export class VaqIssueIconComponent {
  readonly error = input.required<boolean>();
}
