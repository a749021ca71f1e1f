import { Component, computed, inject, input } from '@angular/core';
import { TranslationService } from '@frame/language';
import { Store } from '@ngrx/store';
import { refusalOf } from '@tovira/ui/forms/refusal';
import { vaqEmployeeTimesheetsRefresh, VaqTimeHelperService } from '@tovira/time/vaq';
import { PlaSharedModule } from '@tovira/ui';

/** Shown instead of a timesheet that failed to load. */
@Component({
  selector: 'vaq-timesheet-load-failure',
  imports: [PlaSharedModule],
  template: `<pla-list-placeholder failed [showRetry]="!isForbidden()" (retry)="retry()">{{
    getNoConfigGroupMessage(errors())
  }}</pla-list-placeholder>`,
})
export class VaqLoadFailureComponent {
  private readonly store = inject(Store);
  private readonly vaqTimeHelperService = inject(VaqTimeHelperService);
  private readonly translation = inject(TranslationService);

  readonly errors = input<unknown>();
  /** For example, the employee is in somebody else's team. */
  protected readonly isForbidden = computed(() => (this.errors() as { status?: number } | null)?.status === 403);

  /** Only shown if the server said that there is no configuration, not after a lost connection. */
  protected getNoConfigGroupMessage(errors: unknown): string {
    return (
      this.vaqTimeHelperService.getErrorMessageTranslated(errors, 'ta') ??
      refusalOf(errors) ??
      this.translation.instant('vaq.ta.page.employee.timesheet.notification.error.load')
    );
  }

  protected retry(): void {
    this.store.dispatch(vaqEmployeeTimesheetsRefresh());
  }
}
