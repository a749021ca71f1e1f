import { Directive, ElementRef, Renderer2, inject, type AfterViewInit } from '@angular/core';

/** Gives a text button its visible text as accessible name, once. A button with a name or a description keeps it. */
@Directive({ selector: 'zuv-button:not([icon-only]):not([iconOnly]):not([aria-describedby])' })
export class ZuvButtonAriaDirective implements AfterViewInit {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly renderer = inject(Renderer2);

  ngAfterViewInit(): void {
    // A text that is still to come names the button by itself.
    const text = this.host.textContent.trim();
    if (text && !this.host.hasAttribute('aria-label')) this.renderer.setAttribute(this.host, 'aria-label', text);
  }
}
