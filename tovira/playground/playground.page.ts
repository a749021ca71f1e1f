/*
 * Draws the start page of the playground: one card for each entry of playgrounds, leading to that
 * entry's page. The template builds everything about a card from its entry, including the
 * automation ids, the picture and the target. Click, Enter and Space all call goToPage, which
 * hands the page id to the navigation service. A further card therefore needs only a further
 * entry.
 */
import { Component, inject } from '@angular/core';
import { ZuvCard, ZuvCardHeader, ZuvGrid, ZuvGridContainer } from '@bindings/generated/elements';
import { NavigationDataService, type PageId } from '@frame/navigation';
import { PlaSharedModule } from '@tovira/ui';

/**
 * Ends up in an inline style, so the browser resolves this relative path against the document's
 * base URL and not against a stylesheet.
 */
const ICONS = './assets/images/home-icons';

/**
 * The card is a custom element with the role of a button, so the key handlers supply what a native
 * button would do by itself. Space also needs preventDefault, or the browser would scroll the
 * content as well.
 */
@Component({
  selector: 'pla-playground-page',
  imports: [PlaSharedModule, ZuvCard, ZuvCardHeader, ZuvGrid, ZuvGridContainer],
  host: { class: 'no-auth-page' },
  template: `
    <ion-header><pla-app-bar defaultHref="/home" pageTitle="Playground" /></ion-header>
    <ion-content>
      <pla-hub-legacy>
        <pla-hub-primary>
          <h2>Welcome to the Playground</h2>
          <p>This is where we showcase all the latest and greatest stuff we've been working on!</p>
        </pla-hub-primary>
        <pla-hub-secondary>
          <zuv-grid-container>
            <zuv-grid>
              @for (playground of playgrounds; track playground.page) {
                <zuv-card
                  class="zuv-col-sm-4 zuv-col-md-8 zuv-col-lg-12"
                  role="button"
                  [attr.data-automation]="'card-' + playground.page"
                  [style.background-image]="'url(' + playground.image + ')'"
                  (click)="goToPage(playground.page)"
                  (keydown.enter)="goToPage(playground.page)"
                  (keydown.space)="goToPage(playground.page); $event.preventDefault()">
                  <zuv-card-header
                    [attr.data-automation]="'card-header-' + playground.page"
                    [cardTitle]="playground.title"
                    [subtitle]="playground.subtitle" />
                </zuv-card>
              }
            </zuv-grid>
          </zuv-grid-container>
        </pla-hub-secondary>
      </pla-hub-legacy>
    </ion-content>
  `,
  styles: `
    zuv-card {
      min-height: 7rem;
      background-position: right var(--zuv_ref_spacing_24) center;
      background-repeat: no-repeat;
      background-size: 4rem;
      cursor: pointer;
    }
  `,
})
export class PlaygroundPage {
  private readonly navigation = inject(NavigationDataService);

  /**
   * The page id is also the track key of the loop and part of the automation ids, so it must be
   * unique here. Typing it as PageId makes a misspelled page fail to compile.
   */
  readonly playgrounds: { title: string; subtitle?: string; page: PageId; image: string }[] = [
    { title: 'Components', page: 'ComponentsPlaygroundPage', image: `${ICONS}/benefits-lg.svg` },
    { title: 'Features & Services', page: 'FeaturesPlaygroundPage', image: `${ICONS}/settings-lg.svg` },
    { title: 'Recipes', subtitle: 'Under Construction', page: 'RecipesPlaygroundPage', image: `${ICONS}/notes-lg.svg` },
  ];

  goToPage(page: PageId): void {
    this.navigation.forward(page);
  }
}
