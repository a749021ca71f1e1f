/*
 * Lists an employee's competencies from the store. The base class resolves the employee whenever
 * the page comes into view, publishes the parameters and then calls `load`; the result arrives
 * through the store, not as a return value of `load`. A refresh goes through `reload` to the same
 * `load`.
 */
import { Component } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { PlaSharedModule } from '@tovira/ui';
import { CareerDevelopmentHeaderComponent } from '../common/career-development-header.component';
import { TalentPage, type TalentParams } from '../common/talent-page';
import { LoadCompetencies } from '../store/talent.actions';
import { AWAITED_LIST, selectCompetencyList } from '../store/talent.slice';
import { CompetencyListItemComponent } from './competency-list-item.component';

@Component({
  selector: 'pla-competencies-list',
  imports: [PlaSharedModule, CareerDevelopmentHeaderComponent, CompetencyListItemComponent],
  template: `
    <ion-header>
      <pla-career-development-header
        [employeeId]="employeeId()"
        [defaultUrl]="overviewUrl()"
        [pageTitle]="'pellora.Competencies' | translate" />
    </ion-header>
    <ion-content>
      <pla-infinite-list
        lines="full"
        lblEmptyToken="mobile.competencies.noCurrentCompetencies"
        emptyIcon="bulb-sharp"
        [state]="list()"
        (refreshData)="reload()">
        @for (competency of list().value; track competency.id) {
          <pla-competency-list-item [competency]="competency" />
        }
      </pla-infinite-list>
    </ion-content>
  `,
})
export class CompetenciesListPage extends TalentPage {
  /**
   * Until the parameters are known the selection emits nothing, so `AWAITED_LIST` gives the
   * template a state to read.
   */
  protected readonly list = toSignal(
    this.select(({ employeeId }) => selectCompetencyList(employeeId)),
    { initialValue: AWAITED_LIST },
  );

  protected load({ employeeId }: TalentParams): void {
    this.store.dispatch(LoadCompetencies({ employeeId }));
  }
}
