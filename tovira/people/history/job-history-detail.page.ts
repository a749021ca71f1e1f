/*
 * Shows one record of a person's employment history: its title and date on top, its details inside
 * a list wrapper that also covers loading, empty and failed states. The person's id and the
 * recordId of the route together select the record. The template calls load only when the list
 * asks for a reload; JobHistoryEffects requests a load on navigation to this page.
 */
import { Component, computed, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { PlaSharedModule } from '@tovira/ui';
import { follow } from '../follow';
import { injectPersonId } from '../page-route';
import { EmploymentHistoryDetailsComponent } from './employment-history-details.component';
import { EmploymentHistoryService } from './employment-history.service';

@Component({
  selector: 'pla-job-history-detail-page',
  imports: [EmploymentHistoryDetailsComponent, PlaSharedModule],
  template: `
    <ion-header>
      <pla-app-bar
        [defaultHref]="historyHref()"
        [employeeId]="id()"
        [pageTitle]="'mobile.people.employmentHistory' | translate" />
    </ion-header>
    <ion-content>
      @if (details(); as details) {
        <pla-display-header>
          <h2>{{ details.title }}</h2>
          <p>{{ details.effectiveDate | plaDate: 'longDate' }}</p>
        </pla-display-header>
      }
      <pla-infinite-list
        lblEmptyToken="mobile.people.noHistoryRecord"
        emptyIcon="history"
        [wrapInCard]="false"
        [items]="details()"
        [loading]="state()?.loading ?? true"
        [error]="state()?.error"
        (reload)="history.load(id())">
        @if (details(); as details) {
          <pla-employment-history-details [curHistoryItem]="details" />
        }
      </pla-infinite-list>
    </ion-content>
  `,
})
export class JobHistoryDetailPage {
  protected readonly history = inject(EmploymentHistoryService);
  /**
   * Read once at construction, so a later change of recordId on the same instance is not picked
   * up.
   */
  private readonly recordId = inject(ActivatedRoute).snapshot.paramMap.get('recordId') ?? '';

  protected readonly id = injectPersonId();
  /**
   * An id such as 7|ABC has to be encoded to 7%7CABC to fit into a path.
   */
  protected readonly historyHref = computed(() => `/job-history/${encodeURIComponent(this.id())}`);
  protected readonly details = follow(this.id, id => this.history.getHistoryItemDetails(id, this.recordId));
  /**
   * While there is no state yet, the template counts as loading.
   */
  protected readonly state = follow(this.id, id => this.history.getLoad(id));
}
