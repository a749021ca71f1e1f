import { Injectable, inject } from '@angular/core';
import { LumenoStorageKey, runningInLumeno } from '@frame/contracts';
import { AuthDataService } from '@session/auth';
import { LumenoCommonHelperService } from '@shell/common/client';

interface ResettableSetting {
  /** Last part of the setting's label key. */
  key: string;
  value: string;
  /** Translation keys: the setting's name, and what happens when it is reset. */
  label: string;
  info: string;
  reset: () => void;
}

/** Choices on this device that the app asks the user for only once. */
@Injectable({ providedIn: 'root' })
export class ResettableSettings {
  private readonly authDataService = inject(AuthDataService);
  private readonly lumenoCommonHelperService = inject(LumenoCommonHelperService);
  private readonly runningInLumeno = inject(runningInLumeno);

  readonly entries: ResettableSetting[] = [
    {
      key: 'biometrics',
      value: 'biometrics',
      label: 'mobile.resetSettings.select.biometrics',
      info: 'mobile.resetSettings.info.biometrics',
      reset: () => this.forgetBiometrics(),
    },
  ];

  private forgetBiometrics(): void {
    this.authDataService.clearLocalAuthEnrollment();
    if (!this.runningInLumeno) return;
    for (const key of [LumenoStorageKey.LOCAL_AUTH_ENABLED, LumenoStorageKey.LOCAL_AUTH_SKIPPED]) {
      this.lumenoCommonHelperService.setUserData({ key, value: false });
    }
  }
}
