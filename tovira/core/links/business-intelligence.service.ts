/*
 * Asks the gateway for a single sign-on address and shows it in a window reserved beforehand. The
 * answer is paired with the current login state, which decides whether the window gets the address
 * or is closed. `navigating` spans the whole run, so a second call during it does nothing.
 */
import { Injectable, inject } from '@angular/core';
import { LoggerService, isLoggedIn$ } from '@frame/contracts';
import { GatewayClient, isWebAddress } from '@frame/http';
import { TranslationService } from '@frame/language';
import { AlertController } from '@frame/ui/overlays';
import { catchError, map, of, withLatestFrom } from 'rxjs';
import { OpenUrlWindowService } from '@frame/navigation/open-url-window.service';

/** Signs the user on to the company's reporting site, which opens outside the app. */
@Injectable({ providedIn: 'root' })
export class BusinessIntelligenceService {
  private readonly alertController = inject(AlertController);
  private readonly gateway = inject(GatewayClient);
  private readonly isLoggedIn$ = inject(isLoggedIn$);
  private readonly openUrl = inject(OpenUrlWindowService);
  private readonly logger = inject(LoggerService);
  private readonly translation = inject(TranslationService);

  /** Whether a sign-on is in progress. */
  navigating = false;

  navigateToReporting(): void {
    if (this.navigating) return;
    this.navigating = true;
    // Browsers tend to block windows opened after an asynchronous wait, so the window is reserved
    // while the user's tap is still being handled, and filled or closed later.
    const reserved = this.openUrl.reserveWindow();
    this.gateway
      .get<{ ssoUrl?: string } | null>('/api/v1/cognos/ssourl', { retry: false })
      .pipe(
        map(answer => answer?.ssoUrl),
        catchError((error: unknown) => {
          this.logger.error('BI Service: Error retrieving SSO Url ', { error });
          return of(null);
        }),
        withLatestFrom(this.isLoggedIn$),
      )
      .subscribe(([ssoUrl, isLoggedIn]) => {
        if (!isLoggedIn) {
          // The site would open signed on as the user who has signed out.
          reserved.close();
          this.navigating = false;
        } else if (isWebAddress(ssoUrl)) {
          void reserved.show(ssoUrl);
          this.navigating = false;
        } else {
          // A failed request arrives here too, since `catchError` has turned it into null.
          reserved.close();
          void this.showFailure();
        }
      });
  }

  private async showFailure(): Promise<void> {
    try {
      const alert = await this.alertController.create({
        backdropDismiss: false,
        message: this.translation.instant('mobile.menu.reportingBI.error').replace(/<br\s*\/?>/g, '\n'),
        buttons: [this.translation.instant('pellora.OK')],
      });
      await alert.present();
    } finally {
      // Runs even if the alert can't be created; otherwise `navigating` would stay true and block
      // later attempts.
      this.navigating = false;
    }
  }
}
