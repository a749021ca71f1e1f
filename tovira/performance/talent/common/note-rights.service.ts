/*
 * Answers whether the user may work with an employee's notes, by looking up a feature flag by note
 * type and by whether the employee is the user. The answers are streams, and a new user id
 * switches them to the flag that then applies.
 */
import { Injectable, inject } from '@angular/core';
import { FeatureFlagsService, type FeatureFlagId } from '@frame/feature-flags';
import { MyselfDataService, isSamePersonById } from '@tovira/core/people';
import { combineLatest, map, switchMap, type Observable } from 'rxjs';
import { NoteType } from '../talent-api';

const FLAGS: Record<NoteType, { own: FeatureFlagId; team: FeatureFlagId }> = {
  [NoteType.General]: { own: 'TALENT_OBSERVATIONS_READ', team: 'TALENT_MGR_OBSERVATIONS_READ' },
  [NoteType.Goal]: { own: 'TALENT_GOALS_NOTES_READ', team: 'TALENT_MGR_GOALS_NOTES_READ' },
  [NoteType.Competency]: { own: 'TALENT_COMPETENCIES_NOTES_READ', team: 'TALENT_MGR_COMPETENCIES_NOTES_READ' },
};

/** Users who can read a kind of note can also write it. */
@Injectable({ providedIn: 'root' })
export class NoteRightsService {
  private readonly flags = inject(FeatureFlagsService);
  private readonly myself = inject(MyselfDataService);

  canUse(employeeId: string, type: NoteType): Observable<boolean> {
    return this.myself
      .getMyId()
      .pipe(switchMap(myId => this.flags.isOn(FLAGS[type][isSamePersonById(myId, employeeId) ? 'own' : 'team'])));
  }

  /**
   * `combineLatest` first emits once each type has an answer, and it keeps the order of `types`,
   * so the index pairs the two: [true, false, true] keeps the first and the third type.
   */
  usableTypes(employeeId: string): Observable<NoteType[]> {
    const types = Object.keys(FLAGS) as NoteType[];
    return combineLatest(types.map(type => this.canUse(employeeId, type))).pipe(
      map(allowed => types.filter((_type, index) => allowed[index])),
    );
  }
}
