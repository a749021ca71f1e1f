/*
 * Shows one page of candidate jobs as a table with a radio button per row, and holds no state of
 * its own. The parent hands in rows already cut to the page, the selected job and the flags for
 * loading, errors and searching. Clicks and page changes go back as outputs, and the display
 * follows once the parent sends new inputs. The selection is matched by jobId, so a selected job
 * that is on another page leaves the visible rows unchecked.
 */
import { Component, input, output } from '@angular/core';
import { ZuvDataTable, ZuvDataTableContainer, ZuvPaginator, ZuvRadioButton, ZuvTh } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { JobErrorBannerComponent, type Job } from '../core';
import type { CandidateColumnNames, CandidateRow } from './job-rows';
import { PaginatorPageDirective, type PageChange } from './paging';

/**
 * Rows are tracked by jobId, which therefore has to be unique within a page. The error text takes
 * precedence over the empty message, and the latter waits until loading ends, so that a pending
 * request doesn't look like an empty result. The paginator's 5 rows per page must match
 * perPageCount in the page's initial query, which is used to cut the rows.
 */
@Component({
  selector: 'bss-job-mapping-candidates-table',
  imports: [
    JobErrorBannerComponent,
    PaginatorPageDirective,
    TranslatePipe,
    ZuvDataTable,
    ZuvDataTableContainer,
    ZuvPaginator,
    ZuvRadioButton,
    ZuvTh,
  ],
  template: `
    @if (hasError()) {
      <bss-error-banner>{{ 'cxhr.common.error.jobsBannerServerError' | translate }}</bss-error-banner>
    }
    <zuv-data-table-container>
      <zuv-data-table [isEmpty]="!dataSource().length" [loading]="isLoading()">
        <table>
          <thead>
            <tr>
              <zuv-th class="choice" [align]="columnNames().radioButton.align">
                <span class="pla-sr-only">{{ 'cxhr.job.mapJobMenuOverFlow' | translate }}</span>
              </zuv-th>
              <zuv-th [align]="columnNames().displayValue.align">{{
                columnNames().displayValue.label | translate
              }}</zuv-th>
            </tr>
          </thead>
          <tbody>
            @for (row of dataSource(); track row.data.radioButton.props.value.jobId) {
              @let radio = row.data.radioButton.props;
              <tr>
                <td class="choice">
                  <zuv-radio-button
                    [id]="'candidatejob-radiobutton-' + radio.value.jobId"
                    [class]="radio.class"
                    [name]="radio.name"
                    [value]="radio.value.jobId"
                    [checked]="radio.value.jobId === selectedMappedJob()?.jobId"
                    [disabled]="disabled()"
                    (zuvSelect)="handleRadioButtonSelected(radio.value)">
                    <span class="pla-sr-only">{{ row.data.displayValue.text }}</span>
                  </zuv-radio-button>
                </td>
                <td [id]="'candidatejob-label-' + radio.value.jobId" (click)="handleRadioButtonSelected(radio.value)">
                  {{ row.data.displayValue.text }}
                </td>
              </tr>
            }
          </tbody>
        </table>
        <p class="zuv-empty-message">
          @if (hasError()) {
            {{ 'cxhr.common.error.dataTableServerError' | translate }}
          } @else if (!isLoading() && !dataSource().length) {
            {{
              (isSearching() ? 'cxhr.common.warning.searchHasNoResults' : 'cxhr.common.warning.dataTableNoJobs')
                | translate
            }}
          }
        </p>
      </zuv-data-table>
    </zuv-data-table-container>
    <zuv-paginator
      rowsPerPage="5"
      [hasRowCount]="false"
      [bssPage]="pageNumber()"
      [totalItems]="totalJobMappingCandidates()"
      (bssPageChanged)="handlePageChanged($event)" />
  `,
  styleUrl: '../job-mapping.css',
  styles: `
    .choice {
      position: relative;
      width: 4rem;
    }
  `,
})
export class JobMappingCandidatesTableComponent {
  readonly dataSource = input.required<CandidateRow[]>();
  readonly columnNames = input.required<CandidateColumnNames>();
  /**
   * Null checks no row, because the comparison is then with undefined.
   */
  readonly selectedMappedJob = input<Job | null>(null);
  /**
   * The count over all pages, not the number of rows in dataSource; the page passes -1 while it
   * has no answer.
   */
  readonly totalJobMappingCandidates = input(-1);
  readonly pageNumber = input(1);
  readonly isLoading = input(false);
  /**
   * Affects just the wording of the empty message: no results for the search, or no jobs at all.
   */
  readonly isSearching = input(false);
  readonly hasError = input(false);
  readonly disabled = input(false);
  readonly candidateSelected = output<Job>();
  readonly pageChanged = output<PageChange>();

  /**
   * The label cell's click handler calls this too, and a table cell has no disabled state, so the
   * check has to be here and not just on the radio button. Choosing the selected row again still
   * emits.
   */
  protected handleRadioButtonSelected(candidate: Job): void {
    if (!this.disabled()) this.candidateSelected.emit(candidate);
  }

  protected handlePageChanged(change: PageChange): void {
    this.pageChanged.emit(change);
  }
}
