import { Injectable, inject } from '@angular/core';
import { EventBusAction, EventBusService } from '@shell/common/client';
import type { EventBusMessage } from '@shell/common/types';
import { first, switchMap, throwError, type Observable } from 'rxjs';
import { tenantConfiguration } from './tenant-configuration';

/** How `isValidZuvUrl` fails for an address that must not be opened. */
export const INVALID_URL = 'Invalid Url';

/** Decides which web addresses are a company's, and asks the shell whether one answers. */
@Injectable({ providedIn: 'root' })
export class UrlUtilService {
  private readonly eventBusService = inject(EventBusService);
  private readonly companyHosts = inject(tenantConfiguration).companyHosts;

  /** The shell's answer to a GET of the address: Base64 JSON of its response code and body. */
  isValidZuvUrl(entry: string): Observable<EventBusMessage<string>> {
    const address = entry.trim();
    if (!this.isURLWithValidScheme(address)) return throwError(() => INVALID_URL);
    const { url, tenantId } = this.separateUrlAndTenantId(address);
    const checked = this.parseCompanyAddress(address);
    if (tenantId === '' || !this.parseAndCheckHost(url) || !checked) return throwError(() => INVALID_URL);
    return this.checkUrlAvailability(checked.href);
  }

  checkUrlAvailability(url: string): Observable<EventBusMessage<string>> {
    return this.eventBusService.isReady.pipe(
      first(Boolean),
      switchMap(() =>
        this.eventBusService.postMessageWithSingleResponse<string>(EventBusAction.HttpRequest, { url, method: 'GET' }),
      ),
    );
  }

  isURLWithValidScheme(text: string | null | undefined): boolean {
    return /^https?:\/\/./s.test(text?.trim().toLowerCase() ?? '');
  }

  separateUrlAndTenantId(address: string): { url: string; tenantId?: string } {
    if (this.isPelloraDomain(address)) return { url: this.trimTrailingBackSlash(address) };
    const tenantId = this.getTenantIdParamValue(address) ?? undefined;
    return { url: this.trimTrailingBackSlash(address.split('?', 1)[0]), tenantId };
  }

  /** The value of the parameter "tenantId" in any letter case; empty when it has none, null without the parameter. */
  getTenantIdParamValue(address: string): string | null {
    const query = address.slice(address.indexOf('?') + 1).split('#', 1)[0];
    const [, value] = /tenantid([^&]*)/i.exec(query) ?? [];
    return value === undefined ? null : value.replace(/^=/, '').trim();
  }

  parseAndCheckHost(address: string): boolean {
    return this.parseCompanyAddress(address) !== null;
  }

  isAcceptedDomain(host: string): boolean {
    const name = host.toLowerCase();
    const { mainProduct, others } = this.companyHosts;
    return [...mainProduct, ...others].some(suffix => name.endsWith(suffix) && name.length > suffix.length);
  }

  isPelloraDomain(text: string): boolean {
    const lowerCased = text.toLowerCase();
    return this.companyHosts.mainProduct.some(suffix => lowerCased.includes(suffix));
  }

  trimTrailingBackSlash(text: string): string {
    return text.trim().replace(/\/$/, '');
  }

  /**
   * The address as a browser understands it, when it leads to an accepted host. Open this one and not the text: other
   * readers may find another host in "https://company.example:x@elsewhere/".
   */
  parseCompanyAddress(address: string): URL | null {
    if (address.includes('\\') || !URL.canParse(address)) return null;
    const url = new URL(address);
    return !url.username && !url.password && this.isAcceptedDomain(url.hostname) ? url : null;
  }
}
