/*
 * Anchors each popover to an invisible copy of the tapped element. `create` adds the copy to the
 * document and passes on an event that has it as its target. The copy is needed until the popover
 * has been presented, so it is removed when `present` settles, or at once if the creation fails.
 */
import { EnvironmentInjector, Injectable, inject, runInInjectionContext } from '@angular/core';
import { OverlayController } from '@frame/ui/overlays';
import type { PopoverOptions } from '@ionic/core/components';
import { Store, createAction } from '@ngrx/store';

const PopoverCreated = createAction('[Shared UI] Popover Created');

/** Creates popovers below the element that was tapped, and dispatches an action for each. */
@Injectable({ providedIn: 'root' })
export class PopoverService extends OverlayController<PopoverOptions, HTMLIonPopoverElement> {
  private readonly store = inject(Store);
  private readonly injector = inject(EnvironmentInjector);

  protected load = async () => {
    const { PopoverController } = await import('@ionic/angular/popover-controller');
    // After an `await`, Angular's injection context is gone, and without it the controller's
    // constructor couldn't use `inject`.
    return runInInjectionContext(this.injector, () => new PopoverController());
  };

  override async create(options: PopoverOptions): Promise<HTMLIonPopoverElement> {
    // Comes before the first `await`, so that the element is measured where it was tapped.
    const event = this.transformSourceEvent(options.event);
    try {
      const popover = await super.create({ ...options, event });
      const present = popover.present.bind(popover);
      // The copy goes whether presenting succeeds or fails, and the caller still gets the result
      // or the error. `present` was bound above, so this calls the original method and not itself.
      popover.present = () => present().finally(() => this.removeTransformedEvent(event));
      return popover;
    } catch (error) {
      // There is no popover whose `present` could remove the copy later.
      this.removeTransformedEvent(event);
      throw error;
    } finally {
      this.store.dispatch(PopoverCreated());
    }
  }

  /** Replaces the event's target with an invisible copy just below it, to which the popover is anchored. */
  transformSourceEvent(event: Event | undefined): Event | undefined {
    // A missing event, or one whose target isn't an element, is returned unchanged, and there is
    // no copy to remove later.
    if (!(event?.target instanceof Element)) return event;
    const { bottom, left, width, height } = event.target.getBoundingClientRect();
    // A shallow copy has no children, so its size has to be set explicitly below.
    const copy = event.target.cloneNode(false) as HTMLElement;
    // The id must stay unique in the document.
    copy.removeAttribute('id');
    copy.setAttribute('aria-hidden', 'true');
    // An element that reaches from 100 to 140 gets a copy from 140 to 180.
    Object.assign(copy.style, {
      position: 'absolute',
      opacity: '0',
      margin: '0',
      top: `${bottom}px`,
      left: `${left}px`,
      width: `${width}px`,
      height: `${height}px`,
    });
    event.target.ownerDocument.body.append(copy);
    const { type, clientX, clientY } = event as MouseEvent;
    // A plain object, because the target of a real event can't be replaced. It has no other
    // members of an event, such as `preventDefault`.
    return { type, clientX, clientY, target: copy } as unknown as Event;
  }

  removeTransformedEvent(event: Event | undefined): void {
    if (event?.target instanceof Element) event.target.remove();
  }
}
