/*
 * Shows an employee's photo on a page, with a button for each thing the user may do with it.
 * Everything hangs on the person's id: the employee follows the id, and the actions follow the
 * employee. An action either runs in the photo service or opens the file chooser, whose selected
 * file goes to that same service.
 */
import { Component, inject, viewChild } from '@angular/core';
import { EmployeeDataService } from '@tovira/core/people';
import { WorkflowJobCode } from '@tovira/core/workflow';
import { FileSelectComponent, PlaSharedModule } from '@tovira/ui';
import { follow } from '../follow';
import { hubHrefOf, injectPersonId } from '../page-route';
import { PendingRecordChangesComponent } from '../records/pending-record-changes.component';
import { injectProfile } from '../records/record-page';
import { PHOTO_TYPES, PhotoUploadService } from './photo-upload.service';

/**
 * Pending changes appear only to someone who has at least one action. Without an employee, the
 * list component stands in for the photo and shows the loading state, or the error with a way to
 * load again.
 */
@Component({
  selector: 'pla-photo-details-page',
  imports: [FileSelectComponent, PendingRecordChangesComponent, PlaSharedModule],
  template: `
    <ion-header
      ><pla-app-bar
        [defaultHref]="hubHref()"
        [employeeId]="id()"
        [pageTitle]="'mobile.people.photo.details' | translate"
    /></ion-header>
    <ion-content>
      @if (actions()?.length) {
        <pla-pending-record-changes [employeeId]="id()" [jobCode]="jobCode" />
      }
      @let shown = employee();
      @if (shown) {
        <pla-icon-photo
          [photo]="shown.photoUrl"
          [attr.aria-label]="
            'mobile.people.photoAvatar.accessibility.noIndicator' | translate: { name: shown.fullName }
          " />
      } @else {
        <pla-infinite-list [loading]="!profile.error()" [error]="profile.error()" (reload)="profile.load()" />
      }
      <pla-section>
        <div class="pla-buttons">
          @for (action of actions(); track action.icon) {
            <zuv-button [emphasis]="$first ? 'high' : 'low'" (zuvMenuTrigger)="action.handler()">{{
              action.label | plaLocalizedString
            }}</zuv-button>
          }
        </div>
      </pla-section>
      <pla-file-select [accept]="types" (validFileSelected)="photos.handleValidFileSelected(id(), $event)" />
    </ion-content>
  `,
})
export class PhotoDetailsPage {
  private readonly employees = inject(EmployeeDataService);
  protected readonly photos = inject(PhotoUploadService);
  /**
   * The chooser sits outside the conditional blocks of the template, as a required view child
   * must: it is there as soon as the view has been rendered.
   */
  private readonly chooser = viewChild.required(FileSelectComponent);

  protected readonly types = PHOTO_TYPES;
  protected readonly jobCode = WorkflowJobCode.Picture;
  protected readonly id = injectPersonId();
  protected readonly hubHref = hubHrefOf(this.id);
  protected readonly profile = injectProfile(this.id);
  protected readonly employee = follow(this.id, id => this.employees.getEmployeeById(id));
  /**
   * Built from the whole record and not just the id, because the actions depend on whether there
   * is a photo. The chooser is looked up when the action runs, long after this initializer, when
   * the view child can be read.
   */
  protected readonly actions = follow(this.employee, employee =>
    this.photos.getActions(employee, () => this.chooser().open()),
  );
}
