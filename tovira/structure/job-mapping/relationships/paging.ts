import { Directive, ElementRef, afterRenderEffect, inject, input, output } from '@angular/core';

export interface PageChange {
  pageInfo: { currentPage: number; rowsPerPage: number };
}

export interface ListQuery {
  /** Starts at 1. */
  pageNumber: number;
  perPageCount: number;
  searchValue: string;
  sortField: string;
  sortOrder: string;
}

/** Null if the event changes nothing: the paginator also sends one for every new total. */
export function withPageChange<Query extends ListQuery>(query: Query, { pageInfo }: PageChange): Query | null {
  const { currentPage: pageNumber, rowsPerPage: perPageCount } = pageInfo;
  const isSame = pageNumber === query.pageNumber && perPageCount === query.perPageCount;
  return isSame ? null : { ...query, pageNumber, perPageCount };
}

/**
 * Keeps a paginator on the query's page, and ignores its events until it is there. Bind `bssPage` first, then the
 * page size, then the total: the paginator sends an event for each of the last two.
 */
@Directive({ selector: 'zuv-paginator[bssPage]', host: { '(zuvPageChanged)': 'report($any($event).detail)' } })
export class PaginatorPageDirective {
  private readonly paginator = inject<ElementRef<Partial<HTMLZuvPaginatorElement>>>(ElementRef).nativeElement;

  readonly bssPage = input.required<number>();
  readonly bssPageChanged = output<PageChange>();

  private shownPage = 1;

  constructor() {
    afterRenderEffect(() => {
      if (this.bssPage() !== this.shownPage) void this.catchUp();
    });
  }

  protected report(change: PageChange): void {
    const wasInStep = this.shownPage === this.bssPage();
    this.shownPage = change.pageInfo.currentPage;
    if (wasInStep) this.bssPageChanged.emit(change);
  }

  private async catchUp(): Promise<void> {
    await this.paginator.componentOnReady?.();
    await this.paginator.setPage?.(this.bssPage());
  }
}
