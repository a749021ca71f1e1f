/*
 * Frames a recipe with a header, a subtitle, a button for each action, projected content and cards
 * with its rules. The variant for forms builds title and subtitle from a control's name, puts
 * general rules before the given ones and leaves the drawing to the common frame, which hands the
 * rules on to the tips. Data only flows down through inputs; a click runs the function that the
 * caller has stored under the button's label.
 */
import { Component, computed, input } from '@angular/core';
import { ZuvCard, ZuvGrid, ZuvGridContainer, ZuvIcon } from '@bindings/generated/elements';
import { IonButton } from '@ionic/angular/ion-button';
import { PlaSharedModule } from '@tovira/ui';

/** What each button does, by its label. */
export type RecipeActions = Record<string, () => unknown>;

/**
 * Draws two columns of cards, one card for each tip, with the column's heading and icon repeated
 * on each. An empty list leaves its column in the grid, without cards.
 */
@Component({
  selector: 'pla-pro-tips',
  imports: [ZuvCard, ZuvGrid, ZuvGridContainer, ZuvIcon],
  template: `
    <zuv-grid-container>
      <zuv-grid>
        @for (column of columns(); track column.heading) {
          <div class="zuv-col-sm-4 zuv-col-md-4 zuv-col-lg-6">
            @for (tip of column.tips; track $index) {
              <zuv-card nonActionable padding="s">
                <h2><zuv-icon [name]="column.icon" />{{ column.heading }}</h2>
                <p>{{ tip }}</p>
              </zuv-card>
            }
          </div>
        }
      </zuv-grid>
    </zuv-grid-container>
  `,
  styles: `
    zuv-card + zuv-card {
      margin-top: var(--pla-gap);
    }
    h2 {
      display: flex;
      align-items: center;
      gap: var(--zuv_ref_spacing_08);
      margin: 0;
      font-size: 1rem;
      font-weight: 600;
    }
    p {
      margin: var(--zuv_ref_spacing_08) 0 0;
    }
  `,
})
export class ProTipsComponent {
  readonly DOs = input<readonly string[]>([]);
  readonly DONTs = input<readonly string[]>([]);

  /**
   * The heading is also the track key, so the headings must differ.
   */
  protected readonly columns = computed(() => [
    { heading: 'DO', icon: 'checkmark', tips: this.DOs() },
    { heading: "DON'T", icon: 'warning', tips: this.DONTs() },
  ]);
}

/** The frame of a recipe: what it is about, the buttons that try it, and its rules. */
@Component({
  selector: 'pla-playground-hub',
  imports: [IonButton, PlaSharedModule, ProTipsComponent],
  host: { class: 'ion-page', '[attr.title]': 'null' },
  template: `
    <ion-header><pla-app-bar defaultHref="/playground/recipes" [pageTitle]="title()" /></ion-header>
    <ion-content>
      <pla-hub-legacy>
        <pla-hub-primary>
          <p>{{ subtitle() }}</p>
          @for (label of labels(); track label) {
            <ion-button color="light" (click)="actions()[label]()">{{ label }}</ion-button>
          }
        </pla-hub-primary>
        <pla-hub-secondary>
          <ng-content />
          <pla-pro-tips [DOs]="DOs()" [DONTs]="DONTs()" />
        </pla-hub-secondary>
      </pla-hub-legacy>
    </ion-content>
  `,
  styles: 'ion-button { --border-radius: var(--zuv_ref_radius_full); letter-spacing: normal; text-transform: none; }',
})
export class PlaygroundHubComponent {
  /**
   * A title written as plain text in the tag would also stay on the element as an attribute, which
   * browsers show as a tooltip. The host binding to `null` removes it.
   */
  readonly title = input('');
  readonly subtitle = input('');
  readonly DOs = input<readonly string[]>([]);
  readonly DONTs = input<readonly string[]>([]);
  /**
   * The key is both the button's text and the way to its function, which is looked up at the click
   * and called without arguments.
   */
  readonly actions = input<RecipeActions>({});

  /**
   * Sorted, so the order in which a recipe lists its actions doesn't matter: "Open" and "Close"
   * appear as "Close", "Open". Capitals come before small letters.
   */
  protected readonly labels = computed(() => Object.keys(this.actions()).sort());
}

/**
 * With the control name "Radio", the title becomes "Radio Form".
 */
@Component({
  selector: 'pla-form-playground-hub',
  imports: [PlaygroundHubComponent],
  template: `
    <pla-playground-hub
      [title]="controlName() + ' Form'"
      [subtitle]="'Demonstrating various ' + controlName() + ' usages with examples'"
      [DOs]="defaultDOs.concat(DOs())"
      [DONTs]="defaultDONTs.concat(DONTs())"
      [actions]="actions()" />
  `,
})
export class FormPlaygroundHubComponent {
  readonly controlName = input('');
  readonly DOs = input<readonly string[]>([]);
  readonly DONTs = input<readonly string[]>([]);
  readonly actions = input<RecipeActions>({});

  /**
   * `concat` returns a new array, so these stay unchanged and come first.
   */
  protected readonly defaultDOs = [
    'Show a spinner when the user submits a form.',
    'Close the form when submission is successful and display a success snackbar.',
    'Display an error dialog to the user when submission fails',
  ];
  protected readonly defaultDONTs = ['Dont close the form until the form submits successfully'];
}
