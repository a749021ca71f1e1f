/*
 * While loading is set, hides the projected text and shows an empty copy of its element instead.
 * The copy is made after rendering, since the target and the container are DOM elements, and the
 * effect's cleanup removes it before the next run and on destruction, so copies never pile up.
 */
import {
  Component,
  Directive,
  ElementRef,
  afterRenderEffect,
  booleanAttribute,
  contentChild,
  input,
  viewChild,
} from '@angular/core';

/** Marks the text that a `pla-skeleton-line` replaces while loading. */
@Directive({ selector: '[plaSkeletonText]' })
export class SkeletonTextDirective {}

/**
 * While `loading`, shows a grey line as tall as the text inside: `<pla-skeleton-line [loading]="..."><h2
 * plaSkeletonText>`.
 */
@Component({
  selector: 'pla-skeleton-line',
  template: `
    <div #container class="skeleton" aria-hidden="true" [hidden]="!loading()" [style.width]="width"></div>
    <div [hidden]="loading()"><ng-content /></div>
  `,
  styles: `
    :host {
      display: block;
    }

    .skeleton ::ng-deep > * {
      display: block;
      border-radius: var(--zuv_ref_radius_100);
      background: var(--zuv_sys_color_divider_onLight);
      opacity: 0.6;
      transform: scaleY(0.7);
    }
  `,
})
export class SkeletonLineComponent {
  readonly loading = input(false, { transform: booleanAttribute });
  /** The text to replace, if it isn't the marked content. */
  readonly target = input<ElementRef<HTMLElement>>();
  /**
   * Takes the copy in place of the own container. The random width isn't applied there.
   */
  readonly loadingContainer = input<HTMLElement>();
  /**
   * Between 25% and 74%, drawn once per instance so that the line doesn't jump: 0.123 gives 123,
   * 123 % 50 = 23, so 48%.
   */
  readonly width = `${(Math.floor(1000 * Math.random()) % 50) + 25}%`;

  private readonly marked = contentChild<SkeletonTextDirective, ElementRef<HTMLElement>>(SkeletonTextDirective, {
    read: ElementRef,
  });
  private readonly ownContainer = viewChild.required<ElementRef<HTMLElement>>('container');

  constructor() {
    afterRenderEffect(onCleanup => {
      if (!this.loading()) return;
      const target = (this.target() ?? this.marked())?.nativeElement ?? document.createElement('div');
      // A shallow copy keeps the tag and classes, and so the font and line height, without the
      // children.
      const copy = target.cloneNode(false) as HTMLElement;
      copy.removeAttribute('id');
      // Without a character in it, the block would have no line and collapse.
      copy.textContent = '\u00a0';
      (this.loadingContainer() ?? this.ownContainer().nativeElement).append(copy);
      onCleanup(() => copy.remove());
    });
  }
}
