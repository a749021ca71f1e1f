import { Pipe, inject, type PipeTransform } from '@angular/core';
import { DomSanitizer, type SafeStyle } from '@angular/platform-browser';

/** Marks a style that the app itself has created as trusted. */
@Pipe({ name: 'plaSanitizeStyle' })
export class SanitizeStylePipe implements PipeTransform {
  private readonly sanitizer = inject(DomSanitizer);

  transform(style: string): SafeStyle {
    return this.sanitizer.bypassSecurityTrustStyle(style);
  }
}
