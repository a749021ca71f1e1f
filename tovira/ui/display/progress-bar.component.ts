import { Component, effect, input, signal } from '@angular/core';

/** A progress bar. Give it an `aria-label`, or `aria-hidden` if the number is shown next to it. */
@Component({
  selector: 'pla-progress-bar',
  host: { role: 'progressbar', '[attr.aria-valuenow]': 'scaledMaxPercentage()' },
  template: '<div [style.transform]="getScaleXString()"></div>',
  styles: `
    :host {
      display: block;
      height: 0.5rem;
      border-radius: var(--zuv_ref_radius_full);
      background: var(--pla-tint);
      overflow: hidden;
    }

    div {
      height: 100%;
      background: var(--ion-color-primary);
      transform-origin: left;
      transition: transform var(--pla-ease);
    }

    div:dir(rtl) {
      transform-origin: right;
    }
  `,
})
export class ProgressBarComponent {
  readonly percentComplete = input<number | null>();
  readonly scaledMaxPercentage = signal(0);

  constructor() {
    effect(onCleanup => {
      const percent = this.percentComplete() || 0;
      if (percent < 0) return;
      // Set after the first render, so that the bar's growth is animated.
      const timer = setTimeout(() => this.scaledMaxPercentage.set(Math.min(percent, 100)));
      onCleanup(() => clearTimeout(timer));
    });
  }

  getScaleXString(): string {
    return `scaleX(${this.scaledMaxPercentage() / 100})`;
  }
}
