import { Injectable, Pipe, inject, type PipeTransform } from '@angular/core';
import { LanguageService, TranslationService } from '@frame/language';
import { PayTypeCode } from './pay-type-code';

/** The value, or the fallback if the value is falsy. */
@Pipe({ name: 'plaDefault' })
export class DefaultPipe implements PipeTransform {
  transform<Value, Fallback>(value: Value, fallback: Fallback): NonNullable<Value> | Fallback {
    return value || fallback;
  }
}

/** The name of an e-mail address type. Can be injected. */
@Pipe({ name: 'plaEmailLabel' })
@Injectable({ providedIn: 'root' })
export class EmailLabelPipe implements PipeTransform {
  private readonly translation = inject(TranslationService);

  transform<Kind extends string | null | undefined>(kind: Kind): Kind | string {
    const name = kind?.trim().toLowerCase();
    if (name === 'primary') return this.translation.instant('pellora.PrimaryEmail');
    return name === 'alternate' ? this.translation.instant('pellora.AlternateEMail') : kind;
  }
}

@Pipe({ name: 'plaPayTypeLabel' })
export class PayTypeLabelPipe implements PipeTransform {
  private readonly translation = inject(TranslationService);

  transform(code: string | null | undefined): string {
    if (code === PayTypeCode.HOURLY) return this.translation.instant('pellora.Hourly');
    return code === PayTypeCode.SALARY ? this.translation.instant('pellora.Salary') : PayTypeCode.NONE;
  }
}

/** Masks a text with "***", except for its first `head` and last `tail` characters. */
@Pipe({ name: 'plaStringMask' })
export class StringMaskPipe implements PipeTransform {
  transform<Text extends string | null | undefined>(text: Text, head = 0, tail = 0): Text | string {
    if (!text || head < 0 || tail < 0 || text.length <= head + tail) return text;
    return `${text.slice(0, head)}***${text.slice(text.length - tail)}`;
  }
}

interface OpportunityLocation {
  city?: string | null;
  state?: { name?: string | null; code?: string | null } | null;
  country?: { name?: string | null } | null;
}

/** A job opportunity's first location in one line, and how many more there are. */
@Pipe({ name: 'plaOpportunityLocation' })
export class OpportunityLocationPipe implements PipeTransform {
  transform(opportunity: { locations?: readonly (OpportunityLocation | null)[] | null } | null | undefined) {
    const [first, ...others] = opportunity?.locations ?? [];
    if (!first) return null;
    const state = [first.state?.name, first.state?.code].filter(Boolean).join(' ');
    const place = [first.city, state, first.country?.name].filter(Boolean).join(', ');
    return others.length ? `${place}(+${others.length})` : place;
  }
}

/**
 * Turns "PAID TIME off" into "Paid Time Off". Angular's own pipe would add a large table of letters to the initial
 * bundle.
 */
@Pipe({ name: 'plaTitleCase' })
export class TitleCasePipe implements PipeTransform {
  transform(text: string | null | undefined): string {
    return (text ?? '').replace(
      /([\p{L}\d])(\S*)/gu,
      (_word, first: string, rest: string) => first.toUpperCase() + rest.toLowerCase(),
    );
  }
}

/** Joins a list to "A, B, and C" in the user's language. Can be injected. */
@Pipe({ name: 'plaListFormatter', pure: false })
@Injectable({ providedIn: 'root' })
export class ListFormatterPipe implements PipeTransform {
  private readonly languages = inject(LanguageService);
  private held?: { language: string; format: Intl.ListFormat };

  transform(texts: readonly (string | null | undefined)[] | null | undefined): string {
    const language = this.languages.normalizeToSupportedLanguage(this.languages.getCurrentLanguage());
    if (this.held?.language !== language) this.held = { language, format: new Intl.ListFormat(language) };
    return this.held.format.format((texts ?? []).filter((text): text is string => !!text));
  }
}
