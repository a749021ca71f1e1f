/*
 * Shows a person's names, contact details and name pronunciation from its inputs alone, in two
 * sections that each depend on a view right of their own. It loads and stores nothing: the button
 * in a heading emits an output, and the parent decides what opens. Computed signals derive the
 * displayed values from the inputs, and the same check for an existing pronunciation picks both
 * the text and the button of the second section.
 */
import { Component, computed, input, output } from '@angular/core';
import type { EmployeeProfile } from '@tovira/core/people';
import { PlaSharedModule, type AppBarAction } from '@tovira/ui';
import { formatAddress } from '../format-address';
import { formatPhoneNumber } from '@tovira/ui/formats/phone-number';
import { playableOf } from '../pronunciation/name-pronunciation.service';
import type { NamePronunciation } from '../records/records-api';
import { addressLabelOf, phoneLabelOf } from './labels';

@Component({
  selector: 'pla-personal-info-view',
  imports: [PlaSharedModule],
  template: `
    @let shown = profile();
    @if (canViewPersonalInfo()) {
      <pla-section-heading [label]="'mobile.people.nameAndContact' | translate" [actions]="editActions()" />
      <div class="pla-surface pla-divided">
        <pla-detail [label]="'pellora.Name' | translate"
          >{{ shown.firstName }} {{ shown.middleName }} {{ shown.lastName }}</pla-detail
        >
        @if (shown.preferredName) {
          <pla-detail [label]="'pellora.PreferredName' | translate">{{ shown.preferredName }}</pla-detail>
        }
        @for (email of shown.emails; track $index) {
          <pla-detail [label]="email.type | plaEmailLabel">{{ email.address }}</pla-detail>
        }
        @for (phone of primaryPhones(); track $index) {
          <pla-detail [label]="phoneLabelOf(phone.type) | plaLocalizedString">
            {{ formatPhoneNumber(phone.number, phone.countryCode) }}
            @if (phone.extension) {
              <div>{{ 'mobile.person.extension' | translate: { number: phone.extension } }}</div>
            }
          </pla-detail>
        }
        @for (address of shown.addresses; track $index) {
          <pla-detail [label]="addressLabelOf(address.type) | plaLocalizedString">{{
            formatAddress(address)
          }}</pla-detail>
        }
      </div>
    }
    @if (canViewNamePronunciation()) {
      <pla-section-heading
        [label]="'mobile.people.namePronunciation.root' | translate"
        [actions]="pronunciationActions()" />
      <div class="pla-surface pla-divided">
        @if (!canViewPersonalInfo()) {
          <pla-detail [label]="'pellora.Name' | translate">{{ shown.firstName }} {{ shown.lastName }}</pla-detail>
        }
        <zuv-list-item tabindex="-1">
          <zuv-icon slot="left" name="microphone" />
          @if (!hasNamePronunciation()) {
            <p class="zuv-line-tertiary">{{ 'mobile.people.namePronunciation.none' | translate }}</p>
          } @else {
            <h3 class="zuv-line-primary">
              {{ spelling() || ('mobile.people.namePronunciation.voiceRecording' | translate) }}
            </h3>
          }
        </zuv-list-item>
        @if (recording(); as recording) {
          <div class="pla-padded">
            <audio
              controls
              [src]="recording"
              [attr.aria-label]="'mobile.people.namePronunciation.voiceRecording' | translate"></audio>
          </div>
        }
      </div>
    }
  `,
  styles: 'audio { width: 100%; } h3 { margin: 0; }',
})
export class PersonalInfoViewComponent {
  /**
   * Required inputs throw when they are read before the parent has bound them, so read this one in
   * the template or in a computed signal, not in the constructor.
   */
  readonly profile = input.required<EmployeeProfile>();
  /**
   * The four rights have no default. Until the parent passes true they are undefined, which hides
   * the section or button concerned.
   */
  readonly canViewPersonalInfo = input<boolean>();
  readonly canEditPersonalInfo = input<boolean>();
  readonly canViewNamePronunciation = input<boolean>();
  readonly canEditNamePronunciation = input<boolean>();
  readonly namePronunciation = input<NamePronunciation>();
  readonly editPersonalInfo = output();
  readonly editNamePronunciation = output();

  /**
   * A template reaches only members of its class, so the imported functions are repeated as
   * fields.
   */
  protected readonly formatAddress = formatAddress;
  protected readonly formatPhoneNumber = formatPhoneNumber;
  protected readonly phoneLabelOf = phoneLabelOf;
  protected readonly addressLabelOf = addressLabelOf;
  /**
   * Numbers without the `primary` flag are left out. The result is undefined if the profile has no
   * list, and the template's loop draws nothing for that.
   */
  protected readonly primaryPhones = computed(() => this.profile().phoneNumbers?.filter(({ primary }) => primary));
  /**
   * Drops a missing half before joining, so a first name alone gets no trailing space. If both are
   * missing the text is empty, and the template falls back to the general label for a recording.
   */
  protected readonly spelling = computed(() =>
    [this.namePronunciation()?.phoneticFirstName, this.namePronunciation()?.phoneticLastName].filter(Boolean).join(' '),
  );
  protected readonly recording = computed(() => playableOf(this.namePronunciation()?.recording));
  /**
   * Either part is enough: a recording without a spelling counts, and so does a spelling without a
   * recording.
   */
  readonly hasNamePronunciation = computed(() => !!(this.spelling() || this.recording()));

  /**
   * An empty array leaves the heading without a button.
   */
  protected readonly editActions = computed(() =>
    this.canEditPersonalInfo()
      ? [action('pellora.Edit', 'mobile.profile.editPersonalInfo', () => this.editPersonalInfo.emit())]
      : [],
  );
  /**
   * Depends on the pronunciation as well as on the right, so the button changes from adding to
   * editing once the parent passes a spelling or a recording.
   */
  protected readonly pronunciationActions = computed(() => {
    if (!this.canEditNamePronunciation()) return [];
    const edit = () => this.editNamePronunciation.emit();
    return [
      this.hasNamePronunciation()
        ? action('pellora.Edit', 'mobile.people.namePronunciation.editPronunciation', edit)
        : action('pellora.Add', 'mobile.people.namePronunciation.addPronunciation', edit),
    ];
  });
}

/**
 * `description` names the thing to be edited, for assistive technology. The visible label can't do
 * that, since both sections may show the same 'pellora.Edit'.
 */
function action(label: string, description: string, handler: () => void): AppBarAction {
  return {
    label: { translationKey: label },
    accessibleLabel: { translationKey: description },
    isPrimary: true,
    handler,
  };
}
