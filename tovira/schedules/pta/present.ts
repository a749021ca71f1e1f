import { Injector, afterNextRender, inject, type ElementRef } from '@angular/core';

interface Overlay<Opener> {
  componentOnReady?(): Promise<unknown>;
  present(opener?: Opener): Promise<unknown>;
}

/** Waits until the template shows what has just been set. */
export function injectRendered() {
  const injector = inject(Injector);
  return () => new Promise<void>(rendered => afterNextRender(() => rendered(), { injector }));
}

/** Presents an overlay of the template once it shows what has just been set, which may also have brought it into being. */
export function injectPresent() {
  const rendered = injectRendered();
  return async <Opener>(child: () => ElementRef<Overlay<Opener>> | undefined, opener?: Opener): Promise<void> => {
    await rendered();
    const overlay = child()?.nativeElement;
    await overlay?.componentOnReady?.();
    await overlay?.present(opener);
  };
}

export type ModalRef = ElementRef<HTMLZuvModalElement>;
export type DialogRef = ElementRef<HTMLZuvDialogElement>;
