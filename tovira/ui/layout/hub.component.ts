import { Component, EventEmitter, Output, booleanAttribute, inject, input, type OnInit } from '@angular/core';
import { LoggerService } from '@frame/contracts';
import type { RefresherCustomEvent } from '@ionic/core/components';
import { pullToRefresh } from '../list/pull-to-refresh';

/**
 * The layout of an area's first page, inside its `ion-content`: a coloured top with the most important information,
 * then the rest.
 */
@Component({
  selector: 'pla-hub',
  template: '<ng-content />',
  styleUrl: './hub.component.css',
  host: { '[class.expand-primary]': 'expandPrimary()' },
})
export class HubComponent implements OnInit {
  private readonly logger = inject(LoggerService);

  readonly hasRefresher = input(true, { transform: booleanAttribute });
  /** The primary area fills the remaining height. */
  readonly expandPrimary = input(false, { transform: booleanAttribute });
  /** The page must reload its data and then call `event.target.complete()`, also after a failure. */
  @Output() readonly doRefresh = new EventEmitter<RefresherCustomEvent>();

  private showRefresher = false;

  constructor() {
    pullToRefresh(
      () => this.showRefresher,
      event => this.doRefresh.emit(event),
    );
  }

  ngOnInit(): void {
    if (!this.hasRefresher()) return;
    this.showRefresher = this.doRefresh.observed;
    if (this.showRefresher) return;
    this.logger.warn(
      'HubComponent: we recommend developer to implement doRefresh() in component to make hub refreshable',
    );
  }
}

/** A hub without pull-to-refresh. */
@Component({
  selector: 'pla-hub-legacy',
  template: '<ng-content />',
  styleUrl: './hub.component.css',
  host: { '[class.expand-primary]': 'expandPrimary()' },
})
export class HubLegacyComponent {
  readonly expandPrimary = input(false, { transform: booleanAttribute });
}
