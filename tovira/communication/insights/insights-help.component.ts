import { Component, DestroyRef, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { ModalController } from '@frame/ui/overlays';
import { TitleService } from '@frame/ui/title.service';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { PlaSharedModule } from '@tovira/ui';

export interface InsightsHelpEntry {
  index: number;
  dataAutomation: string;
  heading: string;
  body: string;
}

const ENTRIES = [
  ['about-insights', '', 'mobile.insights.helpDescription'],
  ['unique-visitors', 'mobile.insights.uniqueVisitors', 'mobile.insights.uniqueVisitorsDescription'],
  ['page-usage', 'mobile.insights.pageUsage', 'mobile.insights.pageUsageDescription'],
];

@Component({
  selector: 'pell-insights-help',
  imports: [IonButton, IonButtons, IonToolbar, PlaSharedModule],
  template: `
    <ion-header>
      <ion-toolbar color="primary">
        <ion-buttons slot="start">
          <ion-button
            data-automation="close-button"
            [attr.aria-label]="'pellora.CloseButton' | translate"
            (click)="dismiss()">
            <zuv-icon name="close-sharp" color="currentColor" />
          </ion-button>
        </ion-buttons>
        <ion-title role="heading" aria-level="1" data-automation="what-is-company-access-code-title">
          <span>{{ 'mobile.insights.glossary' | translate }}</span>
        </ion-title>
      </ion-toolbar>
    </ion-header>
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
  private readonly modals = inject(ModalController);
  private readonly translation = inject(TranslationService);

  protected readonly entries = ENTRIES.map(([dataAutomation, heading, body], index): InsightsHelpEntry => ({
    index,
    dataAutomation,
    heading: heading && this.translation.instant(heading),
    body: this.translation.instant(body),
  }));

  constructor() {
    inject(DestroyRef).onDestroy(inject(TitleService).coverTitleByKey('mobile.insights.glossary'));
  }

  protected dismiss(): void {
    void this.modals.dismiss();
  }
}
