/*
 * Supplies what the playgrounds have in common: the description of a sample, an index that lists
 * samples, an outlet that shows one, and a plain frame with a header. Clicking a row either opens
 * a page directly or goes to the playground's child page with the sample's `page` as a parameter.
 * There the outlet finds the sample again in the array it is given, so index and outlet need the
 * same samples.
 */
import { NgComponentOutlet } from '@angular/common';
import { Component, computed, inject, input, type Type } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { ZuvGrid, ZuvGridContainer, ZuvList } from '@bindings/generated/elements';
import { NavigationDataService, type PageId } from '@frame/navigation';
import { PlaSharedModule } from '@tovira/ui';

/** A page of one of the playgrounds. */
export interface Sample {
  /** The last segment of its address. */
  page: string;
  icon: string;
  title: string;
  description: string;
  /** The component that the playground's child page shows, or a page of its own. */
  shows: Type<unknown> | PageId;
}

/**
 * Used as `host` metadata, so the classes land on the component's own element; `ion-page` is what
 * Ionic lays out as a page.
 */
export const SAMPLE_HOST = { class: 'ion-page no-auth-page' };

/**
 * The ids are positions, from 0 for Arizona to 4 for Florida. A name inserted earlier shifts those
 * after it, and as 0 is a valid id, a choice must not be tested by truthiness.
 */
export const STATES = ['Arizona', 'Texas', 'Washington', 'New Jersey', 'Florida'].map((name, id) => ({ id, name }));

/** The first page of a playground: the list of its samples. */
@Component({
  selector: 'pla-sample-index',
  imports: [PlaSharedModule, ZuvGrid, ZuvGridContainer, ZuvList],
  host: { class: 'ion-page' },
  template: `
    <ion-header><pla-app-bar defaultHref="/playground" [pageTitle]="pageTitle()" /></ion-header>
    <ion-content>
      <pla-hub-legacy>
        <pla-hub-primary>
          <h2>{{ heading() }}</h2>
          <p><ng-content /></p>
        </pla-hub-primary>
        <pla-hub-secondary>
          <zuv-grid-container>
            <zuv-grid>
              <div class="zuv-col-sm-4 zuv-col-md-8 zuv-col-lg-12">
                <zuv-list class="pla-surface" noNegativeMargin>
                  @for (sample of samples(); track sample.page) {
                    <zuv-list-item [attr.data-automation]="'sample-' + sample.page" (zuvListItemClicked)="open(sample)">
                      <zuv-icon slot="left" size="l" [name]="sample.icon" />
                      <p class="zuv-line-primary">{{ sample.title }}</p>
                      <p class="zuv-line-tertiary">{{ sample.description }}</p>
                    </zuv-list-item>
                  }
                </zuv-list>
              </div>
            </zuv-grid>
          </zuv-grid-container>
        </pla-hub-secondary>
      </pla-hub-legacy>
    </ion-content>
  `,
  styles: 'zuv-list.pla-surface { margin: 0; }',
})
export class SampleIndexComponent {
  private readonly navigation = inject(NavigationDataService);

  readonly pageTitle = input.required<string>();
  readonly heading = input.required<string>();
  readonly samples = input.required<readonly Sample[]>();
  /**
   * Only used for samples that show a component; those with a page id don't need it.
   */
  readonly childPage = input.required<PageId>();

  /**
   * A string in `shows` is a page id and is opened as it is. Otherwise it is a component class,
   * which has no address of its own: the sample "chips" opens the child page with `{ page: 'chips'
   * }`.
   */
  protected open({ page, shows }: Sample): void {
    if (typeof shows === 'string') this.navigation.forward(shows);
    else this.navigation.forward(this.childPage(), { params: { page } });
  }
}

/** Shows the sample that the address names. */
@Component({
  selector: 'pla-sample-outlet',
  imports: [NgComponentOutlet, PlaSharedModule],
  host: { class: 'ion-page' },
  template: `
    @if (component(); as component) {
      <ng-container [ngComponentOutlet]="component" />
    } @else {
      <ion-header><pla-app-bar defaultHref="/playground" pageTitle="Playground" /></ion-header>
      <ion-content><pla-list-placeholder icon="search">There is no such sample.</pla-list-placeholder></ion-content>
    }
  `,
})
export class SampleOutletComponent {
  /**
   * Taken once, when the outlet is created. It is not a signal, so the lookup below runs again
   * only when `samples` changes.
   */
  private readonly params = inject(ActivatedRoute).snapshot.paramMap;

  readonly samples = input.required<readonly Sample[]>();

  /**
   * A class has the type "function", so a sample that names a page id gives `null`, just like an
   * unknown or absent parameter. In these cases the template shows the placeholder.
   */
  protected readonly component = computed(() => {
    const shows = this.samples().find(({ page }) => page === this.params.get('page'))?.shows;
    return typeof shows === 'function' ? shows : null;
  });
}

/** Header and column of a sample that needs no more. */
@Component({
  selector: 'pla-sample-frame',
  imports: [PlaSharedModule],
  host: { class: 'ion-page' },
  template: `
    <ion-header><pla-app-bar defaultHref="/playground" [pageTitle]="pageTitle()" /></ion-header>
    <ion-content>
      <pla-content-area><ng-content /></pla-content-area>
    </ion-content>
  `,
})
export class SampleFrameComponent {
  readonly pageTitle = input.required<string>();
}
