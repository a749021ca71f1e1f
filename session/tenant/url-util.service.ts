import { Injectable, inject } from '@angular/core';
import { EventBusAction, EventBusService } from '@shell/common/client';
import type { EventBusMessage } from '@shell/common/types';
import { first, switchMap, throwError, type Observable } from 'rxjs';
import { tenantConfiguration } from './tenant-configuration';

/** The error of `isValidZuvUrl` for an address that must not be opened. */
export const INVALID_URL = 'Invalid Url';

/** Checks whether a web address can be a company's, and whether it answers. */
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

  /** The value of the parameter "tenantId", whose name isn't case-sensitive. Null if it is missing. */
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
   * Parses an address, if its host is accepted. Open the result and not the text, because others may read another host
   * from "https://company.example:x@elsewhere/".
   */
  parseCompanyAddress(address: string): URL | null {
    if (address.includes('\\') || !URL.canParse(address)) return null;
    const url = new URL(address);
    return !url.username && !url.password && this.isAcceptedDomain(url.hostname) ? url : null;
  }
}
