/*
 * Draws the text of a category for the pages that show one. The name appears only on request, as a
 * page may already have it in its title, and an empty description leaves out its paragraph.
 */
import { Component, booleanAttribute, computed, inject, input } from '@angular/core';
import { HrsdTextsService } from '../hrsd-texts.service';
import type { Category } from '../knowledge-base-api';

/** A category's name and description. */
@Component({
  selector: 'hrsd-category-display',
  template: `
    @if (showCategoryTitle()) {
      <p class="zuv-line-primary">{{ helperService.getCategoryName(category()) }}</p>
    }
    @if (helperService.getCategoryDescription(category()); as description) {
      <p class="description" [id]="descriptionId()">{{ description }}</p>
    }
  `,
  styles: `
    p {
      margin: 0;
    }

    .description {
      color: var(--pla-quiet);
      font-size: 0.875rem;
      line-height: 1.125rem;
    }
  `,
})
export class HrsdCategoryDisplayComponent {
  protected readonly helperService = inject(HrsdTextsService);

  readonly category = input.required<Category>();
  readonly categoryIndex = input<string>();
  /**
   * The transform lets the bare attribute count as true, so `showCategoryTitle` needs no binding
   * in a template.
   */
  readonly showCategoryTitle = input(false, { transform: booleanAttribute });

  /**
   * Keeps ids distinct when several categories are on one page: index '0' gives
   * "hrsd-category-description-id-0", and no index gives no suffix. The index must be a string,
   * because filter(Boolean) would drop the number 0.
   */
  protected readonly descriptionId = computed(() =>
    ['hrsd-category-description-id', this.categoryIndex()].filter(Boolean).join('-'),
  );
}
