/*
 * Requests the current user, the locale and the permissions of one form from the gateway, each
 * with its own GET. It keeps no state; the effects decide when to call it, and handle failures and
 * further attempts.
 */
import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import {
  PtaPath,
  type PtaAccessibleElementsAnswer,
  type PtaFormName,
  type PtaUser,
  type PtaUserLocale,
} from '../pta-api';

@Injectable({ providedIn: 'root' })
export class PtaUserApi {
  private readonly gateway = inject(GatewayClient);

  /** @param force true: not from the gateway's cache */
  getCurrentUser(force: boolean) {
    return this.gateway.get<PtaUser>(PtaPath.currentUser, { query: { force } });
  }

  getUserLocale() {
    return this.gateway.get<PtaUserLocale>(PtaPath.userLocale);
  }

  getAccessibleElementsForSingleForm(formName: PtaFormName) {
    return this.gateway.get<PtaAccessibleElementsAnswer>(PtaPath.accessibleElements, { query: { formName } });
  }
}
