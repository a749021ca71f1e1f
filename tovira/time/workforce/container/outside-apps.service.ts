import { DestroyRef, Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { LoggerService } from '@frame/contracts';
import { Store } from '@ngrx/store';
import { BehaviorSubject, TimeoutError, map, take, type Observable } from 'rxjs';
import { dangerToast } from '../../pages/notices';
import { PzrPluginService } from '../pzr-plugin.service';
import type { PzrFileExport, PzrLinkMessage, PzrMapMessage } from '../workforce-frame-api';
import { DeviceRequestsService } from './device-requests.service';

/** Opens in other apps of the phone what the frame can't show. The page provides it, so it stops when the page closes. */
@Injectable()
export class OutsideAppsService {
  private readonly store = inject(Store);
  private readonly logger = inject(LoggerService);
  private readonly plugin = inject(PzrPluginService);
  private readonly requests = inject(DeviceRequestsService);
  private readonly destroyRef = inject(DestroyRef);

  /** Whether an exported file is open and covers the frame. */
  readonly fileExportWindowOpened$ = new BehaviorSubject(false);

  async exportFile(file: PzrFileExport): Promise<void> {
    try {
      this.fileExportWindowOpened$.next(await this.requests.handOver(file));
    } catch (error) {
      this.logger.warn('PzrAppContainerPage: could not hand over the exported file', { error });
      this.store.dispatch(dangerToast(null, 'velquist.exportError'));
    }
  }

  launchMap({ data }: PzrMapMessage): void {
    this.tellFailure(this.plugin.launchNativeMap(data?.type ?? 'knownplaces', data?.mapData), 'velquist.mapError');
  }

  openMessaging({ data }: PzrLinkMessage): void {
    const { deeplink, tenantId, vanityUrl, auth } = data ?? {};
    const opened$: Observable<unknown> =
      deeplink && tenantId && vanityUrl
        ? this.plugin.openUniversalLink(deeplink, tenantId, vanityUrl)
        : (auth ? this.plugin.authVocoraAppFn$(auth) : this.plugin.openVocoraAppFn$).pipe(
            take(1),
            map(open => {
              if (!open) throw new Error('The company has no messaging product.');
              open();
            }),
          );
    this.tellFailure(opened$, 'velquist.linkError');
  }

  /** A timeout isn't a failure: the plug-in answers only when the user closes what it has opened. */
  private tellFailure(call$: Observable<unknown>, translationKey: string): void {
    call$.pipe(takeUntilDestroyed(this.destroyRef)).subscribe({
      error: (error: unknown) =>
        error instanceof TimeoutError || this.store.dispatch(dangerToast(null, translationKey)),
    });
  }
}
