import { Directive, ElementRef, Renderer2, inject, type AfterViewInit } from '@angular/core';

/** Sets a text button's accessible name to its text, unless it has a name or a description. */
@Directive({ selector: 'zuv-button:not([icon-only]):not([iconOnly]):not([aria-describedby])' })
export class ZuvButtonAriaDirective implements AfterViewInit {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly renderer = inject(Renderer2);

  ngAfterViewInit(): void {
    // If there is no text yet, it becomes the button's name by itself later.
    const text = this.host.textContent.trim();
    if (text && !this.host.hasAttribute('aria-label')) this.renderer.setAttribute(this.host, 'aria-label', text);
  }
}
