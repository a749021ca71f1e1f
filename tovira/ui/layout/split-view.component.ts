import { Component, booleanAttribute, inject, input } from '@angular/core';
import { outputFromObservable, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { combineLatest, distinctUntilChanged, map } from 'rxjs';
import { ResponsiveService } from '../responsive/responsive.service';

/**
 * Shows the content and, on wide screens and tablets, the element with `slot="second"` next to it. On other screens,
 * only the content is visible.
 */
@Component({
  selector: 'pla-split-view',
  host: { '[class.split]': 'isSplit()' },
  template: `
    <div><ng-content /></div>
    <div class="second" [hidden]="!isSplit()"><ng-content select="[slot=second]" /></div>
  `,
  styles: `
    :host {
      display: grid;
      flex: 1;
      height: 100%;
      min-height: 0;
    }

    :host(.split) {
      grid-template-columns: 2fr 3fr;
    }

    div {
      position: relative;
      overflow: auto;
    }

    .second {
      border-inline-start: var(--pla-line);
    }
  `,
})
export class SplitViewComponent {
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly shouldSplit$ = combineLatest([
    inject(ResponsiveService).isSplitViewSupported,
    toObservable(this.disabled),
  ]).pipe(
    map(([isSupported, isDisabled]) => isSupported && !isDisabled),
    distinctUntilChanged(),
  );
  /** Whether there is space for two panes. @public */
  readonly splitChanged = outputFromObservable(this.shouldSplit$);
  protected readonly isSplit = toSignal(this.shouldSplit$);
}
