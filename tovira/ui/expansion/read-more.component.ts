/*
 * Cuts content off at a fixed height and offers a button to show the rest. A `ResizeObserver`
 * reports the content's height to `showReadMore`, which controls the button and the fade at the
 * lower edge, while `isExpanded` lifts the limit. Focus moving into the content expands it too, so
 * that a focused link isn't left in the hidden part.
 */
import { Component, ElementRef, afterRenderEffect, signal, viewChild } from '@angular/core';
import { ZuvButton, ZuvIcon } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { IndicatorRotateDirective } from './expansion.directive';

/** Height of the visible part, in px. */
const MAX_HEIGHT = 144;

/**
 * Shows the beginning of a long content, and the rest when the user asks for it. Short content is shown completely,
 * without a button.
 */
@Component({
  selector: 'pla-read-more',
  imports: [IndicatorRotateDirective, TranslatePipe, ZuvButton, ZuvIcon],
  template: `
    @let limitHeight = showReadMore() && !isExpanded();
    <section
      [class]="limitHeight ? 'read-more' : 'read-less'"
      [style.max-height.px]="isExpanded() ? null : maxHeight"
      (focusin)="isExpanded.set(true)">
      <div #content><ng-content /></div>
    </section>
    @if (showReadMore()) {
      <zuv-button emphasis="low" [attr.aria-expanded]="isExpanded()" (zuvMenuTrigger)="toggleExpand()">
        <span>{{ (isExpanded() ? 'mobile.app.readLess' : 'mobile.app.readMore') | translate }}</span>
        <zuv-icon slot="child-icon" name="expand-more" [indicatorRotate]="isExpanded() ? 'expanded' : 'collapsed'" />
      </zuv-button>
    }
  `,
  styles: `
    :host {
      display: block;
    }

    section {
      overflow: hidden;
    }

    div {
      display: flow-root;
    }

    .read-more {
      mask-image: linear-gradient(black calc(100% - 2rem), transparent);
    }
  `,
})
export class ReadMoreComponent {
  private readonly content = viewChild.required<ElementRef<HTMLElement>>('content');

  protected readonly maxHeight = MAX_HEIGHT;
  /**
   * False until the first measurement, so short content never flashes a button.
   */
  protected readonly showReadMore = signal(false);
  protected readonly isExpanded = signal(false);

  constructor() {
    afterRenderEffect(onCleanup => {
      const content = this.content().nativeElement;
      // Measures the inner `div`, whose height the section's limit doesn't reduce: 300 px stay 300
      // when collapsed, so the button remains. Exactly 144 px still fit. Observing reports the
      // initial size as well, so no separate first measurement is needed.
      const observer = new ResizeObserver(() => this.showReadMore.set(content.offsetHeight > MAX_HEIGHT));
      observer.observe(content);
      onCleanup(() => observer.disconnect());
    });
  }

  toggleExpand(): void {
    this.isExpanded.update(isExpanded => !isExpanded);
  }
}
