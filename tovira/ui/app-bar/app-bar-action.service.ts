import { Injectable, inject } from '@angular/core';
import { DeviceDetailsService } from '@frame/device';
import { TranslationService } from '@frame/language';
import { combineLatest, firstValueFrom } from 'rxjs';
import { OverlayService } from '../overlays/overlay.service';
import { PopoverService } from '../overlays/popover.service';
import { Breakpoints, ResponsiveService } from '../responsive/responsive.service';
import type { AppBarAction } from './app-bar-action';

/** Names, runs and lists the actions of headers. */
@Injectable({ providedIn: 'root' })
export class AppBarActionService {
  private readonly translation = inject(TranslationService);
  private readonly sheets = inject(OverlayService);
  private readonly popovers = inject(PopoverService);
  private readonly responsive = inject(ResponsiveService);
  private readonly device = inject(DeviceDetailsService);
  private isOpening = false;

  actionClicked(action: AppBarAction): void {
    action.handler();
  }

  getDefaultActionText(action: AppBarAction): string {
    return this.translation.fromLocalizedStringInstant(action.label) ?? '';
  }

  actionAutomationKey(action: AppBarAction): string {
    return this.getDefaultActionText(action);
  }

  /** The label, or of an action without one its description. */
  getActionTitle(action: AppBarAction): string | null {
    return this.getDefaultActionText(action) || this.translation.fromLocalizedStringInstant(action.description);
  }

  trackByAction(index: number, { icon, label }: AppBarAction): string | number {
    return [icon, label?.value, label?.translationKey].filter(Boolean).join('|') || index;
  }

  /**
   * What lies behind "more": on tablets and in wide windows a popover, on phones a sheet.
   * @param primary those of them that have a label are repeated in the sheet
   */
  async showActions(
    secondary: readonly AppBarAction[],
    event: Event,
    primary: readonly AppBarAction[] = [],
    cssClass?: string,
  ): Promise<void> {
    const [breakpoint, { isTablet }] = await firstValueFrom(
      combineLatest([this.responsive.breakpoint, this.device.deviceDetails]),
    );
    if (isTablet || (breakpoint && Breakpoints[breakpoint] >= Breakpoints.S)) {
      return this.showActionsPopover(secondary, event, cssClass);
    }
    return this.showActionSheet([...primary.filter(action => this.getDefaultActionText(action)), ...secondary]);
  }

  async showActionSheet(actions: readonly AppBarAction[]): Promise<void> {
    const buttons = actions.map(action => ({
      text: this.getDefaultActionText(action),
      // The sheet draws Ionic icons; an address makes it load one of the design system.
      icon: action.icon && `svg/${action.icon}.svg`,
      // What a handler returns would keep the sheet open.
      handler: () => void action.handler(),
    }));
    const htmlAttributes = { 'aria-label': this.translation.instant('mobile.common.more') };
    await this.open(() => this.sheets.create({ buttons, htmlAttributes }));
  }

  async showActionsPopover(
    actions: readonly AppBarAction[],
    event: Event,
    cssClass = 'app-bar-actions-popover',
  ): Promise<void> {
    const items = actions.map((action, index) => ({
      name: this.getDefaultActionText(action),
      icon: action.icon,
      index,
    }));
    const opened = await this.open(async () => {
      const { ActionListPopover } = await import('../overlays/action-list.popover');
      return this.popovers.create({ component: ActionListPopover, componentProps: { items }, event, cssClass });
    });
    const chosen = (await opened?.dismissal)?.data as { index: number } | undefined;
    if (chosen) actions[chosen.index].handler();
  }

  /** A second tap while the first overlay is on its way opens nothing. */
  private async open(create: () => Promise<HTMLIonActionSheetElement | HTMLIonPopoverElement>) {
    if (this.isOpening) return null;
    this.isOpening = true;
    try {
      const overlay = await create();
      const dismissal = overlay.onDidDismiss();
      await overlay.present();
      return { dismissal };
    } finally {
      this.isOpening = false;
    }
  }
}
