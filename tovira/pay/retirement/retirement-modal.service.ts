/*
 * Builds the messages of the retirement screens and shows them as alerts. Explanations go through
 * `displayListModal`, whose promise resolves as soon as the alert is shown; questions go through
 * `displayOkCancelModal`, whose promise waits for the answer. Translated texts are escaped before
 * they are put into paragraphs, while formulas and goal descriptions are inserted as they come,
 * since they may hold HTML. Once an alert has closed, the focus is put back where the user can go
 * on.
 */
import { DOCUMENT, inject, Injectable } from '@angular/core';
import { TranslationService } from '@frame/language';
import { MarkupAlertService } from '@tovira/ui';
import { escapeHtml } from '@tovira/ui/formats/escape-html';
import { PayFrequency } from '../statements/pay-statements-api';
import { ContributionGoalRule } from './retirement-api';
import { CANADA } from './retirement-rules';

/**
 * The keys may be undefined so that a plan without a pay frequency can be looked up too; it finds
 * nothing, and the sentence is left out.
 */
const FREQUENCY_SENTENCES = new Map<string | undefined, string>([
  [PayFrequency.BI_WEEKLY, 'mobile.retirement.youReceivePaycheckBiWeekly'],
  [PayFrequency.NFL_17_WEEKLY, 'mobile.retirement.youReceivePaycheck17Week'],
  [PayFrequency.SEMI_MONTHLY, 'mobile.retirement.youReceivePaycheckSemiMonthly'],
  [PayFrequency.DAILY, 'mobile.retirement.youReceivePaycheckDaily'],
  [PayFrequency.MONTHLY, 'mobile.retirement.youReceivePaycheckMonthly'],
  [PayFrequency.WEEKLY, 'mobile.retirement.youReceivePaycheckWeekly'],
]);
/**
 * The order counts: `displayReminderGoalContribution` takes the first as the notice about the
 * provider and the second as the text for yearly goals.
 */
const RRSP_REMINDERS = ['mobile.retirement.notifyRRSPProvider', 'mobile.retirement.whatIsMyContributionGoalInfo'];
/** For goals that aren't for a year. */
const GOAL_REACHED = 'mobile.retirement.contributionGoalReached';
/**
 * A missing rule, null or undefined, is treated as yearly.
 */
const isYearly = (rule?: ContributionGoalRule | null) => !rule || rule === ContributionGoalRule.YEARLY;

/**
 * An unknown country gets the same text as any other that isn't Canada.
 */
const zeroGoalKey = (country?: string) =>
  country === CANADA ? 'mobile.retirement.settingYourGoalManualStop' : 'mobile.retirement.settingYourGoalFederalLimit';

/** Makes an element focusable only for as long as it has the focus, so that Tab reaches it as before. */
function giveFocus(element: Element | null): void {
  // Also covers null, such as when no submit button is on the page.
  if (!(element instanceof HTMLElement)) return;
  // Null means that there was no attribute. It must then be removed again, because setting it to
  // null would write the text "null"; a former "0" is written back.
  const former = element.getAttribute('tabindex');
  const restore = () =>
    former === null ? element.removeAttribute('tabindex') : element.setAttribute('tabindex', former);
  element.setAttribute('tabindex', '-1');
  element.focus();
  // If the focus has arrived, on the element or inside it, the attribute has to stay until the
  // focus leaves. If it hasn't, no `focusout` would follow, so the attribute is restored at once.
  if (element.matches(':focus-within')) element.addEventListener('focusout', restore, { once: true });
  else restore();
}

type Text = string | null | undefined;

/** The explanations and confirmations of the retirement screens. Messages are sanitised when they are shown. */
@Injectable({ providedIn: 'root' })
export class RetirementModalService {
  private readonly alerts = inject(MarkupAlertService);
  private readonly translation = inject(TranslationService);
  private readonly document = inject(DOCUMENT);

