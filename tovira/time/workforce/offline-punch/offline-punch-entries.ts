import { AsyncPipe, NgComponentOutlet } from '@angular/common';
import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ZuvButton, ZuvIcon } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { Store } from '@ngrx/store';
import { NoInternetComponent } from '@tovira/core/root/no-internet.component';
import { AuthDataService } from '@session/auth/auth-data.service';
import { distinctUntilChanged, map, shareReplay, switchMap } from 'rxjs';
import { selectIsOfflinePunchModalOpen, selectUnsyncedPunches } from './offline-punch.slice';
import { OfflinePunchService } from './offline-punch.service';

const firstProviderId = () => toSignal(inject(OfflinePunchService).providerIds$.pipe(map(ids => ids.at(0))));

@Component({
  imports: [TranslatePipe, ZuvButton, ZuvIcon],
  template: `
    @if (providerId(); as id) {
      <zuv-button emphasis="mid" (zuvMenuTrigger)="offlinePunch.presentOfflinePunchModal(id)">
        <zuv-icon slot="parent-icon" name="time-outline" size="s" />
        {{ 'mobile.time.offlinePunch' | translate }}
      </zuv-button>
    }
  `,
})
export class OfflinePunchButtonComponent {
  protected readonly offlinePunch = inject(OfflinePunchService);
  protected readonly providerId = firstProviderId();
}

@Component({
  selector: 'pzr-unsynced-offline-punches',
  imports: [AsyncPipe, TranslatePipe, ZuvButton],
  template: `
    @if (unsyncedPunches$ | async; as punches) {
      <zuv-button emphasis="low" (zuvMenuTrigger)="open()">
        {{ 'mobile.time.offlinePunch.viewOfflinePunch' | translate }} ({{ punches.length }})
      </zuv-button>
    }
  `,
  styles: `
    :host {
      text-align: center;
    }
  `,
})
export class UnsyncedOfflinePunchesComponent {
  private readonly store = inject(Store);
  private readonly offlinePunch = inject(OfflinePunchService);
  private readonly providerId = firstProviderId();
  private readonly isBlocked = this.store.selectSignal(selectIsOfflinePunchModalOpen);

  readonly unsyncedPunches$ = inject(AuthDataService)
    .getIsLoggedIn()
    .pipe(
      switchMap(() => this.store.select(selectUnsyncedPunches)),
      distinctUntilChanged(),
      shareReplay({ bufferSize: 1, refCount: true }),
    );

  protected open(): void {
    const id = this.providerId();
    if (id && !this.isBlocked()) this.offlinePunch.presentOfflinePunchModal(id);
  }
}

/** The notice that there is no network, with a button to punch anyway. */
@Component({
  selector: 'pzr-offline-banner',
  imports: [NgComponentOutlet, NoInternetComponent, UnsyncedOfflinePunchesComponent],
  template: `
    <pla-no-internet />
    @if (providerId()) {
      <div><ng-container [ngComponentOutlet]="button" /><pzr-unsynced-offline-punches /></div>
    }
  `,
  styles: `
    div {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      padding: var(--zuv_ref_spacing_08);
      background: var(--zuv_sys_color_surface_light);
    }
  `,
})
export class OfflineBannerComponent {
  protected readonly providerId = firstProviderId();
  protected readonly button = OfflinePunchButtonComponent;
}
