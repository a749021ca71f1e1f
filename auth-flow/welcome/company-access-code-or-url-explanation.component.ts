/*
 * Feeds four fixed question-and-answer entries, about the code or web address and a forgotten
 * password, to the shared explanation view, which does the translating and the layout.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { ExplanationComponent, type ExplanationEntry } from './explanation.component';

/** Explains the access code and the company's web address, for users inside the shell. */
@Component({
  selector: 'pla-company-access-code-or-url-explanation',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ExplanationComponent],
  template: `
    <pla-explanation
      heading="mobile.faq.companyAccessCodeOrUrlLabel"
      titleAutomation="what-is-company-access-code-or-url-title"
      [contents]="contents" />
  `,
})
export class CompanyAccessCodeOrUrlExplanationComponent {
  /**
   * The view loops over the array as it stands, so moving an entry here moves it on the page,
   * whatever its `index`. The numbers 0 to 3 have to stay distinct, because they identify the
   * entries when the list is drawn again.
   */
  protected readonly contents: ExplanationEntry[] = [
    {
      index: 0,
      dataAutomation: 'what-is-company-access-code-or-url',
      heading: 'mobile.faq.whatIsCompanyAccessCodeOrUrl',
      body: 'mobile.faq.whatIsCompanyAccessCodeOrUrlDesc',
    },
    {
      index: 1,
      dataAutomation: 'dont-know-access-code-or-url',
      heading: 'mobile.faq.dontKnowAccessCodeOrUrl',
      body: 'mobile.faq.dontKnowAccessCodeOrUrlDesc',
    },
    {
      index: 2,
      dataAutomation: 'clear-access-code-or-url',
      heading: 'mobile.faq.clearAccessCodeOrUrl',
      body: 'mobile.faq.clearAccessCodeOrUrlDesc',
    },
    {
      index: 3,
      dataAutomation: 'forgot-password',
      heading: 'mobile.faq.forgottenPassword',
      body: 'mobile.faq.forgottenPasswordDesc',
    },
  ];
}
