import { AsyncPipe } from '@angular/common';
import { Component, EventEmitter, Output, booleanAttribute, input, viewChild, type OnInit } from '@angular/core';
import type { Observable } from 'rxjs';
import { InfiniteListComponent } from './infinite-list.component';

/** A list without paging, whose state is passed in as streams. Without `items$`, it only wraps its rows. */
@Component({
  selector: 'pla-list',
  imports: [AsyncPipe, InfiniteListComponent],
  template: `
    <pla-infinite-list
      [items]="items$() ? (items$() | async) : true"
      [loading]="loading$() | async"
      [error]="error$() | async"
      [wrapInCard]="wrapInCard()"
      [spinnerWrapInCard]="wrapInCard()"
      [lines]="lines()"
      [emptyIcon]="emptyIcon()"
      [lblEmptyToken]="lblEmptyToken()"
      [lblErrorToken]="lblErrorToken()">
      <ng-container><ng-content /></ng-container>
    </pla-infinite-list>
  `,
  styles: ':host { display: block; }',
})
export class ListComponent implements OnInit {
  private readonly frame = viewChild.required(InfiniteListComponent);

  readonly items$ = input<Observable<unknown>>();
  readonly loading$ = input<Observable<unknown>>();
  readonly error$ = input<Observable<unknown>>();
  readonly lblEmptyToken = input<string | null>();
  readonly lblErrorToken = input<string | null>();
  readonly emptyIcon = input<string>();
  readonly lines = input('none');
  readonly wrapInCard = input(true, { transform: booleanAttribute });
  /** The user has pulled to refresh or tapped "Try again". */
  @Output() readonly reload = new EventEmitter<void>();

  ngOnInit(): void {
    // Subscribed here instead of in the template, because any listener turns on pull-to-refresh.
    if (this.reload.observed) this.frame().refreshData.subscribe(() => this.reload.emit());
  }
}
