/*
 * Shows one item's title and its description as sanitized HTML, or a translated message if the
 * description is empty; `TalentDialogsService.showDescription` opens it.
 */
import { Component, Input } from '@angular/core';
import { PlaForms, PlaSharedModule, SanitizeHtmlPipe } from '@tovira/ui';
import { WITHOUT_PICTURES } from '@tovira/ui/formats/sanitize-html';
import type { TalentItem } from '../talent-api';

/** The whole description of a goal or competency. */
@Component({
  selector: 'pla-talent-description-modal',
  imports: [PlaSharedModule, PlaForms, SanitizeHtmlPipe],
  template: `
    <pla-form hideSubmitButton [title]="'mobile.talent.description' | translate" [displayFormActions]="false">
      <h2>{{ item.title }}</h2>
      @if (item.description) {
        <div class="text" [innerHTML]="item.description | plaSanitizeHtml: WITHOUT_PICTURES"></div>
      } @else {
        <p class="quiet">{{ 'mobile.talent.noDescription' | translate }}</p>
      }
    </pla-form>
  `,
  styleUrl: './talent.css',
})
export class DescriptionModal {
  /**
   * The template can only reach members of the class, so the imported constant is repeated here.
   */
  protected readonly WITHOUT_PICTURES = WITHOUT_PICTURES;

  /**
   * The name has to match the `item` key that `showDescription` passes.
   */
  @Input({ required: true }) item!: Pick<TalentItem, 'title' | 'description'>;
}
