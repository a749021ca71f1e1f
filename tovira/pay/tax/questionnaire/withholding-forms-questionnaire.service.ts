import { Injectable } from '@angular/core';
import { Subject } from 'rxjs';

/** Between a form's screen and the frame within it, which learns nothing of taps around it. */
@Injectable({ providedIn: 'root' })
export class WithholdingFormsQuestionnaireService {
  /** True when the employee has touched something beside the form. */
  readonly formQuestionnaireLostFocus$ = new Subject<boolean>();
}