  async displayListModal(header: string, message: string): Promise<void> {
    // Has to be read before the alert opens, because the alert takes the focus.
    const focused = this.document.activeElement;
    const alert = await this.alerts.show({ header, message, buttons: [{ text: this.text('pellora.OK'), role: 'ok' }] });
    // Not awaited, so callers go on while the alert is still open.
    void alert.onDidDismiss().then(() => giveFocus(focused));
  }

  displayErContributionInfoModal(formula: Text): Promise<void> {
    return this.displayListModal(
      this.text('mobile.retirement.howIsMyEmployersContributionCalculated'),
      this.explain('mobile.retirement.contributionFormulaInfoEr', formula),
    );
  }

  displayHowIsMyContributionCalculatedModal(formula: Text, payFrequency?: string): Promise<void> {
    const sentence = FREQUENCY_SENTENCES.get(payFrequency);
    return this.displayListModal(
      this.text('mobile.retirement.howIsMyContributionCalculated'),
      (sentence ? this.paragraph(sentence) : '') + this.explain('mobile.retirement.contributionFormulaInfoEe', formula),
    );
  }

  displayMyContributionGoalMessageModal(
    description: Text,
    goalAmount: number | null,
    country?: string,
    rule?: ContributionGoalRule | null,
  ): Promise<void> {
    // The third paragraph needs an amount of exactly 0: a yearly goal of 0 explains the goal and
    // then what zero means, while null, no goal yet, adds nothing.
    const paragraphs = [
      this.paragraph(isYearly(rule) ? 'mobile.retirement.myContributionGoalInfo' : GOAL_REACHED),
      description ? `<p>${description}</p>` : '',
      goalAmount === 0 ? this.paragraph(zeroGoalKey(country)) : '',
    ];
    return this.displayListModal(this.text('mobile.retirement.whatIsMyContributionGoal'), paragraphs.join(''));
  }

  async displayOkCancelModal(header: string, paragraphs: string[]): Promise<boolean> {
    const buttons = [
      { text: this.text('pellora.Cancel'), role: 'cancel' },
      { text: this.text('mobile.common.ok'), role: 'ok' },
    ];
    const alert = await this.alerts.show({ header, message: paragraphs.join('\n'), buttons });
    const { role } = await alert.onDidDismiss();
    // Anything but OK, including a dismissal without a button, counts as a refusal and leads back
    // to the form's submit button.
    if (role !== 'ok') giveFocus(this.document.querySelector('.form-submit-button'));
    return role === 'ok';
  }

  displayWarningSettingYourGoalToZero(country?: string): Promise<boolean> {
    // Canada gets three paragraphs, the zero goal and both reminders; other countries get one.
    const keys = [zeroGoalKey(country), ...(country === CANADA ? RRSP_REMINDERS : [])];
    return this.displayOkCancelModal(
      this.text('pellora.Warning'),
      keys.map(key => this.paragraph(key)),
    );
  }

  displayReminderGoalContribution(rule?: ContributionGoalRule | null): Promise<boolean> {
    const [notifyProvider, aboutYearlyGoal] = RRSP_REMINDERS;
    const keys = [notifyProvider, isYearly(rule) ? aboutYearlyGoal : GOAL_REACHED];
    return this.displayOkCancelModal(
      this.text('mobile.retirement.reminder'),
      keys.map(key => this.paragraph(key)),
    );
  }

  private explain(introduction: string, formula: Text): string {
    const strong = (key: string) => `<p class="pla-alert-strong">${escapeHtml(this.text(key))}</p>`;
    // Without a formula its introduction goes too, and only the hint about the HR administrator
    // remains.
    const explained = formula ? `${strong(introduction)}<p class="pla-alert-subtle">${formula}</p>` : '';
    return explained + strong('mobile.retirement.contributionFormulaHRAdmin');
  }

  private paragraph(key: string): string {
    return `<p>${escapeHtml(this.text(key))}</p>`;
  }

  private text(key: string): string {
    return this.translation.instant(key);
  }
}
