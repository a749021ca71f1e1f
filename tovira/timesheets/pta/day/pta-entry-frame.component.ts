import { Component, input, output, viewChild } from '@angular/core';
import { PtaSharedModule } from '@tovira/time';
import { PlaSharedModule, type AppBarAction } from '@tovira/ui';
import { PtaConfirmDialogComponent } from '../pta-confirm-dialog.component';

/** The page around the rows of one clock, elapsed time or work detail. */
@Component({
  selector: 'pta-entry-frame',
  imports: [PlaSharedModule, PtaConfirmDialogComponent, PtaSharedModule],
  template: `
    <pta-error-detection>
      <ion-header>
        <pla-app-bar
          [defaultHref]="page().defaultHref"
          [pageTitle]="titleKey() | translate"
          [actions]="page().actions" />
      </ion-header>
      <ion-content>
        <pla-infinite-list
          lblEmptyToken="pta.timesheets.entry_gone"
          lblErrorToken="pta.timesheets.load_failed"
          [wrapInCard]="false"
          [items]="page().entry"
          [loading]="page().loading"
          [error]="page().error"
          (reload)="reload.emit()">
          <div class="pla-surface pla-divided"><ng-content /></div>
          @if (noteKey(); as note) {
            <p class="pla-note">{{ note | translate }}</p>
          }
        </pla-infinite-list>
      </ion-content>
    </pta-error-detection>
    <pta-confirm-dialog
      [header]="'pellora.Delete' | translate"
      [text]="'pta.timesheets.delete_question' | translate"
      [confirmLabel]="'pellora.Delete' | translate"
      (confirmed)="deleted.emit()" />
  `,
  styles: ':host { display: contents; }',
})
export class PtaEntryFrameComponent {
  readonly titleKey = input.required<string>();
  readonly noteKey = input<string | null>();
  readonly page = input.required<{
    entry: unknown;
    loading: boolean;
    error: unknown;
    defaultHref: string;
    actions: AppBarAction[];
  }>();
  readonly reload = output();
  /** The user has confirmed. */
  readonly deleted = output();

  private readonly dialog = viewChild.required(PtaConfirmDialogComponent);

  askToDelete(): void {
    this.dialog().present();
  }
}
