/*
 * Fills the glossary dialog of the insights page. A constant table of translation keys becomes a
 * list of finished texts when the component is created, and the template prints them in the order
 * of the table. As long as the component exists it also covers the title, and the function it gets
 * back for that is run on destruction.
 */
import { Component, DestroyRef, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { DialogHeaderComponent } from '@frame/ui/dialog-header.component';
import { TitleService } from '@frame/ui/title.service';
import { PlaSharedModule } from '@tovira/ui';

export interface InsightsHelpEntry {
  index: number;
  /**
   * Goes on the heading if the entry has one and otherwise on the paragraph, so one element per
   * entry carries it.
   */
  dataAutomation: string;
  heading: string;
  body: string;
}

/**
 * Each row holds the automation name, the key of the heading and the key of the body, in that
 * order.
 */
const ENTRIES = [
  ['about-insights', '', 'mobile.insights.helpDescription'],
  ['unique-visitors', 'mobile.insights.uniqueVisitors', 'mobile.insights.uniqueVisitorsDescription'],
  ['page-usage', 'mobile.insights.pageUsage', 'mobile.insights.pageUsageDescription'],
];

@Component({
  selector: 'pell-insights-help',
  imports: [DialogHeaderComponent, PlaSharedModule],
  template: `
    <pla-dialog-header heading="mobile.insights.glossary" />
    <ion-content>
      @for (entry of entries; track entry.index) {
        @if (entry.heading) {
          <pla-section-heading [attr.data-automation]="entry.dataAutomation" [label]="entry.heading" />
        }
        <p class="pla-surface pla-padded" [attr.data-automation]="entry.heading ? null : entry.dataAutomation">
          {{ entry.body }}
        </p>
      }
    </ion-content>
  `,
})
export class InsightsHelpComponent {
  private readonly translation = inject(TranslationService);

  /**
   * The texts are translated once, so a change of language while the dialog is open does not reach
   * them. The `&&` keeps an absent heading from being looked up, and the template then leaves the
   * heading out.
   */
  protected readonly entries = ENTRIES.map(([dataAutomation, heading, body], index): InsightsHelpEntry => ({
    index,
    dataAutomation,
    heading: heading && this.translation.instant(heading),
    body: this.translation.instant(body),
  }));

  constructor() {
    inject(DestroyRef).onDestroy(inject(TitleService).coverTitleByKey('mobile.insights.glossary'));
  }
}
