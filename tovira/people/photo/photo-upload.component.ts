/*
 * Wraps an avatar in a button that opens a sheet with the photo actions, and draws an icon where a
 * photo could be added. The employee input drives it all: the actions follow from it, and the icon
 * and the label follow from both. Choosing a file hands it to the photo service, while viewing the
 * photo navigates to its page.
 */
import { Component, computed, inject, input, viewChild } from '@angular/core';
import { TranslationService } from '@frame/language';
import { NavigationDataService } from '@frame/navigation';
import type { EmployeeRecord } from '@tovira/core/people';
import { AppBarActionService, FileSelectComponent, PlaSharedModule } from '@tovira/ui';
import { follow } from '../follow';
import { PHOTO_TYPES, PhotoUploadService } from './photo-upload.service';

/** An icon in place of a photo. */
@Component({
  selector: 'pla-icon-avatar',
  imports: [PlaSharedModule],
  template: `
    @if (iconName(); as name) {
      <zuv-icon color="currentColor" [name]="name === 'ADD_PHOTO' ? 'add-photo' : name" [customSize]="2.5" />
    }
  `,
  styles: `
    :host {
      display: grid;
      place-items: center;
      width: 96px;
      height: 96px;
      border-radius: 50%;
      background: var(--pla-tint);
      color: var(--ion-color-primary);
    }
  `,
})
export class IconAvatarComponent {
  /**
   * An empty name leaves the circle without an icon. `ADD_PHOTO` is translated to the icon's own
   * name, and other names are passed on as they are.
   */
  readonly iconName = input('');
}

/** Lets users change the photo by tapping the avatar inside this element. */
@Component({
  selector: 'pla-photo-upload',
  imports: [FileSelectComponent, IconAvatarComponent, PlaSharedModule],
  template: `
    <button type="button" [attr.aria-label]="accessibilityMsg() | translate" (click)="handlePhotoUploadActions()">
      @if (showIconAvatar()) {
        <pla-icon-avatar iconName="ADD_PHOTO" />
      } @else {
        <ng-content />
      }
    </button>
    <pla-file-select [accept]="types" (validFileSelected)="photos.handleValidFileSelected(employee().id, $event)" />
  `,
  styles: `
    button {
      display: block;
      padding: 0;
      margin: var(--zuv_ref_spacing_08) auto;
      border-radius: 50%;
      background: none;
      color: inherit;
      cursor: pointer;
    }
    button:focus-visible {
      outline: 3px solid currentColor;
      outline-offset: 2px;
    }
  `,
})
export class PhotoUploadComponent {
  private readonly sheets = inject(AppBarActionService);
  private readonly translation = inject(TranslationService);
  private readonly navigation = inject(NavigationDataService);
  protected readonly photos = inject(PhotoUploadService);
  private readonly chooser = viewChild.required(FileSelectComponent);

  readonly employee = input.required<EmployeeRecord>();

  protected readonly types = PHOTO_TYPES;
  private readonly actions = follow(this.employee, employee =>
    this.photos.getActions(employee, () => this.chooser().open()),
  );
  /**
   * Only a photo id of exactly null counts as no photo; an undefined one keeps the projected
   * content. That content also stays for users without any action and until the actions have
   * arrived, so nobody is invited to add a photo that they can't add.
   */
  protected readonly showIconAvatar = computed(() => this.employee().photoId === null && !!this.actions()?.length);
  /**
   * Serves as the accessible name of the button and as the title of the sheet, so the two agree.
   */
  protected readonly accessibilityMsg = computed(() =>
    this.showIconAvatar() ? 'mobile.people.photo.add' : 'mobile.people.photo.change',
  );

  protected handlePhotoUploadActions(): void {
    const view = () => this.navigation.forward('PhotoDetailsPage', { params: { id: this.employee().id } });
    // Viewing is added last and needs no right, so the sheet has an entry even while the actions
    // are still undefined.
    void this.sheets.showActionSheet(
      [
        ...(this.actions() ?? []),
        { label: { translationKey: 'mobile.people.photo.view' }, icon: 'eye', handler: view },
      ],
      this.translation.instant(this.accessibilityMsg()),
    );
  }
}
