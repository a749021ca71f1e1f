/*
 * Lays its content over the nearest positioned ancestor and slides it in from the bottom. The
 * input only picks a class, and the styles do the moving: a transition between the two states, and
 * an animation for a panel that is open from the start.
 */
import { ANIMATION_MODULE_TYPE, Component, booleanAttribute, inject, input } from '@angular/core';

/** A panel that slides in over the whole page or modal. Don't put it inside `ion-content`, which would clip it. */
@Component({
  selector: 'pla-drawer',
  template: '<ng-content />',
  host: { class: 'pla-drawer', '[class]': 'getExpandedState()', '[class.still]': 'shouldNoopAnimations' },
  styles: `
    :host {
      position: absolute;
      inset: 0;
      z-index: 20;
      display: flex;
      flex-direction: column;
      background: var(--zuv_sys_color_surface_light);
      transition:
        translate var(--pla-ease),
        visibility var(--pla-ease);
    }

    :host(.expanded) {
      animation: slide-in var(--pla-ease);
    }

    :host(.collapsed) {
      translate: 0 100%;
      visibility: hidden;
    }

    :host(.still) {
      animation: none;
      transition: none;
    }

    @keyframes slide-in {
      from {
        translate: 0 100%;
      }
    }
  `,
})
export class DrawerComponent {
  /**
   * Without an animation module the token is null, so the panel moves.
   */
  readonly shouldNoopAnimations = inject(ANIMATION_MODULE_TYPE, { optional: true }) === 'NoopAnimations';
  readonly isExpanded = input(false, { transform: booleanAttribute });

  /**
   * The names are the classes in the styles. A collapsed panel keeps its content, but visibility
   * takes it out of the tab order.
   */
  getExpandedState(): 'expanded' | 'collapsed' {
    return this.isExpanded() ? 'expanded' : 'collapsed';
  }
}
