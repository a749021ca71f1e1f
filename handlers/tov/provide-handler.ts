import { inject, makeEnvironmentProviders, type EnvironmentProviders } from '@angular/core';
import { accessToken$, assetBaseUrl$, runningInLumeno } from '@frame/contracts';
import { staticPages } from '@frame/navigation/page-inputs';
import { provideFrame } from '@frame/provide-frame';
import { holdsUserData } from '@frame/state';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { authFeature } from '@session/auth/auth.slice';
import { FreshAccessToken } from '@session/auth/fresh-access-token';
import { provideTenantState } from '@session/tenant/provide-tenant-state';
import { pages } from '@tovira/pages';
import { of } from 'rxjs';
import { environment, frameEnvironment } from './environment';
import { RecordsEffects } from './records.effects';
import { SENDER } from './sender';
import { SessionEffects } from './session.effects';
import { toviraHandlerFeature } from './tovira-handler.slice';

/** The frame and the session, without the parts of the sign-in that need a screen. */
export function provideHandler(): EnvironmentProviders {
  return makeEnvironmentProviders([
    provideFrame(frameEnvironment, { senderName: SENDER }),
    { provide: runningInLumeno, useValue: true },
    provideTenantState(),
    provideState(authFeature),
    provideState(toviraHandlerFeature),
    holdsUserData(toviraHandlerFeature.name),
    provideEffects(SessionEffects, RecordsEffects),
    { provide: accessToken$, useFactory: () => inject(FreshAccessToken).token$ },
    { provide: staticPages, useValue: pages },
    // The texts are among the product app's assets.
    { provide: assetBaseUrl$, useValue: of(`${environment.baseHref}tovira`) },
  ]);
}
