/*
 * The content of the search modal: it passes the user's text to the configured search and shows
 * what that search emits. Text goes in through the config's onSearch, and results, loading state
 * and errors come back through separate observables. A selected result isn't handled here but
 * leaves with the dismissal, for the service that opened the modal.
 */
import { AsyncPipe } from '@angular/common';
import { Component, ElementRef, Input, inject, signal, viewChild } from '@angular/core';
import { ZuvIcon, ZuvListItem } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { defer } from 'rxjs';
import { HighlightPipe } from '../highlight/highlight.pipe';
import { SectionHeadingComponent } from '../layout/section.component';
import { InStepsDirective } from '../list/draw-in-steps';
import { InfiniteListComponent } from '../list/infinite-list.component';
import { ListPlaceholderComponent } from '../list/list-placeholder.component';
import { LocalizedStringPipe } from '../localized-string/localized-string.pipe';
import { SearchBarComponent } from './search-bar.component';
import type { SearchModalConfig, SearchModalHit } from './search-modal-config';

@Component({
  selector: 'pla-search-modal',
  imports: [
    AsyncPipe,
    HighlightPipe,
    InStepsDirective,
    InfiniteListComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonTitle,
    IonToolbar,
    ListPlaceholderComponent,
    LocalizedStringPipe,
    SearchBarComponent,
    SectionHeadingComponent,
    TranslatePipe,
    ZuvIcon,
    ZuvListItem,
  ],
  templateUrl: './search-modal.component.html',
  styles: `
    ion-content {
      --background: var(--zuv_sys_color_surface_lightDarker);
    }
  `,
})
export class SearchModalComponent {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly searchBar = viewChild.required(SearchBarComponent);

  /**
   * Set by the modal controller through componentProps, so it is still undefined while the fields
   * below are initialised.
   */
  @Input({ required: true }) config!: SearchModalConfig;

  protected readonly query = signal('');
  /**
   * Each defer reads the config only on subscription, when the input has been set. Reading it
   * directly here would throw.
   */
  protected readonly items$ = defer(() => this.config.searchResults.items());
  protected readonly loading$ = defer(() => this.config.searchResults.loading());
  protected readonly hasMore$ = defer(() => this.config.searchResults.hasMore());
  protected readonly error$ = defer(() => this.config.searchResults.error());

  /**
   * Ionic calls this when the opening transition has ended and the field can take the focus.
   */
  ionViewDidEnter(): void {
    void this.searchBar().setFocus();
  }

  protected search(text: string): void {
    // " anna " is searched as "anna". Text of spaces only becomes empty: it resets the query but
    // starts no search.
    this.query.set(text.trim());
    if (this.query()) this.config.onSearch(this.query());
  }

  protected close(hit?: SearchModalHit): void {
    // The hit becomes the data of onDidDismiss. Without one, the data is undefined and
    // SearchModalService doesn't call onSelect.
    void this.host.closest('ion-modal')?.dismiss(hit);
  }
}
