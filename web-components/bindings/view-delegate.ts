import {
  ApplicationRef,
  type ComponentRef,
  createComponent,
  DestroyRef,
  ElementRef,
  EnvironmentInjector,
  inject,
  Injector,
  reflectComponentType,
  type Type,
} from '@angular/core';
import type { FrameworkDelegate } from 'tembra';

const OVERLAYS = 'zuv-dialog, zuv-modal, zuv-interactive-popover';
type Overlay = HTMLElement & { dismiss(): Promise<boolean> };

/** Stay below the content of an overlay. */
const FOOTERS = ':scope > zuv-dialog-footer, :scope > [slot="modal-footer"]';

/**
 * Lets the overlays of the design system show Angular components, for apps that don't use those of Ionic:
 *
 *     private readonly delegate = injectViewDelegate();
 *     const modal = await modalController.create({ delegate: this.delegate, component: PaySlipComponent });
 *     await modal.present(event);
 *
 * The component gets what the page gets from its injector; `componentProps` become its inputs or properties. The
 * overlays close when the user leaves the page.
 */
export function injectViewDelegate(): FrameworkDelegate {
  const application = inject(ApplicationRef);
  const environmentInjector = inject(EnvironmentInjector);
  const elementInjector = inject(Injector);
  const views = new Map<HTMLElement, ComponentRef<unknown>>();
  const host = inject<ElementRef<HTMLElement>>(ElementRef, { optional: true })?.nativeElement;
  const closeOverlays = () => {
    for (const element of views.keys()) void element.closest<Overlay>(OVERLAYS)?.dismiss();
  };
  // The apps keep a page that the user has left, hidden, so that they can go back to it.
  const leave = ({ target }: Event) => {
    if (host && (target as Node).contains(host)) closeOverlays();
  };
  document.addEventListener('ionViewWillLeave', leave, { capture: true });
  inject(DestroyRef).onDestroy(() => {
    document.removeEventListener('ionViewWillLeave', leave, { capture: true });
    closeOverlays();
    views.forEach(view => view.destroy());
  });

  function create(component: Type<unknown>, props: Record<string, unknown>): HTMLElement {
    const view = createComponent(component, { environmentInjector, elementInjector });
    const inputs = new Set(reflectComponentType(component)?.inputs.map(({ templateName }) => templateName));
    for (const [name, value] of Object.entries(props)) {
      if (inputs.has(name)) view.setInput(name, value);
      else Object.assign(view.instance as object, { [name]: value });
    }
    application.attachView(view.hostView);
    // Right after this, the overlay measures the view and looks for its first field.
    view.changeDetectorRef.detectChanges();
    const element = view.location.nativeElement as HTMLElement;
    views.set(element, view);
    return element;
  }

  return {
    async attachViewToDom(container, component: Type<unknown> | HTMLElement | string, props = {}, cssClasses = []) {
      let element: HTMLElement;
      if (typeof component === 'function') element = create(component, props);
      else {
        element = typeof component === 'string' ? document.createElement(component) : component;
        Object.assign(element, props);
      }
      element.classList.add(...cssClasses);
      container.insertBefore(element, container.querySelector(FOOTERS));
      return element;
    },
    async removeViewFromDom(_container, element) {
      views.get(element)?.destroy();
      views.delete(element);
      element.remove();
    },
  };
}
