import { Directive, ElementRef, inject, type AfterViewInit } from '@angular/core';

/** A text field that only shows what was picked elsewhere. With `readonly` it would look as if that could not change. */
@Directive({ selector: 'zuv-input[plaDisplayInput], zuv-textarea[plaDisplayInput]' })
export class DisplayInputDirective implements AfterViewInit {
  private readonly host = inject<ElementRef<HTMLZuvInputElement | HTMLZuvTextareaElement>>(ElementRef).nativeElement;

  async ngAfterViewInit(): Promise<void> {
    await this.host.componentOnReady();
    const field = this.host.querySelector('input, textarea');
    if (field) Object.assign(field, { readOnly: true, tabIndex: -1, ariaReadOnly: 'true' });
  }
}
