import { inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { DialogService } from '@frame/ui/dialog.service';

/** Says that a shift which has begun can't be swapped. */
export function injectNoSwapNotice() {
  const dialogs = inject(DialogService);
  const translation = inject(TranslationService);
  return (): void =>
    dialogs.show(translation.instant('pta.schedule.no_swap_begun'), translation.instant('pta.schedule.no_swap_title'));
}
