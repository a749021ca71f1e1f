// eslint-disable-next-line no-restricted-imports -- These dates are in the company's format, not in the user's.
import { DatePipe } from '@angular/common';
import { Pipe, inject, type PipeTransform } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { DEFAULT_LANGUAGE, LanguageService } from '@frame/language';
import { registerFormatData } from '@frame/language/format-data';
import { ContextService } from '@tovira/core/context/context.service';
import { map, type Observable } from 'rxjs';

type DateInput = Date | string | number | null | undefined;
type DateOptions = [format?: string, timeZone?: string, language?: string, suffix?: string];

interface TenantFormat {
  format: string;
  language: string;
}

function injectTenantFormat(): Observable<TenantFormat> {
  registerFormatData();
  const languages = inject(LanguageService);
  return inject(ContextService)
    .getContext()
    .pipe(
      map(({ DateFormat, Language }) => ({
        format: DateFormat,
        language: languages.normalizeToSupportedLanguage(Language) || DEFAULT_LANGUAGE,
      })),
    );
}

function formatForTenant(tenant: TenantFormat, value: DateInput, [format, timeZone, language, suffix]: DateOptions) {
  const pipe = new DatePipe(language || tenant.language);
  const pattern = format || tenant.format;
  // Formatted separately, because a named format such as "shortDate" can't be part of a longer pattern.
  const parts = (suffix ? [pattern, suffix] : [pattern]).map(part => pipe.transform(value, part, timeZone));
  return parts[0] === null ? null : parts.join(' ');
}

/** A date in the tenant's format and language. `suffix` is a further pattern, such as that of a time. @public */
@Pipe({ name: 'tenantDate', pure: false })
export class TenantDatePipe implements PipeTransform {
  private readonly tenant = toSignal(injectTenantFormat(), {
    initialValue: { format: 'shortDate', language: DEFAULT_LANGUAGE },
  });

  transform(value: DateInput, ...options: DateOptions): string | null {
    return formatForTenant(this.tenant(), value, options);
  }
}

/** The same as a stream. @public */
@Pipe({ name: 'tenantDateStream' })
export class TenantDateStreamPipe implements PipeTransform {
  private readonly tenant$ = injectTenantFormat();

  transform(value: DateInput, ...options: DateOptions): Observable<string | null> {
    return this.tenant$.pipe(map(tenant => formatForTenant(tenant, value, options)));
  }
}
