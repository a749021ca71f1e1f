/*
 * Supplies three fixed question-and-answer entries to the shared explanation view, which
 * translates and draws them; the class has no logic of its own.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { ExplanationComponent, type ExplanationEntry } from './explanation.component';

/** Explains the access code, for users outside the shell. */
@Component({
  selector: 'pla-company-access-code-explanation',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ExplanationComponent],
  template: `
    <pla-explanation
      heading="pellora.CompanyAccessCodeLabel"
      titleAutomation="what-is-company-access-code-title"
      [contents]="contents" />
  `,
})
export class CompanyAccessCodeExplanationComponent {
  /**
   * Each `index` is the tracking key of the view's loop, so a new entry needs a number of its own.
   * The order of the array, not `index`, decides the order on the page.
   */
  protected readonly contents: ExplanationEntry[] = [
    {
      index: 0,
      dataAutomation: 'what-is-company-access-code',
      heading: 'mobile.accessCodeEntry.whatIsCompanyAccessCode',
      body: 'mobile.activationHelp.companyAccessCodeDesc',
    },
    {
      index: 1,
      dataAutomation: 'dont-know-access-code',
      heading: 'mobile.activationHelp.dontKnowAccessCode',
      body: 'mobile.activationHelp.dontKnowAccessCodeDesc',
    },
    {
      index: 2,
      dataAutomation: 'clear-access-code',
      heading: 'mobile.activationHelp.clearAccessCode',
      body: 'mobile.activationHelp.clearAccessCodeDesc',
    },
  ];
}
