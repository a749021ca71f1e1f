/*
 * Shows one message at a time, which `BannerService.show` hands over by assigning `data` on the
 * banner that registered last. The setter stores it in `shown`, from which the mode, the lines and
 * the choice between paragraph and list are computed. The banner registers when it is constructed
 * and again when Ionic reports that its page was entered. A dismissal fades the host out and then
 * empties `shown`, and new data arriving meanwhile cancels that fade.
 */
import { Component, ElementRef, Injector, Input, afterNextRender, computed, inject, signal } from '@angular/core';
import { ZuvBanner, ZuvButton } from '@bindings/generated/elements';
import { TranslatePipe, TranslationService } from '@frame/language';
import { BannerService, type Banner, type BannerData } from './banner.service';

/**
 * `name` is what `BannerData.mode` is compared with, and `type` is what `zuv-banner` expects. They
 * differ only for errors: "error" becomes "important".
 */
const MODES = {
  ERROR: { name: 'error', type: 'important' },
  WARNING: { name: 'warning', type: 'warning' },
  INFO: { name: 'info', type: 'info' },
  SUCCESS: { name: 'success', type: 'success' },
};

/** Errors and warnings at the top of a page or form. */
@Component({
  selector: 'pla-banner',
  imports: [TranslatePipe, ZuvBanner, ZuvButton],
  host: { '(document:ionViewDidEnter)': 'registerWithPage($event)' },
  template: `
    @if (shown(); as data) {
      <zuv-banner inline noMaxWidth [type]="mode().type">
        @if (isList()) {
          <p>There are multiple {{ mode() === modes.ERROR ? 'errors:' : 'warnings:' }}</p>
          <ul>
            @for (line of showMore() ? lines() : lines().slice(0, 1); track $index) {
              <li>{{ line }}</li>
            }
          </ul>
        } @else {
          <p>{{ lines()[0] }}</p>
        }
        <div class="actions">
          @if (isList()) {
            <zuv-button emphasis="low" noMinWidth (zuvMenuTrigger)="toggleShowMore()">
              {{ (showMore() ? 'pellora.ShowLess' : 'pellora.ShowMore') | translate }}
            </zuv-button>
          }
          @for (action of data.actions; track $index) {
            <zuv-button emphasis="low" noMinWidth (zuvMenuTrigger)="actionClicked(action.action)">
              {{ action.label | translate }}
            </zuv-button>
          }
          @if (data.showFixIt) {
            <zuv-button emphasis="low" noMinWidth (zuvMenuTrigger)="bannerService.fixItEmittedClicked()">
              {{ 'mobile.common.fixIt' | translate }}
            </zuv-button>
          }
        </div>
      </zuv-banner>
    }
  `,
  styles: `
    :host {
      display: block;
      scroll-margin: 1rem;
    }

    zuv-banner {
      margin-bottom: var(--zuv_ref_spacing_16);
    }

    p,
    ul {
      margin: 0;
      overflow-wrap: anywhere;
    }

    ul {
      padding-inline-start: 1.25rem;
    }

    .actions {
      display: flex;
      flex-wrap: wrap;
      margin-inline-start: -0.75rem;
    }
  `,
})
export class BannerComponent implements Banner {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);
  private readonly translation = inject(TranslationService);
  protected readonly bannerService = inject(BannerService);
  /**
   * The last fade, kept so that new data or a second dismissal can cancel it.
   */
  private closing?: Animation;

  protected readonly shown = signal<BannerData | null>(null);
  readonly modes = MODES;
  /**
   * A missing or unknown mode counts as a warning. The result is one of the objects in `MODES`
   * itself, so the template can compare it with `===`.
   */
  readonly mode = computed(() => Object.values(MODES).find(({ name }) => name === this.shown()?.mode) ?? MODES.WARNING);
  readonly showMore = signal(false);

  /**
   * The first of the `messages` and the first of the `messageTranslations`, followed by the other `messages` and the
   * other `messageTranslations`.
   */
  protected readonly lines = computed(() => {
    const { messages, messageTranslations } = this.shown() ?? {};
    // An object's `message` is used only if `text` is null or undefined; an empty `text` stays
    // empty.
    const ready = (messages ?? []).map(entry =>
      typeof entry === 'string' ? entry : (entry.text ?? entry.message ?? ''),
    );
    const translated = (messageTranslations ?? []).map(({ id, parameters }) =>
      this.translation.shownText(id, parameters ?? {}),
    );
    // Messages A and B with translations X and Y give "A X", B, Y. Without any texts there is
    // still one empty line, so `lines()[0]` exists.
    return [[ready[0], translated[0]].filter(Boolean).join(' '), ...ready.slice(1), ...translated.slice(1)];
  });
  protected readonly isList = computed(() => this.lines().length > 1);

  constructor() {
    this.bannerService.register(this);
    afterNextRender(() => void this.loadElement());
  }

  /**
   * Replaces what is shown and collapses the list again. The banner scrolls into view unless
   * `scrollIntoView` is exactly false.
   */
  @Input()
  set data(data: BannerData | null | undefined) {
    // Comes first because the `onfinish` of a running fade would otherwise clear the new data.
    this.closing?.cancel();
    this.shown.set(data ?? null);
    this.showMore.set(false);
    if (!data || data.scrollIntoView === false) return;
    // A setter can run outside an injection context, so `afterNextRender` needs the injector
    // passed to it.
    afterNextRender(() => void this.bringIntoView(), { injector: this.injector });
  }

  get data(): BannerData | null {
    return this.shown();
  }

  /**
   * Clears at once if nothing is shown or the browser lacks `animate`; otherwise the data goes
   * when the fade of 150 ms ends.
   */
  dismiss(): void {
    this.closing?.cancel();
    if (!this.shown() || !this.host.animate) return this.dismissImmediately();
    // The animation has no fill mode, so the host's own opacity applies again afterwards and the
    // next message is visible.
    this.closing = this.host.animate({ opacity: 0 }, 150);
    this.closing.onfinish = () => this.dismissImmediately();
  }

  dismissImmediately(): void {
    this.shown.set(null);
  }

  /** The first error may be that the network is gone, and then the element's code couldn't be loaded any more. */
  private async loadElement(): Promise<void> {
    const banner = this.host.ownerDocument.createElement('zuv-banner');
    banner.type = 'important';
    banner.style.display = 'none';
    this.host.append(banner);
    // Where the element has no `componentOnReady`, this waits for nothing and the hidden banner is
    // removed right away.
    await banner.componentOnReady?.();
    banner.remove();
  }

  /**
   * Waits until the element has rendered. Before that it has no height, and the browser's scroll anchoring would keep
   * it out of view.
   */
  private async bringIntoView(): Promise<void> {
    // The data may have been cleared since the render was scheduled, in which case there is no
    // element to wait for.
    await this.host.querySelector('zuv-banner')?.componentOnReady?.();
    // With `nearest`, a banner that is already in view doesn't move the page.
    this.host.scrollIntoView?.({ block: 'nearest' });
  }

  toggleShowMore(): void {
    this.showMore.update(showMore => !showMore);
  }

  actionClicked(action: () => unknown): void {
    action();
  }

  /** Registers again when the user comes back to the page, which Ionic has kept alive. */
  protected registerWithPage({ target }: Event): void {
    // The event reaches the document from other pages too. Without this check, a banner on a page
    // in the background would take over the messages.
    if ((target as Node).contains(this.host)) this.bannerService.register(this);
  }
}
