import { Directive, ElementRef, inject, type AfterViewInit } from '@angular/core';

/**
 * A text field that only displays a value that is picked elsewhere. `readonly` isn't used, because the field would look
 * as if its value couldn't be changed.
 */
@Directive({ selector: 'zuv-input[plaDisplayInput], zuv-textarea[plaDisplayInput]' })
export class DisplayInputDirective implements AfterViewInit {
  private readonly host = inject<ElementRef<HTMLZuvInputElement | HTMLZuvTextareaElement>>(ElementRef).nativeElement;

  async ngAfterViewInit(): Promise<void> {
    // Tests without a browser have plain tags.
    await this.host.componentOnReady?.();
    const field = this.host.querySelector('input, textarea');
    if (field) Object.assign(field, { readOnly: true, tabIndex: -1, ariaReadOnly: 'true' });
  }
}
