import { Component, input } from '@angular/core';
import { ZuvIcon } from '@bindings/generated/elements';
import { PersonAvatarComponent } from '../person-avatar/person-avatar.component';

/** A person's photo in large size, or an icon if there is none. Name it with `aria-label`. */
@Component({
  selector: 'pla-icon-photo',
  imports: [PersonAvatarComponent, ZuvIcon],
  template: `
    @if (photo()) {
      <pla-person-avatar [src]="photo()" />
    } @else {
      <zuv-icon color="currentColor" [name]="icon()" [customSize]="4" />
    }
  `,
  host: { role: 'img' },
  styles: `
    :host {
      display: grid;
      place-items: center;
      width: 160px;
      height: 160px;
      margin: var(--pla-gap) auto;
      border-radius: 50%;
      background: var(--pla-tint);
      color: var(--ion-color-primary);
    }

    :host pla-person-avatar {
      --size: 160px;
    }
  `,
})
export class IconPhotoComponent {
  /** The picture's URL. */
  readonly photo = input<string | null>();
  readonly icon = input('person');
}
