/*
 * Opens the talent forms through `FormOpener`, importing a modal's code only when it is asked for.
 * The object passed along carries the modal's values, so a key such as `item` has to match the
 * modal's input.
 */
import { Injectable, inject } from '@angular/core';
import { FormOpener } from '@tovira/ui';
import type { TalentItem } from '../talent-api';
import type { LinkValue } from './link-value';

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
