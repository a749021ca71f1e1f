/*
 * Provides two collapsible panels, one with a plain heading and one as a list row with icon and
 * caption. In both, a click flips the `isExpanded` model, from which `state` is computed; the two
 * directives in the templates turn that state into the arrow's rotation and the body's `expanded`
 * class. The content is projected once and stays in the DOM while collapsed, so its components
 * keep their state.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, booleanAttribute, computed, inject, input, model } from '@angular/core';
import { ZuvIcon } from '@bindings/generated/elements';
import { DeviceDetailsService } from '@frame/device';
import { TranslatePipe } from '@frame/language';
import { BodyExpansionDirective, IndicatorRotateDirective } from './expansion.directive';

/**
 * Shared by the panels of the whole app. Each new panel takes a number, even if `idTitle` is
 * bound, so gaps are normal: the first gets `expansion-trigger-0` and `expansion-content-0`.
 */
let panelCount = 0;

/** A heading that expands and collapses the content below it. */
@Component({
  selector: 'pla-expansion-panel',
  imports: [BodyExpansionDirective, IndicatorRotateDirective, TranslatePipe, ZuvIcon],
  template: `
    <h3 [attr.aria-label]="title()">
      <button
        type="button"
        data-never-locked
        [id]="'expansion-trigger-' + idTitle()"
        [attr.aria-expanded]="isExpanded()"
        [attr.aria-controls]="'expansion-content-' + idTitle()"
        [attr.aria-label]="ariaLabelKey() | translate: { title: title() }"
        (click)="toggleExpand()">
        <span>{{ title() }}</span>
        <zuv-icon name="expand-more" [indicatorRotate]="state()" />
      </button>
    </h3>
    <div
      role="region"
      [id]="'expansion-content-' + idTitle()"
      [attr.aria-labelledby]="'expansion-trigger-' + idTitle()"
      [bodyExpansion]="state()">
      <div>
        <div class="lined"><ng-content /></div>
      </div>
    </div>
  `,
  styleUrl: './expansion-panel.css',
  host: { class: 'pla-expansion-panel', '[attr.title]': 'null' },
})
export class ExpansionPanelComponent {
  /**
   * Read once on creation, as the device doesn't change while the panel exists.
   */
  private readonly isIOS = inject(DeviceDetailsService).isIOS();

  readonly title = input('');
  /** Makes the ids of its elements unique. */
  readonly idTitle = input(String(panelCount++));
  /**
   * A model, so a parent can both set it and, with a two-way binding, follow the user's clicks.
   */
  readonly isExpanded = model(false);

  protected readonly state = computed(() => (this.isExpanded() ? 'expanded' : 'collapsed'));
  // VoiceOver on the iPhone doesn't read `aria-expanded`.
  protected readonly ariaLabelKey = computed(() => {
    // Elsewhere the label is the same in both states: `aria-expanded` already tells the state, and
    // a label with it would announce it twice.
    if (!this.isIOS) return 'mobile.common.expansion.heading';
    return this.isExpanded() ? 'mobile.common.expansion.expanded' : 'mobile.common.expansion.collapsed';
  });

  toggleExpand(): void {
    this.isExpanded.update(isExpanded => !isExpanded);
  }
}

/** A list row that expands to show more. */
@Component({
  selector: 'pla-list-item-expansion-panel',
  imports: [BodyExpansionDirective, IndicatorRotateDirective, NgTemplateOutlet, ZuvIcon],
  template: `
    @if (largeTitle()) {
      <h1><ng-container *ngTemplateOutlet="row" /></h1>
    } @else {
      <h2><ng-container *ngTemplateOutlet="row" /></h2>
    }
    <ng-template #row>
      <button type="button" [attr.aria-expanded]="isExpanded()" (click)="isExpanded.set(!isExpanded())">
        @if (showIcon()) {
          <zuv-icon [name]="icon()" />
        }
        <span>
          {{ title() }}
          <small>{{ caption() }}</small>
        </span>
        <zuv-icon name="expand-more" [indicatorRotate]="state()" />
      </button>
    </ng-template>
    <div [bodyExpansion]="state()">
      <div>
        <div [class.lined]="lines() !== 'none'"><ng-content /></div>
      </div>
    </div>
  `,
  styleUrl: './expansion-panel.css',
  host: { '[attr.title]': 'null' },
})
export class ListItemExpansionPanelComponent {
  readonly title = input<string | null>();
  readonly caption = input<string | null>();
  /**
   * Chooses `h1` over `h2` around the same row template. Changing it later renders a new button,
   * so a focus on the old one is lost.
   */
  readonly largeTitle = input(false, { transform: booleanAttribute });
  readonly showIcon = input(false, { transform: booleanAttribute });
  readonly icon = input<string>();
  /**
   * Any value other than `none` gives the content the class `lined`.
   */
  readonly lines = input('full');
  readonly isExpanded = model(false);

  protected readonly state = computed(() => (this.isExpanded() ? 'expanded' : 'collapsed'));
}
