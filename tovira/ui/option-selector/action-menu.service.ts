import { Injectable, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { OverlayService } from '../overlays/overlay.service';

interface ActionMenuOptions<Uid = string> {
  /** Defaults to "More". */
  title?: string;
  menuOptions: readonly {
    title: string;
    icon?: string;
    uid: Uid;
    disabled?: boolean;
    /** Whether it deletes or removes something: its text is red. Defaults to true with the icon "trash". */
    isDestructive?: boolean;
    /** Runs during the tap, while the sheet is still open. */
    duringTap?: () => unknown;
  }[];
  /** If the user selects a value: the current value, or null if there is none. */
  selected?: Uid | null;
  /** If true, the sheet can't be closed without a selection. */
  isRequired?: boolean;
  cancelOptionTitle?: string;
}

/**
 * An action sheet for a menu of actions, or for selecting one of a few values. It closes when the user taps an entry.
 */
@Injectable({ providedIn: 'root' })
export class ActionMenuService {
  private readonly sheets = inject(OverlayService);
  private readonly translation = inject(TranslationService);
  private isOpening = false;

  /**
   * Resolves at the tap to the selected entry's `uid`, or to undefined if the sheet was cancelled or is already opening
   * because of a double tap.
   */
  async show<Uid>(options: ActionMenuOptions<Uid>): Promise<Uid | undefined> {
    if (this.isOpening) return undefined;
    this.isOpening = true;
    let dismissal;
    try {
      const sheet = await this.create(options);
      // Not once it has closed: by then, users may have opened another page, or submitted the form below the sheet.
      dismissal = sheet.onWillDismiss<{ uid: Uid }>();
      await sheet.present();
      // The arrow keys work only once one of the values has the focus.
      if (document.activeElement === sheet) sheet.querySelector<HTMLElement>('[role=radio][tabindex="0"]')?.focus();
    } finally {
      this.isOpening = false;
    }
    return (await dismissal).data?.uid;
  }

  private create<Uid>({ title, menuOptions, selected, isRequired, cancelOptionTitle }: ActionMenuOptions<Uid>) {
    const cancel = {
      text: cancelOptionTitle || this.translation.instant('pellora.Cancel'),
      role: 'cancel',
      // Lines it up with the other entries.
      icon: menuOptions.some(({ icon }) => icon) ? 'svg/close.svg' : undefined,
    };
    const asRadio = (isSelected: boolean) => ({
      role: isSelected ? 'selected' : undefined,
      htmlAttributes: { role: 'radio', 'aria-checked': String(isSelected) },
    });
    return this.sheets.create({
      header: title || this.translation.instant('mobile.common.more'),
      backdropDismiss: !isRequired,
      buttons: [
        ...menuOptions.map(({ title, icon, uid, disabled, isDestructive = icon === 'trash', duringTap }) => ({
          text: title,
          // Ionic would use its own icons; with a URL, it loads an icon of the design system.
          icon: icon && `svg/${icon}.svg`,
          disabled,
          cssClass: isDestructive ? 'is-destructive' : undefined,
          data: { uid },
          // Returns nothing, because Ionic would wait for a promise, and keep the sheet open if the result is `false`.
          handler: () => void duringTap?.(),
          ...(selected !== undefined && asRadio(uid === selected)),
        })),
        ...(isRequired ? [] : [cancel]),
      ],
    });
  }
}
