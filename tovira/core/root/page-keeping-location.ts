import { HashLocationStrategy, type LocationChangeEvent, type LocationChangeListener } from '@angular/common';
import { Injectable, inject } from '@angular/core';
import { closeAllOverlays, closeTopOverlay, openOverlays } from '@bindings/open-overlays';
import { pageWindow, runningInLumeno } from '@frame/contracts';

/**
 * In a plain browser its Back does what the phone's back key does: it closes what lies on top of the page. An address
 * that the user enters opens once everything there has closed.
 *
 * A page can't refuse the browser's step, so the strategy undoes it: the router and the page stack hear of neither
 * step. For that it numbers the app's entries in the history.
 *
 * From the app's first page the browser would go back to another site, often the identity server, and what lies on top
 * would be lost. So that page has two entries once something has opened there.
 */
@Injectable()
export class PageKeepingLocationStrategy extends HashLocationStrategy {
  private readonly page = inject(pageWindow);
  private readonly history = this.page.history;
  private readonly runningInLumeno = inject(runningInLumeno);
  /** The number of the entry that the router shows. */
  private shown = numberOf(this.getState()) ?? 0;
  private place = placeOf(this.getState());
  /** The step that comes next is the app's own, not the user's. */
  private isOwnStep = false;
  /** The user's step that is being undone. */
  private undone?: { isNewAddress: boolean };

  override pushState(state: unknown, title: string, url: string, queryParams: string): void {
    this.isOwnStep = false;
    // Browsers go back past an entry on which the user has done nothing.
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
    if (!this.runningInLumeno)
      this.page.document.addEventListener('zuvOverlayOpened', () => this.giveFirstPageTwoEntries());
    super.onPopState(event => {
      if (event.type === 'popstate' && !this.runningInLumeno && this.undoes(event)) {
        // The overlays listen, too, and would close with the top one.
        (event as PopStateEvent).stopImmediatePropagation();
      } else {
        changePage(event);
      }
    });
  }

  private giveFirstPageTwoEntries(): void {
    if (this.place !== 'first' || !this.page.navigator.userActivation.hasBeenActive) return;
    this.place = 'second';
    this.history.pushState({ ...(this.history.state as object), entry: ++this.shown, place: this.place }, '');
  }

  /** Undoes the user's step when something lies on top, and closes that once the browser is back at the page. */
  private undoes({ state }: LocationChangeEvent): boolean {
    // An entry without a number is new: the user has entered an address.
    const number = numberOf(state);
    const arrivedAt = number ?? this.shown + 1;
    if (!this.undone) {
      const isRefused = !this.isOwnStep && openOverlays().length > 0;
      this.isOwnStep = false;
      if (!isRefused) {
        // The step has only led to the same page's first entry.
        const leavesApp = this.place === 'second' && arrivedAt < this.shown;
        this.shown = arrivedAt;
        this.place = number === undefined ? undefined : placeOf(state);
        if (leavesApp) this.history.go(-1 - arrivedAt);
        return leavesApp;
      }
      this.undone = { isNewAddress: number === undefined };
    }
    if (arrivedAt !== this.shown) {
      this.history.go(this.shown - arrivedAt);
      return true;
    }
    const { isNewAddress } = this.undone;
    this.undone = undefined;
    // Only now: what closes may open another page.
    if (isNewAddress) void closeAllOverlays().then(haveClosed => haveClosed && this.forward());
    else closeTopOverlay();
    return true;
  }
}

interface EntryState {
  entry: number;
  /** From the first entry, the browser's Back leaves the app. The second shows the same page. */
  place?: 'first' | 'second';
}

const numberOf = (state: unknown) => (state as EntryState | null)?.entry;
const placeOf = (state: unknown) => (numberOf(state) === undefined ? 'first' : (state as EntryState).place);
