import { Injectable, inject } from '@angular/core';
import { FormOpener } from '@tovira/ui';
import type { NoteType, TalentItem } from '../talent-api';

/** "G|<goal id>", "C|<competency id>", or for a general note the letter alone. */
export type LinkValue = string;

export const linkValueOf = (type: NoteType, id?: string): LinkValue => (id ? `${type}|${id}` : type);

interface NoteModalOptions {
  employeeId: string;
  /** Names the action, and becomes the form's title. */
  translationKey?: string;
  link?: LinkValue;
}

@Injectable({ providedIn: 'root' })
export class TalentDialogsService {
  private readonly forms = inject(FormOpener);

  async createNote(options: NoteModalOptions): Promise<void> {
    await this.forms.open(() => import('../notes/create-note.modal').then(file => file.CreateNoteModal), options);
  }

  async showDescription(item: Pick<TalentItem, 'title' | 'description'>): Promise<void> {
    await this.forms.open(() => import('./description.modal').then(file => file.DescriptionModal), { item });
  }
}
