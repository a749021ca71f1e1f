/*
 * Connects the permissions state to its users: injecting the abstract WebPermissionsFacade yields
 * the store-backed class, whose selectors and actions depend on the feature state and effects that
 * are registered beside it.
 */
import { NgModule } from '@angular/core';
import { holdsUserData } from '@frame/state';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { WebPermissionsEffects } from './web-permissions.effects';
import { StoreWebPermissionsFacade, WebPermissionsFacade } from './web-permissions.facade';
import { webPermissionsFeature } from './web-permissions.slice';

@NgModule({
  providers: [
    { provide: WebPermissionsFacade, useClass: StoreWebPermissionsFacade },
    provideState(webPermissionsFeature),
    holdsUserData(webPermissionsFeature.name),
    provideEffects(WebPermissionsEffects),
  ],
})
export class WebPermissionsModule {}
