import { Injectable, inject, type Type } from '@angular/core';
import { TranslationService } from '@frame/language';
import { ModalController } from '@frame/ui/overlays';
import type { ModalOptions } from '@ionic/angular/common';
import type { NoteType, TalentItem } from '../talent-api';

export const NOTE_MODAL_ID = 'CreateNoteModal';

/** "G|<goal id>", "C|<competency id>", or for a general note the letter alone. */
export type LinkValue = string;

export const linkValueOf = (type: NoteType, id?: string): LinkValue => (id ? `${type}|${id}` : type);

export interface NoteModalOptions {
  employeeId: string;
  /** Names the action, and becomes the form's title. */
  translationKey?: string;
  link?: LinkValue;
}

@Injectable({ providedIn: 'root' })
export class TalentDialogsService {
  private readonly modals = inject(ModalController);
  private readonly translate = inject(TranslationService);
  private isOpening = false;

  createNote(options: NoteModalOptions): Promise<void> {
    const load = async () => (await import('../notes/create-note.modal')).CreateNoteModal;
    return this.open(load, {
      id: NOTE_MODAL_ID,
      componentProps: { ...options },
      backdropDismiss: false,
      htmlAttributes: { 'aria-label': this.translate.instant(options.translationKey ?? 'mobile.notes.newNote') },
    });
  }

  showDescription(item: Pick<TalentItem, 'title' | 'description'>): Promise<void> {
    return this.open(async () => (await import('./description.modal')).DescriptionModal, {
      componentProps: { item },
      htmlAttributes: { 'aria-label': item.title },
    });
  }

  private async open(load: () => Promise<Type<unknown>>, options: Partial<ModalOptions>): Promise<void> {
    if (this.isOpening) return;
    this.isOpening = true;
    try {
      await (await this.modals.create({ ...options, component: await load(), cssClass: 'tmb-form' })).present();
    } finally {
      this.isOpening = false;
    }
  }
}
