/*
 * Turns markup into either filtered HTML or plain text, as the second argument decides; without
 * one, `sanitizeHtml` applies its `DEFAULT` lists.
 */
import { Pipe, inject, type PipeTransform } from '@angular/core';
import { DomSanitizer, type SafeHtml } from '@angular/platform-browser';
import { sanitizeHtml, textOfHtml, type SanitizeConfig } from './sanitize-html';

/** Sanitizes HTML from a server for `[innerHTML]`. With "NO_HTML", returns its plain text for `{{ }}`. */
@Pipe({ name: 'plaSanitizeHtml' })
export class SanitizeHtmlPipe implements PipeTransform {
  private readonly sanitizer = inject(DomSanitizer);

  transform(markup: string | null | undefined, config: 'NO_HTML'): string;
  transform(markup: string | null | undefined, config?: SanitizeConfig): SafeHtml;
  transform(markup: string | null | undefined, config?: SanitizeConfig | 'NO_HTML'): SafeHtml | string {
    if (!markup) return '';
    // The bypass switches off Angular's own sanitizing for this value, so the markup has to go
    // through `sanitizeHtml` first.
    return config === 'NO_HTML'
      ? textOfHtml(markup)
      : this.sanitizer.bypassSecurityTrustHtml(sanitizeHtml(markup, config));
  }
}
