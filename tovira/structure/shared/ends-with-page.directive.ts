import { Directive, ElementRef, inject, type OnDestroy } from '@angular/core';

/** Dialogs and modals move themselves to the body, where they would outlive their page. */
@Directive({ selector: 'zuv-dialog, zuv-modal' })
export class EndsWithPageDirective implements OnDestroy {
  private readonly overlay =
    inject<ElementRef<HTMLElement & { dismiss?(): Promise<unknown> }>>(ElementRef).nativeElement;

  ngOnDestroy(): void {
    void Promise.resolve(this.overlay.dismiss?.()).finally(() => this.overlay.remove());
  }
}
