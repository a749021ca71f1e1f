/*
 * Renders a task's HTML as markup, passing it through plaSanitizeHtml before it is bound to
 * innerHTML.
 */
import { Component, input } from '@angular/core';
import { SanitizeHtmlPipe } from '@tovira/ui';

/** A task's HTML. */
@Component({
  selector: 'pla-task-description',
  imports: [SanitizeHtmlPipe],
  template: '<div [innerHTML]="description() | plaSanitizeHtml"></div>',
  styles: ':host { display: flow-root; padding-inline: var(--pla-gap); line-height: 1.5; overflow-wrap: anywhere; }',
})
export class TaskDescriptionComponent {
  /**
   * Required, so callers pass an empty string when there is no text.
   */
  readonly description = input.required<string>();
}
