import { Component, ElementRef, computed, effect, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { catchError, of, startWith, switchMap, take } from 'rxjs';
import { whenSeen } from '../layout/when-seen';
import { EmployeePhotoProvider } from './employee-photo-provider';

export type AvatarSize = 'xs' | 's' | 'm' | 'l' | 'xl';

export interface AvatarEmployee {
  /** "<eeid>|<coid>" */
  id: string;
  initials?: string;
  photoUrl?: string | null;
}

const SIZES: AvatarSize[] = ['xl', 'l', 'm', 's', 'xs'];

/** An employee's picture, or their initials if they have none. */
@Component({
  selector: 'pla-person-avatar',
  template: `
    @if (photo(); as photo) {
      <div class="photo" [style.background-image]="photo"></div>
    } @else {
      <div class="initials" [class.loading]="!shownInitials()">
        <span>{{ shownInitials() }}</span>
      </div>
    }
  `,
  host: { '[class.elevated]': 'elevated()' },
  styleUrl: './person-avatar.component.css',
})
export class PersonAvatarComponent {
  private readonly photos = inject(EmployeePhotoProvider);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly employee = input<AvatarEmployee | null>();
  /** The employee whose picture to load, as "<eeid>|<coid>". */
  readonly employeeId = input<string | null>();
  readonly initials = input('');
  /** The picture's URL, if the page already has it. */
  readonly src = input<string | null>();
  /** Defaults to the size in the element's class, such as "tmb-avatar-size-l". */
  readonly size = input<AvatarSize | ''>();
  /** Adds a shadow. */
  readonly elevated = input(false);

  protected readonly shownInitials = computed(() => this.employee()?.initials || this.initials());

  private readonly askedFor = computed(() => {
    const employee = this.employee();
    if (this.src() !== undefined || employee?.photoUrl) return null;
    return this.employeeId() || employee?.id;
  });
  private readonly found = toSignal(
    toObservable(this.askedFor).pipe(
      switchMap(id => {
        if (!id) return of(null);
        const known = this.photos.getKnownPhoto?.(id);
        if (known !== undefined) return of(known);
        // Loads the picture only when it becomes visible, because lists can be long.
        const photo$ = whenSeen(this.host).pipe(
          switchMap(() => this.photos.getEmployeePhoto(id)),
          take(1),
        );
        // Removes the previous employee's picture until this one has loaded.
        return photo$.pipe(
          catchError(() => of(null)),
          startWith(null),
        );
      }),
    ),
  );
  protected readonly photo = computed(() => {
    const address = this.src() || this.employee()?.photoUrl || this.found();
    return address ? `url(${JSON.stringify(address)})` : null;
  });

  constructor() {
    const { classList } = this.host;
    const sizeOfClass = SIZES.find(size => classList.contains(`tmb-avatar-size-${size}`));
    // A class binding couldn't remove a class from the page's template.
    effect(() => {
      const shown = (this.size() ?? sizeOfClass) || 'm';
      for (const size of SIZES) classList.toggle(`tmb-avatar-size-${size}`, size === shown);
    });
  }
}
