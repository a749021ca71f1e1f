import { Directive, ElementRef, inject, type OnDestroy } from '@angular/core';

/** Removes a dialog or modal with its page. They move themselves to the body, where they would otherwise stay. */
@Directive({ selector: 'zuv-dialog, zuv-modal' })
export class EndsWithPageDirective implements OnDestroy {
  private readonly overlay =
    inject<ElementRef<HTMLElement & { dismiss?(): Promise<unknown> }>>(ElementRef).nativeElement;

  ngOnDestroy(): void {
    void Promise.resolve(this.overlay.dismiss?.()).finally(() => this.overlay.remove());
  }
}
