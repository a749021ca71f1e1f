import { Component, ElementRef, computed, effect, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { catchError, of, startWith, switchMap, take } from 'rxjs';
import { EmployeePhotoProvider } from './employee-photo-provider';

export type AvatarSize = 'xs' | 's' | 'm' | 'l' | 'xl';

export interface AvatarEmployee {
  /** "<eeid>|<coid>" */
  id: string;
  initials?: string;
  photoUrl?: string | null;
}

const SIZES: AvatarSize[] = ['xl', 'l', 'm', 's', 'xs'];

/** An employee's picture, or the initials of those without one. */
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

  readonly employee = input<AvatarEmployee | null>();
  /** "<eeid>|<coid>" of the employee whose picture to ask for. */
  readonly employeeId = input<string | null>();
  readonly initials = input('');
  /** Address of the picture, where the page knows it. */
  readonly src = input<string | null>();
  /** Without one, a class on the element sizes it, such as "tmb-avatar-size-l". */
  readonly size = input<AvatarSize | ''>();
  /** Raised above what lies behind it. */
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
        const photo$ = this.photos.getEmployeePhoto(id).pipe(take(1));
        // Until it is there, nobody else's stays.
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
    const { classList } = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const sizeOfClass = SIZES.find(size => classList.contains(`tmb-avatar-size-${size}`));
    // A binding could not take away the class that the page has written.
    effect(() => {
      const shown = (this.size() ?? sizeOfClass) || 'm';
      for (const size of SIZES) classList.toggle(`tmb-avatar-size-${size}`, size === shown);
    });
  }
}
