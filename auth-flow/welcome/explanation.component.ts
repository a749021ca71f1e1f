import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { ZuvButton, ZuvIcon } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { ModalController } from '@frame/ui/overlays';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';

/** The translation keys of a question and its answer. */
export interface ExplanationEntry {
  index: number;
  dataAutomation: string;
  heading: string;
  body: string;
}

/** Questions and answers under a title, as the content of a modal. */
@Component({
  selector: 'pla-explanation',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButtons, IonContent, IonHeader, IonTitle, IonToolbar, TranslatePipe, ZuvButton, ZuvIcon],
  template: `
    <ion-header>
      <ion-toolbar color="primary">
        <ion-buttons slot="start">
          <zuv-button
            iconOnly
            isDark
            emphasis="low"
            data-automation="close-button"
            [attr.aria-label]="'pellora.CloseButton' | translate"
            (click)="dismiss()">
            <zuv-icon slot="icon-only" name="close-sharp" isDark aria-hidden="true" />
          </zuv-button>
        </ion-buttons>
        <ion-title role="heading" aria-level="1" [attr.data-automation]="titleAutomation()">
          <span>{{ heading() | translate }}</span>
        </ion-title>
      </ion-toolbar>
    </ion-header>
    <ion-content>
      @for (entry of contents(); track entry.index) {
        <h2 class="zuv_sys_text_heading_xs_onLight" [attr.data-automation]="entry.dataAutomation">
          {{ entry.heading | translate }}
        </h2>
        <p class="zuv_sys_text_copy_md_normal_onLight" [attr.data-automation]="entry.dataAutomation">
          {{ entry.body | translate }}
        </p>
      }
    </ion-content>
  `,
  styleUrls: ['./help.css', './explanation.component.css'],
})
export class ExplanationComponent {
  private readonly modalController = inject(ModalController);

  readonly heading = input.required<string>();
  readonly titleAutomation = input.required<string>();
  readonly contents = input.required<ExplanationEntry[]>();

  protected dismiss(): void {
    void this.modalController.dismiss();
  }
}
