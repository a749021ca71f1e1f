import { Injectable, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { OverlayService } from '../overlays/overlay.service';
import { PopoverService } from '../overlays/popover.service';

export interface ActionMenuOptions<Uid = string> {
  menuOptions: readonly { title: string; icon?: string; uid: Uid }[];
  isTablet?: boolean;
  cancelOptionTitle?: string;
}

/** A menu of actions: a sheet on phones, on tablets a popover at what was tapped. */
@Injectable({ providedIn: 'root' })
export class ActionMenuService {
  private readonly sheets = inject(OverlayService);
  private readonly popovers = inject(PopoverService);
  private readonly translation = inject(TranslationService);

  /** The `uid` of the chosen action; nothing when the menu was closed. */
  async show<Uid>(
    { menuOptions, isTablet, cancelOptionTitle }: ActionMenuOptions<Uid>,
    event?: Event,
  ): Promise<Uid | undefined> {
    const menu =
      isTablet && event
        ? await this.popovers.create({
            component: (await import('../overlays/action-list.popover')).ActionListPopover,
            componentProps: { items: menuOptions.map(option => ({ ...option, name: option.title })) },
            event,
          })
        : await this.sheets.create({
            buttons: [
              ...menuOptions.map(({ title, uid }) => ({ text: title, data: { uid } })),
              { text: cancelOptionTitle || this.translation.instant('pellora.Cancel'), role: 'cancel' },
            ],
          });
    await menu.present();
    return (await menu.onDidDismiss<{ uid: Uid }>()).data?.uid;
  }
}
