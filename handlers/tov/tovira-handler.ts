import { Injectable, inject } from '@angular/core';
import { LoggerService, pageWindow } from '@frame/contracts';
import { Store } from '@ngrx/store';
import { markStarted } from '@shell/chrome/handler-loader';
import type { MenuModule } from '@shell/chrome/menu-model';
import { EventBusService } from '@shell/common/client';
import { FireEvents, Products } from '@shell/common/constants';
import type {} from '@shell/common/lumeno-common';
import type { StoredTenant } from '@shell/common/types';
import { MenuService } from './menu.service';
import { SENDER } from './sender';
import { ToviraHandlerActions } from './tovira-handler.actions';

/** The handler's name among the drawer's handlers. */
const NAME = 'tovira-handler';

/** Brings the main product's menu into the drawer. */
@Injectable({ providedIn: 'root' })
export class ToviraHandler {
  private readonly store = inject(Store);
  private readonly logger = inject(LoggerService);
  private readonly menu = inject(MenuService);
  private readonly eventBusService = inject(EventBusService);
  private readonly page = inject(pageWindow);

  async start(): Promise<void> {
    try {
      await this.page.LumenoCommon.zuvReady(this.page);
    } catch {
      return this.logger.error('ZUV Ready failed to fire within the Tovira Handler.');
    }
    markStarted(this.page, NAME);
    this.eventBusService
      .fromMessage<StoredTenant>(FireEvents.GET_MENU_ITEMS)
      .subscribe(({ data }) => void this.answer(data));
    this.store.dispatch(ToviraHandlerActions.handlerReady());
  }

  /** Answers every request once. An answer without a menu tells the drawer that it can't be loaded. */
  private async answer(tenant: StoredTenant | undefined): Promise<void> {
    let menu: MenuModule | null = null;
    // Without the product, send no menu: the drawer would leave the timeouts of the other products to this handler.
    if (tenant?.products?.includes(Products.TOV)) {
      try {
        menu = await this.menu.buildMenu();
      } catch (error) {
        this.logger.error('ToviraHandler: the menu cannot be built.', { error });
      }
    }
    await this.page.LumenoCommon.DATA.sendMenuItems(this.page, SENDER, menu);
  }
}
