import { Component, inject, input } from '@angular/core';
import { OpenUrlWindowService } from '@tovira/core/links/open-url-window.service';
import { SanitizeHtmlPipe } from '@tovira/ui';

/** A task's HTML; its links open outside the app. */
@Component({
  selector: 'pla-task-description',
  imports: [SanitizeHtmlPipe],
  template: '<div [innerHTML]="description() | plaSanitizeHtml"></div>',
  host: { '(click)': 'descriptionElementClicked($event)' },
  styles: ':host { display: flow-root; padding-inline: var(--pla-gap); line-height: 1.5; overflow-wrap: anywhere; }',
})
export class TaskDescriptionComponent {
  private readonly windows = inject(OpenUrlWindowService);

  readonly description = input.required<string>();

  protected descriptionElementClicked(event: Event): void {
    const link = (event.target as Element).closest<HTMLAnchorElement>('a[href]');
    if (!link) return;
    event.preventDefault();
    this.windows.openInSystemBrowser(link.href);
  }
}
