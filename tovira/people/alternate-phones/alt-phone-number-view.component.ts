/*
 * Lists the alternate phone numbers of one profile, either as a short section with a heading or in
 * full. The numbers come from the profile passed in, while the inputs decide which buttons appear.
 * Changes are made elsewhere: adding is left to the parent through an output, editing is
 * dispatched to the store, and removing goes to the phone number service. Above the list is a
 * place for changes that are still pending.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslationService } from '@frame/language';
import { NavigationDataService } from '@frame/navigation';
import { Store } from '@ngrx/store';
import type { EmployeeId, EmployeeProfile, PhoneNumber } from '@tovira/core/people';
import { WorkflowJobCode } from '@tovira/core/workflow';
import { PlaSharedModule, type AppBarAction } from '@tovira/ui';
import { formatPhoneNumber } from '@tovira/ui/formats/phone-number';
import { phoneLabelOf } from '../personal/labels';
import { PendingRecordChangesComponent } from '../records/pending-record-changes.component';
import {
  AlternatePhoneNumbersService,
  TappedEditAlternatePhoneNumbers,
  getAltNumbers,
} from './alternate-phone-numbers.service';

/**
 * The most numbers that the short section shows; the count in its "view all" label reveals if
 * there are more.
 */
const NUMBER_OF_ITEMS = 3;

/** The numbers of a profile that are not primary: the first ones under a heading, or all of them. */
@Component({
  selector: 'pla-alt-phone-number-view',
  imports: [PendingRecordChangesComponent, PlaSharedModule],
  template: `
    @if (!showAll()) {
      <pla-section-heading [label]="'mobile.people.phone.alternates' | translate" [actions]="actions()" />
    }
    <pla-pending-record-changes [employeeId]="employeeId()" [jobCode]="editAltPhoneJobCode" />
    <pla-infinite-list
      lines="full"
      lblEmptyToken="mobile.people.phone.none"
      [messageWrapInCard]="!showAll()"
      [items]="shown()"
      [loading]="false">
      @for (phone of shown(); track $index) {
        @let number = formatPhoneNumber(phone.number, phone.countryCode);
        <zuv-list-item>
          <p class="zuv-line-primary">
            {{ number }}
            @if (phone.extension) {
              {{ 'mobile.person.extension' | translate: { number: phone.extension } }}
            }
          </p>
          <p class="zuv-line-tertiary">
            {{ phoneLabelOf(phone.type) | plaLocalizedString }}
            @if (phone.private) {
              · {{ 'pellora.Private' | translate }}
            }
          </p>
          @if (canEditAltPhoneNumber()) {
            <zuv-button
              slot="right"
              emphasis="low"
              iconOnly
              attr.aria-label="{{ 'pellora.Edit' | translate }} {{ number }}"
              (zuvMenuTrigger)="edit(phone)"
              ><zuv-icon slot="icon-only" name="edit"
            /></zuv-button>
          }
          @if (canDeleteAltPhoneNumber()) {
            <zuv-button
              slot="right"
              emphasis="low"
              iconOnly
              attr.aria-label="{{ 'pellora.RemoveButton' | translate }} {{ number }}"
              (zuvMenuTrigger)="phones.remove(employeeId(), phone)"
              ><zuv-icon slot="icon-only" name="trash"
            /></zuv-button>
          }
        </zuv-list-item>
      }
    </pla-infinite-list>
  `,
  styles: `
    /* With no change pending, the list comes right below its heading. */
    pla-section-heading + pla-pending-record-changes:empty + pla-infinite-list ::ng-deep .pla-surface:first-child {
      margin-top: 0;
    }
  `,
})
export class AltPhoneNumberViewComponent {
  private readonly store = inject(Store);
  private readonly navigation = inject(NavigationDataService);
  private readonly translation = inject(TranslationService);
  /**
   * Not private, because the template calls its remove method directly.
   */
  protected readonly phones = inject(AlternatePhoneNumbersService);

  readonly employeeId = input.required<EmployeeId>();
  /**
   * Has to be the profile of the same person as employeeId: the numbers are read from here, but
   * edits and removals are sent with that id.
   */
  readonly profile = input.required<EmployeeProfile>();
  /**
   * Also hides the heading, and with it the add and "view all" actions.
   */
  readonly showAll = input(false);
  /**
   * This and the next two permissions may be left out; undefined counts as not allowed and hides
   * the button.
   */
  readonly canAddAltPhoneNumber = input<boolean>();
  readonly canEditAltPhoneNumber = input<boolean>();
  readonly canDeleteAltPhoneNumber = input<boolean>();
  readonly addAlternatePhoneNumber = output();

  /**
   * The template can call only members of the class, hence the fields for this function and the
   * next.
   */
  protected readonly formatPhoneNumber = formatPhoneNumber;
  protected readonly phoneLabelOf = phoneLabelOf;
  protected readonly editAltPhoneJobCode = WorkflowJobCode.EEOtherPhone;
  readonly altPhoneNumbers = computed(() => getAltNumbers(this.profile()));
  /**
   * An end of undefined makes slice take the whole list. Of five numbers the short section shows
   * three, and of two it shows both.
   */
  protected readonly shown = computed(() =>
    this.altPhoneNumbers().slice(0, this.showAll() ? undefined : NUMBER_OF_ITEMS),
  );
  /**
   * Adding needs permission, but "view all" is there for everyone, even with few or no numbers.
   * Its count covers all alternates, not just those shown: with five it ends in "(5)" above three
   * rows.
   */
  protected readonly actions = computed((): AppBarAction[] => [
    ...(this.canAddAltPhoneNumber()
      ? [
          {
            label: { translationKey: 'pellora.Add' },
            isPrimary: true,
            handler: () => this.addAlternatePhoneNumber.emit(),
          },
        ]
      : []),
    this.viewAllAction(`${this.translation.instant('pellora.ViewAll')} (${this.altPhoneNumbers().length})`),
  ]);

  /**
   * Sends the whole phone along with the employee's id, so whatever handles the action needn't
   * look the number up.
   */
  protected edit(phone: PhoneNumber): void {
    this.store.dispatch(TappedEditAlternatePhoneNumbers({ employeeId: this.employeeId(), phone }));
  }

  /**
   * The label comes in translated and with its count, so it is passed as a value and not as a key.
   * For screen readers it is combined with the section's title, since "view all" alone doesn't
   * tell what is listed.
   */
  private viewAllAction(label: string): AppBarAction {
    const value = this.translation.instant('mobile.people.phone.alternates');
    return {
      label: { value: label },
      accessibleLabel: { translationKey: 'mobile.common.labelled', interpolateParams: { label, value } },
      isPrimary: true,
      handler: () => this.viewAll(),
    };
  }

  /**
   * Does nothing for a profile without an eeid. The route's parameter is called eeid but receives
   * the profile's id, which is the key that the target page needs to find the profile.
   */
  private viewAll(): void {
    // Profiles are kept under the complete id.
    if (this.profile().eeid)
      this.navigation.forward('AlternatePhoneNumbersPage', { params: { eeid: this.profile().id } });
  }
}
