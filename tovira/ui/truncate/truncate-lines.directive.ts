import {
  DestroyRef,
  Directive,
  ElementRef,
  afterRenderEffect,
  inject,
  input,
  numberAttribute,
  output,
  untracked,
} from '@angular/core';
import { getContentHeight, getLineHeight, truncate } from './line-clamp';
import { throttle } from './throttle';

/**
 * Truncates an element's content to a number of lines, and again when the content or the width changes. Set the content
 * with `[innerHTML]` or `[textContent]`, because the element's child nodes are replaced.
 */
@Directive({ selector: '[plaTruncateLines]' })
export class TruncateLinesDirective {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private whole?: Node[];
  private width = 0;
  private isDestroyed = false;

  readonly plaTruncateLines = input.required({ transform: numberAttribute });
  readonly hasTruncated = output<boolean>();

  private readonly changes = new MutationObserver(() => {
    this.whole = undefined;
    this.cut();
  });

  constructor() {
    const cutLater = throttle(() => this.cut(), 100, { leading: false });
    const sizes = new ResizeObserver(() => this.host.clientWidth !== this.width && cutLater());
    sizes.observe(this.host);
    this.changes.observe(this.host, { childList: true, characterData: true, subtree: true });
    afterRenderEffect(() => {
      this.plaTruncateLines();
      untracked(() => this.cut());
    });
    inject(DestroyRef).onDestroy(() => {
      this.isDestroyed = true;
      sizes.disconnect();
      this.changes.disconnect();
    });
  }

  private cut(): void {
    this.width = this.host.clientWidth;
    if (this.isDestroyed || !this.width) return;
    if (this.changes.takeRecords().length) this.whole = undefined;
    const whole = (this.whole ??= [...this.host.childNodes].map(node => node.cloneNode(true)));
    const showWhole = () => this.host.replaceChildren(...whole.map(node => node.cloneNode(true)));
    showWhole();
    // Heights are compared in whole pixels, so the line height must be a whole number.
    const lineHeight = Math.round(getLineHeight(this.host));
    this.host.style.lineHeight = `${lineHeight}px`;
    const lines = this.plaTruncateLines();
    let wasCut = false;
    try {
      if (getContentHeight(this.host) > lines * lineHeight) truncate(this.host, lines);
      wasCut = this.host.textContent !== whole.map(node => node.textContent).join('');
    } catch {
      // Nothing but a line break or a picture was left.
      showWhole();
    }
    this.changes.takeRecords();
    this.hasTruncated.emit(wasCut);
  }
}
