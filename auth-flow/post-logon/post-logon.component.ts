/*
 * Bridges the time between the sign-in and the products. Inside the shell, it starts the
 * post-logon when it is initialised and shows a progress indicator once the splash screen is over;
 * `PostLogonService` does the rest and tells the shell to take over. In a browser, it starts no
 * run, and the user goes on with one of two buttons.
 */
import { Component, inject, type OnInit } from '@angular/core';
import { ZuvButton, ZuvIcon, ZuvProgressCircular } from '@bindings/generated/elements';
import { AuthActions, runningInLumeno } from '@frame/contracts';
import { TranslatePipe } from '@frame/language';
import { IonContent } from '@ionic/angular/ion-content';
import { Store } from '@ngrx/store';
import { TenantService, tenantConfiguration, tenantFeature } from '@session/tenant';
import { SplashScreen } from '../app/splash-screen';
import { PostLogonService } from './post-logon.service';

/** Shown while the user is being signed in to their products. In a plain browser, with links and a sign-out. */
@Component({
  selector: 'pell-lumeno-post-logon',
  imports: [IonContent, TranslatePipe, ZuvButton, ZuvIcon, ZuvProgressCircular],
  template: `
    <ion-content>
      <main>
        @if (runningInLumeno) {
          @if (isSplashOver()) {
            <zuv-progress-circular indeterminate [attr.aria-label]="'mobile.login.signingIn' | translate" />
          }
        } @else {
          <zuv-icon name="checkmark-circle-sharp" size="xxxl" color="success" />
          <h1>{{ 'mobile.login.signedIn' | translate }}</h1>
          <div class="buttons">
            <zuv-button expand size="large" (click)="openProduct()">
              {{ 'mobile.login.openProduct' | translate }}
            </zuv-button>
            <zuv-button expand emphasis="low" (click)="signOut()">{{ 'pellora.LogSpaceOut' | translate }}</zuv-button>
          </div>
        }
      </main>
    </ion-content>
  `,
  styles: `
    main {
      display: flex;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      gap: var(--zuv_ref_spacing_24);
      box-sizing: border-box;
      max-width: 440px;
      min-height: 100%;
      margin: 0 auto;
      padding: var(--zuv_ref_spacing_24);
      text-align: center;
    }
    h1 {
      margin: 0;
      font-size: 1.625rem;
      font-weight: 600;
    }
    .buttons {
      display: grid;
      gap: 12px;
      width: 100%;
    }
  `,
})
export class PostLogonComponent implements OnInit {
  private readonly store = inject(Store);
  private readonly postLogon = inject(PostLogonService);
  private readonly homeHub = inject(tenantConfiguration).homeHub;
  private readonly tenants = inject(TenantService);
  private readonly accessCode = this.store.selectSignal(tenantFeature.selectCompanyAccessCode);
  /**
   * The initialiser means the imported token, while the template reads this field of the same
   * name.
   */
  protected readonly runningInLumeno = inject(runningInLumeno);
  protected readonly isSplashOver = inject(SplashScreen).isOver;

  ngOnInit(): void {
    // Needn't be awaited: the service handles a failed run itself, with a logout and a login
    // failure.
    if (this.runningInLumeno) void this.postLogon.executePostLogon();
  }

  protected openProduct(): void {
    // Read at the click, so an access code that arrived after the page was created counts. Without
    // one, an empty string is looked up.
    const isProduction = this.tenants.isProductionTenant(this.accessCode() ?? '');
    // `assign` keeps this page in the browser's history, so the user can come back to it.
    window.location.assign(isProduction ? this.homeHub.production : this.homeHub.development);
  }

  protected signOut(): void {
    // `PostLogonService` listens for this action too, and abandons its current run.
    this.store.dispatch(AuthActions.Logout());
  }
}
