import { Component, DestroyRef, computed, inject, input, output } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ZuvButton, ZuvIcon } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { filter, take } from 'rxjs';
import { PlaDatePipe } from '../../ui/formats/date.pipe';
import { PersonAvatarComponent } from '../../ui/person-avatar/person-avatar.component';
import { HighlightPipe } from '../../ui/highlight/highlight.pipe';
import type { EmployeeRecord } from './employee-records';
import { MyselfDataService } from './myself-data.service';
import { EmploymentStatusCode } from './people-constants';
import { ProfileAccessHelper } from './profile-navigation';

/** One employee in a list. A tap opens their hub, if the user may see it. */
@Component({
  selector: 'pla-employee-list-item',
  imports: [PlaDatePipe, HighlightPipe, IonItem, IonLabel, PersonAvatarComponent, TranslatePipe, ZuvButton, ZuvIcon],
  template: `
    @let person = employee();
    <ion-item button [detail]="false" [lines]="lines()" (click)="goto(person)">
      <pla-person-avatar slot="start" aria-hidden="true" [employee]="person" />
      <ion-label>
        <span [innerHTML]="person.fullName | plaHighlight: highlight() : true"></span>
        <p>{{ person.jobTitle }}</p>
        @if (displayTerminated()) {
          <p class="terminated">
            {{ 'pellora.Terminated' | translate }} {{ person.terminationInfo?.terminationDate | plaDate: 'longDate' }}
          </p>
        }
      </ion-label>
    </ion-item>
    @if (displayChatIcon()) {
      <zuv-button
        iconOnly
        emphasis="low"
        [attr.aria-label]="'mobile.search.chatWith' | translate: { name: person.fullName }"
        (zuvMenuTrigger)="chatEmployee($event, person)">
        <zuv-icon slot="icon-only" name="chat" />
      </zuv-button>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
    }
    ion-item {
      flex: 1;
      min-width: 0;
    }
    pla-person-avatar {
      margin-inline-end: var(--zuv_ref_spacing_16);
    }
    zuv-button {
      margin-inline-end: var(--zuv_ref_spacing_08);
    }
    .terminated {
      color: var(--ion-color-danger);
    }
  `,
})
export class EmployeeListItemComponent {
  private readonly profileAccessHelper = inject(ProfileAccessHelper);
  private readonly destroyRef = inject(DestroyRef);
  private readonly myEeid$ = inject(MyselfDataService).getMyDefaultId();

  readonly employee = input.required<EmployeeRecord>();
  readonly displayChatIcon = input(false);
  readonly showTerminated = input(false);
  /** The text that was searched for. */
  readonly highlight = input<string | null>(null);
  readonly lines = input<'none' | 'inset' | 'full'>('none');
  readonly chatWithEmployee = output<EmployeeRecord>();

  protected readonly displayTerminated = computed(
    () => this.showTerminated() && this.employee().employmentStatus === EmploymentStatusCode.TERMINATED,
  );

  goto({ id }: EmployeeRecord): void {
    this.myEeid$
      .pipe(filter(Boolean), take(1), takeUntilDestroyed(this.destroyRef))
      .subscribe(myId => this.profileAccessHelper.navigateToProfileIfPermitted(myId, id));
  }

  chatEmployee(event: Event, employee: EmployeeRecord): void {
    event.stopPropagation();
    this.chatWithEmployee.emit(employee);
  }
}
