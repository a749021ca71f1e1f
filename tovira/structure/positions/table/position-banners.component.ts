import { Component, DestroyRef, inject, input, linkedSignal, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ZuvBanner, ZuvButton } from '@bindings/generated/elements';
import { TranslatePipe, TranslationService } from '@frame/language';
import {
  IMPORT_FINISHED,
  IMPORT_IN_PROGRESS,
  PositionsApiService,
  StructureStatus,
  type ImportProgress,
  type NotificationStatus,
  type Structure,
} from '../../core';
import { ErrorBannerComponent, notificationMessageOf } from '../../shared';
import { ScrollIntoViewDirective } from './scroll-into-view.directive';

/** The banners above a position table: the result of the last form, notices about the structure, and outdated rows. */
@Component({
  selector: 'bs-pa-position-banners',
  imports: [ErrorBannerComponent, ScrollIntoViewDirective, TranslatePipe, ZuvBanner, ZuvButton],
  template: `
    @if (employeeFailure(); as message) {
      <zuv-banner type="warning" inline noMaxWidth wrapping>
        {{ translation.instant(message) }}
        <zuv-button slot="right" emphasis="low" (zuvMenuTrigger)="dismissEmployeeFailure()">
          {{ 'cxhr.positionStructure.dismissLabel' | translate }}
        </zuv-button>
      </zuv-banner>
    }
    @if (structure(); as structure) {
      <bs-pa-error-banner
        [message]="notificationMessageOf(structure.status === StructureStatus.DRAFT)"
        [isNotificationBanner]="notificationStatus()?.showNotification" />
      @if (status() === IMPORT_FINISHED && structure.status !== StructureStatus.DEACTIVATED && showImportBanner()) {
        <bs-pa-error-banner
          typeOfBanner="success"
          [isImportComplete]="true"
          [isNotificationBanner]="false"
          (refreshClickEvent)="showImportBanner.set(false); refreshed.emit()" />
      } @else if (status() === IMPORT_IN_PROGRESS) {
        <bs-pa-error-banner typeOfBanner="information" [hideRefreshBtn]="true">
          {{ 'cxhr.positionStructure.importPageError.uploadAlreadyInProgress' | translate }}
        </bs-pa-error-banner>
      }
    }
    @if (invalidPositionWarning()) {
      <bs-pa-error-banner
        bsPaScrollIntoView
        typeOfBanner="warning"
        [isNotificationBanner]="false"
        (refreshClickEvent)="refreshed.emit()" />
    }
  `,
  styles: `
    zuv-banner {
      margin-block-end: var(--zuv_ref_spacing_16);
    }
  `,
})
export class PositionBannersComponent {
  private readonly positionsApiService = inject(PositionsApiService);
  protected readonly translation = inject(TranslationService);

  readonly structure = input<Structure>();
  readonly notificationStatus = input<NotificationStatus>();
  /** The status of the structure's import. */
  readonly status = input<ImportProgress['status']>();
  readonly invalidPositionWarning = input(false);
  readonly refreshed = output();

  protected readonly IMPORT_FINISHED = IMPORT_FINISHED;
  protected readonly IMPORT_IN_PROGRESS = IMPORT_IN_PROGRESS;
  protected readonly StructureStatus = StructureStatus;
  protected readonly notificationMessageOf = notificationMessageOf;
  protected readonly employeeFailure = toSignal(this.positionsApiService.employeeFailureError$);
  protected readonly showImportBanner = linkedSignal({ source: this.status, computation: () => true });

  constructor() {
    inject(DestroyRef).onDestroy(() => this.dismissEmployeeFailure());
  }

  protected dismissEmployeeFailure(): void {
    this.positionsApiService.updateEmployeeFailureError('');
  }
}
