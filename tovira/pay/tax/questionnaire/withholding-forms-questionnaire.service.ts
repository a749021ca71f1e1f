import { Injectable } from '@angular/core';
import { Subject } from 'rxjs';

/** Tells the form's frame about taps outside it, which the frame can't notice itself. */
@Injectable({ providedIn: 'root' })
export class WithholdingFormsQuestionnaireService {
  /** True when the employee has touched something outside the form. */
  readonly formQuestionnaireLostFocus$ = new Subject<boolean>();
}
