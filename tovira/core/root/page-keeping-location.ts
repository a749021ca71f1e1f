import { HashLocationStrategy, type LocationChangeEvent, type LocationChangeListener } from '@angular/common';
import { Injectable, inject } from '@angular/core';
import { closeTopOverlay, isFormInUse, mayLeavePage, openOverlays } from '@bindings/open-overlays';
import { pageWindow, runningInLumeno } from '@frame/contracts';

/**
 * In a plain browser, the Back button works like the back key on a phone: it closes the top overlay first, and asks
 * before a form is lost. A URL that the user enters opens once all overlays have closed. A page that has gone on in a
 * frame goes back there first.
 *
 * A page can't prevent history navigation, so this strategy reverses it before the router and the page stack notice.
 * For that, it numbers the app's history entries.
 *
 * On the app's first page, Back would leave for another site, often the identity server, and everything in the overlay
 * would be lost. So the first page gets a second history entry as soon as an overlay opens or a form is used.
 */
@Injectable()
export class PageKeepingLocationStrategy extends HashLocationStrategy {
  private readonly page = inject(pageWindow);
  private readonly history = this.page.history;
  private readonly runningInLumeno = inject(runningInLumeno);
  private readonly embedding = /\?appBar=\w+/.exec(this.page.location.search)?.[0] ?? '';
  /** The number of the history entry that the router shows. */
  private shown = numberOf(this.getState()) ?? 0;
  private place = placeOf(this.getState());
  /** Whether the next `popstate` event comes from the app's own navigation, not from the user. */
  private isOwnStep = false;
  /** The user's navigation that is being reversed. */
  private undone?: { steps: number; newAddress?: string };

  /**
   * The router's addresses are relative to the page's `<base>`, and would drop the query with which another web application
   * embeds the app.
   */
  override prepareExternalUrl(internal: string): string {
    return this.embedding + super.prepareExternalUrl(internal);
  }

  override pushState(state: unknown, title: string, url: string, queryParams: string): void {
    this.isOwnStep = false;
    // Browsers skip entries that were added without a user interaction.
    this.place = this.page.navigator.userActivation.hasBeenActive ? undefined : 'first';
    super.pushState({ ...(state as object), entry: ++this.shown, place: this.place }, title, url, queryParams);
  }

  override replaceState(state: unknown, title: string, url: string, queryParams: string): void {
    super.replaceState({ ...(state as object), entry: this.shown, place: this.place }, title, url, queryParams);
  }

  override back(): void {
    this.isOwnStep = true;
    super.back();
  }

  override forward(): void {
    this.isOwnStep = true;
    super.forward();
  }

  override historyGo(steps?: number): void {
    this.isOwnStep = true;
    super.historyGo(steps);
  }

  override onPopState(changePage: LocationChangeListener): void {
    if (!this.runningInLumeno) {
      this.page.document.addEventListener('zuvOverlayOpened', () => this.giveFirstPageTwoEntries());
      this.numberEntry();
    }
    super.onPopState(event => {
      if (event.type === 'popstate' && !this.runningInLumeno && this.undoes(event)) {
        // The overlays listen to this event, too, and would all close.
        (event as PopStateEvent).stopImmediatePropagation();
      } else {
        changePage(event);
      }
    });
  }

  /** The back button of the open page, if the user has gone on in its frame. */
  private backButtonOfFrame(): Element | null {
    return this.page.document.querySelector(`${FRAME_WITH_STEPS} zuv-nav-header`);
  }

  private giveFirstPageTwoEntries(): void {
    if (this.place !== 'first' || !this.page.navigator.userActivation.hasBeenActive) return;
    this.place = 'second';
    this.history.pushState({ ...(this.history.state as object), entry: ++this.shown, place: this.place }, '');
  }

  /** The router numbers an entry only once its page has opened. By then, the user may have gone on. */
  private numberEntry(): void {
    this.history.replaceState({ ...(this.history.state as object), entry: this.shown, place: this.place }, '');
  }

  /**
   * Reverses the user's navigation if something is open. Once the browser is back at the page, this closes the top
   * overlay or, if there is only a form, asks the user and then repeats the navigation.
   */
  private undoes({ state }: LocationChangeEvent): boolean {
    // An entry without a number is new: the user has entered a URL.
    const number = numberOf(state);
    const arrivedAt = number ?? this.shown + 1;
    if (!this.undone) {
      const goesBack = arrivedAt < this.shown;
      const isRefused =
        !this.isOwnStep && (openOverlays().length > 0 || isFormInUse() || (goesBack && !!this.backButtonOfFrame()));
      this.isOwnStep = false;
      if (!isRefused) {
        // The user only went back to the first entry of the same page.
        const leavesApp = this.place === 'second' && arrivedAt < this.shown;
        this.shown = arrivedAt;
        this.place = number === undefined ? undefined : placeOf(state);
        if (number === undefined) this.numberEntry();
        if (leavesApp) this.history.go(-1 - arrivedAt);
        return leavesApp;
      }
      this.undone = { steps: arrivedAt - this.shown };
    }
    if (number === undefined) this.undone.newAddress = this.page.location.hash;
    if (arrivedAt !== this.shown) {
      this.history.go(this.shown - arrivedAt);
      return true;
    }
    const { newAddress, steps } = this.undone;
    this.undone = undefined;
    // Not earlier, because closing an overlay may open another page.
    if (newAddress === undefined && closeTopOverlay()) return true;
    const backButton = steps < 0 && !isFormInUse() && this.backButtonOfFrame();
    if (backButton) backButton.dispatchEvent(new CustomEvent('zuvNavBackButtonSelected'));
    else void mayLeavePage().then(mayLeave => mayLeave && this.repeat(steps, newAddress));
    return true;
  }

  private repeat(steps: number, newAddress?: string): void {
    if (newAddress === undefined) return this.historyGo(steps);
    // Closing an overlay may have opened another page, and so removed the entry. That page may even be the wanted one.
    this.isOwnStep = this.page.location.hash !== newAddress;
    this.page.location.hash = newAddress;
  }
}

const FRAME_WITH_STEPS = '.ion-page:not(.ion-page-hidden) wr2-page[data-frame-steps]';

interface EntryState {
  entry: number;
  /** From the first entry, Back leaves the app. The second entry shows the same page. */
  place?: 'first' | 'second';
}

const numberOf = (state: unknown) => (state as EntryState | null)?.entry;
const placeOf = (state: unknown) => (numberOf(state) === undefined ? 'first' : (state as EntryState).place);
