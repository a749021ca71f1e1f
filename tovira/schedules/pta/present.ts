import { Injector, ViewContainerRef, afterNextRender, inject, type ElementRef, type Type } from '@angular/core';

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

/** A component with overlays of its own, loaded when it is first asked for and placed beside the one that asks. */
export function injectLater<Instance>(load: () => Promise<Type<Instance>>, setUp?: (instance: Instance) => void) {
  const place = inject(ViewContainerRef);
  let created: Instance | undefined;
  return async (): Promise<Instance> => {
    const type = await load();
    if (!created) {
      const { instance, changeDetectorRef } = place.createComponent(type);
      created = instance;
      setUp?.(instance);
      // Now, as a `zuv-modal` takes over its attributes while it loads.
      changeDetectorRef.detectChanges();
    }
    return created;
  };
}

export type ModalRef = ElementRef<HTMLZuvModalElement>;
export type DialogRef = ElementRef<HTMLZuvDialogElement>;
