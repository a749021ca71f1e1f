import { Injectable, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { OverlayService } from '../overlays/overlay.service';

export interface ActionMenuOptions<Uid = string> {
  /** "More" without one. */
  title?: string;
  menuOptions: readonly {
    title: string;
    icon?: string;
    uid: Uid;
    disabled?: boolean;
    /** Runs at the tap itself, while the sheet is still open. */
    duringTap?: () => unknown;
  }[];
  /** For a choice of one of several: the present one, or null. */
  selected?: Uid | null;
  /** The sheet can't be closed without a choice. */
  isRequired?: boolean;
  cancelOptionTitle?: string;
}

/** The sheet for a menu of actions, and for the choice of one of a few. It closes at the tap. */
@Injectable({ providedIn: 'root' })
export class ActionMenuService {
  private readonly sheets = inject(OverlayService);
  private readonly translation = inject(TranslationService);
  private isOpening = false;

  /** The `uid` of what was chosen; nothing when the sheet was closed, or for a second tap while it opens. */
  async show<Uid>(options: ActionMenuOptions<Uid>): Promise<Uid | undefined> {
    if (this.isOpening) return undefined;
    this.isOpening = true;
    let dismissal;
    try {
      const sheet = await this.create(options);
      // A form can be sent while the sheet above it still leaves, and must have the choice by then.
      const isChoice = options.selected !== undefined;
      dismissal = isChoice ? sheet.onWillDismiss<{ uid: Uid }>() : sheet.onDidDismiss<{ uid: Uid }>();
      await sheet.present();
    } finally {
      this.isOpening = false;
    }
    return (await dismissal).data?.uid;
  }

  private create<Uid>({ title, menuOptions, selected, isRequired, cancelOptionTitle }: ActionMenuOptions<Uid>) {
    const cancel = { text: cancelOptionTitle || this.translation.instant('pellora.Cancel'), role: 'cancel' };
    const asRadio = (isSelected: boolean) => ({
      role: isSelected ? 'selected' : undefined,
      htmlAttributes: { role: 'radio', 'aria-checked': String(isSelected) },
    });
    return this.sheets.create({
      header: title || this.translation.instant('mobile.common.more'),
      backdropDismiss: !isRequired,
      buttons: [
        ...menuOptions.map(({ title, icon, uid, disabled, duringTap }) => ({
          text: title,
          // The sheet draws Ionic icons; an address makes it load one of the design system.
          icon: icon && `svg/${icon}.svg`,
          disabled,
          data: { uid },
          // The sheet would wait for a promise, and stay open after `false`.
          handler: () => void duringTap?.(),
          ...(selected !== undefined && asRadio(uid === selected)),
        })),
        ...(isRequired ? [] : [cancel]),
      ],
    });
  }
}
