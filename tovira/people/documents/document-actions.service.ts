/*
 * Supplies the app bar action for adding a document, or an empty list when the viewer lacks the
 * right for this person. The answer follows the rights stream, so it changes if that emits again.
 */
import { Injectable, inject } from '@angular/core';
import type { EmployeeId } from '@tovira/core/people';
import type { AppBarAction } from '@tovira/ui';
import { FormOpener } from '@tovira/ui/forms/form-opener.service';
import { map, type Observable } from 'rxjs';
import { EmployeeRightsService } from '../employee-rights.service';

@Injectable({ providedIn: 'root' })
export class DocumentActionsService {
  private readonly rights = inject(EmployeeRightsService);
  private readonly forms = inject(FormOpener);

  /** For the app bar of a person's hub. */
  getActions(employeeId: EmployeeId): Observable<AppBarAction[]> {
    // The dynamic import keeps the modal and its dependencies out of this module until the
    // function is called, which can't happen before the action is used.
    const form = async () => (await import('./add-document-modal.component')).AddDocumentModalComponent;
    const add = {
      icon: 'upload',
      label: { translationKey: 'mobile.people.document.add' },
      handler: () => this.forms.open(form, { employeeId }),
    };
    return this.rights
      .may(employeeId, { own: ['CORE_MYSELF_PROFILE_EDIT'], team: ['CORE_TEAM_VIEW'] })
      .pipe(map(mayAdd => (mayAdd ? [add] : [])));
  }
}
