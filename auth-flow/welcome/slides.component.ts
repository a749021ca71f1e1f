import { ChangeDetectionStrategy, Component, ElementRef, computed, input, signal, viewChild } from '@angular/core';

/**
 * Shows its slides one at a time: swiped, moved by the arrow keys or by `slideNext`, with a dot for each. A slide that
 * can take the focus (tabindex -1) gets it from `slideNext`, so that screen readers go along.
 */
@Component({
  selector: 'pla-slides',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <div #track class="track" tabindex="0" role="group" [attr.aria-label]="label()" (scroll)="followScrolling()">
      <ng-content />
    </div>
    <div class="pager" aria-hidden="true">
      @for (dot of dots(); track dot) {
        <span [class.current]="dot === current()"></span>
      }
    </div>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      min-height: 0;
    }

    .track {
      display: flex;
      flex: 1;
      min-height: 0;
      overflow: auto hidden;
      scroll-snap-type: x mandatory;
      scrollbar-width: none;
    }

    .track::-webkit-scrollbar {
      display: none;
    }

    .track:focus-visible {
      outline: 3px solid var(--zuv_sys_color_focusBorder_onLight);
      outline-offset: -3px;
    }

    .pager {
      display: flex;
      justify-content: center;
      gap: 8px;
      padding: 16px;
    }

    .pager span {
      width: 8px;
      height: 8px;
      border-radius: 50%;
      background: var(--zuv_sys_color_fieldBorder_onLight);
    }

    .pager .current {
      background: var(--zuv_sys_color_action_enabled);
    }
  `,
})
export class SlidesComponent {
  readonly count = input.required<number>();
  readonly label = input.required<string>();
  protected readonly dots = computed(() => Array.from({ length: this.count() }, (_, index) => index));
  protected readonly current = signal(0);
  private readonly track = viewChild.required<ElementRef<HTMLElement>>('track');

  slideNext(): void {
    const track = this.track().nativeElement;
    const next = track.children[this.current() + 1] as HTMLElement | undefined;
    next?.focus({ preventScroll: true });
    next?.scrollIntoView({ behavior: 'smooth', block: 'nearest', inline: 'start' });
  }

  protected followScrolling(): void {
    const { scrollLeft, clientWidth } = this.track().nativeElement;
    // Where text runs from right to left, scrolling counts down from zero.
    this.current.set(Math.round(Math.abs(scrollLeft) / clientWidth));
  }
}
