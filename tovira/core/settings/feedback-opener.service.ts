/*
 * Sends the user to a feedback form or to a prepared mail, depending on whether the app runs in
 * Lumeno and has a feedback address. For the mail, it gathers the device details, app version and
 * user name, puts them into a mailto URL and hands that to the system browser. The tenant's
 * products decide which service supplies the name.
 */
import { Injectable, inject } from '@angular/core';
import { pageWindow, runningInLumeno } from '@frame/contracts';
import { DeviceDetailsService } from '@frame/device';
import { DateFormatterService } from '@frame/language/date-formatter.service';
import { Store } from '@ngrx/store';
import { filter, firstValueFrom } from 'rxjs';
import { OpenUrlWindowService } from '@frame/navigation/open-url-window.service';
import { MyselfDataService } from '../people/myself-data.service';
import { AppConfigService } from '../start/app-config.service';
import { FeedbackDisplayModal } from '../state/app.actions';
import { getAppVersion } from '../state/app.reducer';
import { feedbackMailUrl } from './feedback-mail';
import { type TenantProducts } from './tenant-products.service';
import { WorkforceProfileService } from './workforce-profile.service';

/** Opens the form or mail for the user's feedback. */
@Injectable({ providedIn: 'root' })
export class FeedbackOpenerService {
  private readonly store = inject(Store);
  private readonly page = inject(pageWindow);
  private readonly device = inject(DeviceDetailsService);
  private readonly dates = inject(DateFormatterService);
  private readonly openUrl = inject(OpenUrlWindowService);
  private readonly myself = inject(MyselfDataService);
  private readonly workforce = inject(WorkforceProfileService);
  private readonly feedbackAddress = inject(AppConfigService).config.feedbackAddress;
  private readonly runningInLumeno = inject(runningInLumeno);

  /** On the phone, feedback is sent by mail, which includes details about the device for support. */
  give(products: TenantProducts | null): void {
    // Both conditions are needed: without an address there is nobody to write to, so the form
    // opens inside Lumeno too.
    if (this.runningInLumeno && this.feedbackAddress) void this.sendEmailTo(products);
    else this.store.dispatch(FeedbackDisplayModal());
  }

  private async sendEmailTo(products: TenantProducts | null): Promise<void> {
    // The three lookups run side by side, and the mail waits for the slowest. The filter skips an
    // app version that isn't in the store yet, since firstValueFrom would otherwise take the empty
    // value.
    const [device, version, name] = await Promise.all([
      firstValueFrom(this.device.deviceDetails),
      firstValueFrom(this.store.select(getAppVersion).pipe(filter(Boolean))),
      this.getUserName(products),
    ]);
    // The cast adds a property that not all browsers offer; without it, the network type in the
    // mail stays empty.
    const { connection } = this.page.navigator as Navigator & { connection?: { type?: string } };
    // The address can be asserted because give has checked it. A time in UTC ends in Z, which is
    // replaced: "08:00:00.000Z" becomes "08:00:00.000+00:00", the same form as in other time
    // zones.
    const url = feedbackMailUrl(this.feedbackAddress!, {
      model: device.model ?? '',
      type: connection?.type ?? '',
      version: version.version,
      osVersion: device.version ?? '',
      time: this.dates.format(new Date(), "yyyy-MM-dd'T'HH:mm:ss.SSSZZZZZ", null, 'en-US').replace('Z', '+00:00'),
      name,
    });
    this.openUrl.openInSystemBrowser(url);
  }

  private async getUserName(products: TenantProducts | null): Promise<string> {
    // Products that are still null count as having hasTov, so the name then comes from
    // MyselfDataService. The workforce service is asked only if hasTov is explicitly false.
    const { hasTov = true, velquistUrl = '' } = products ?? {};
    if (!hasTov) return this.workforce.getUserName(velquistUrl);
    const myself = await firstValueFrom(this.myself.getMyself());
    return myself?.fullName ?? '';
  }
}
