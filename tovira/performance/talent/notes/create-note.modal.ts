import { Component, Input, viewChild, type AfterViewInit } from '@angular/core';
import { IonNav } from '@ionic/angular/ion-nav';
import type { LinkValue } from '../common/link-value';
import { CreateNotePage } from './create-note.page';

/** Has a page stack of its own, so that the link is chosen on a second page while the form stays as it is. */
@Component({ selector: 'pla-create-note-modal', imports: [IonNav], template: '<ion-nav />' })
export class CreateNoteModal implements AfterViewInit {
  private readonly nav = viewChild.required(IonNav);

  @Input({ required: true }) employeeId!: string;
  @Input() translationKey?: string;
  @Input() link?: LinkValue;

  ngAfterViewInit(): void {
    const { employeeId, translationKey, link } = this;
    void this.nav().setRoot(CreateNotePage, { nav: this.nav(), employeeId, translationKey, link });
  }
}
