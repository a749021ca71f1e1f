/*
 * Renders one licence in three ways: a badge for its expiry, a row for a list and a panel of
 * details. Row and panel hand their licence on to the badge, which works out its state through
 * `expiryOf`. None of them loads or changes data; the row reports a click through its output and
 * leaves the reaction to its parent.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { DeviceDetailsService } from '@frame/device';
import { PlaSharedModule } from '@tovira/ui';
import type { License } from './licenses-api';
import { expiryOf } from './licenses.service';

/** Shows, with an icon and a text, that a licence has expired or will expire soon. */
@Component({
  selector: 'pla-license-expiry',
  imports: [PlaSharedModule],
  template: `
    @if (expiry(); as expiry) {
      @let isExpired = expiry === 'expired';
      <pla-status [tone]="isExpired ? 'danger' : 'warning'">
        <zuv-icon
          color="currentColor"
          [class.ios]="isIOS"
          [name]="isExpired ? 'error-filled' : 'warning'"
          [customSize]="1"
          [iconAriaLabel]="
            (isExpired ? 'mobile.people.licenses.licenseIsExpired' : 'mobile.people.licenses.licenseIsExpiring')
              | translate
          " />
        <span aria-hidden="true">{{
          (isExpired ? 'mobile.licenses.expired' : 'mobile.licenses.expiring') | translate
        }}</span>
      </pla-status>
    }
  `,
  styles: 'pla-status { display: inline-flex; align-items: center; gap: var(--zuv_ref_spacing_04); }',
})
export class LicenseExpiryComponent {
  readonly license = input.required<License>();

  protected readonly isIOS = inject(DeviceDetailsService).isIOS();
  /**
   * Null hides the whole badge. `expiryOf` takes the current day at the moment of computing, and
   * the signal computes again only when a different licence object is passed in.
   */
  protected readonly expiry = computed(() => expiryOf(this.license()));
}

/**
 * A type without a description gets a general label instead. Without a renewal date the second
 * line says that there is no expiry, and the badge stays hidden because `expiryOf` returns null.
 */
@Component({
  selector: 'pla-license-list-item',
  imports: [LicenseExpiryComponent, PlaSharedModule],
  template: `
    <zuv-list-item [selected]="selected()" (zuvListItemClicked)="chosen.emit()">
      <p class="zuv-line-primary">
        {{ license().type.description || ('mobile.licenses.licenseOrCertification' | translate) }}
      </p>
      <p class="zuv-line-tertiary">
        {{
          (license().dateRenewal ? 'mobile.licenses.renewBy' : 'mobile.licenses.noExpiry')
            | translate: { date: license().dateRenewal | plaDate: 'longDate' }
        }}
      </p>
      <pla-license-expiry [license]="license()" />
      <zuv-icon slot="right" name="menu-caret-right" flipRtl />
    </zuv-list-item>
  `,
  styles: ':host { display: block; }',
})
export class LicenseListItemComponent {
  readonly license = input.required<License>();
  readonly selected = input(false);
  /**
   * Carries no value, since the parent knows which licence it gave to this row.
   */
  readonly chosen = output();
}

/**
 * The renewal entry, with the badge inside it, is left out for a licence without `dateRenewal`.
 * The other entries stay even if their value is empty.
 */
@Component({
  selector: 'pla-license-details',
  imports: [LicenseExpiryComponent, PlaSharedModule],
  template: `
    @let shown = license();
    <pla-section-heading [label]="shown.type.description || ('mobile.licenses.licenseOrCertification' | translate)" />
    <div class="pla-surface pla-divided">
      @if (shown.dateRenewal) {
        <pla-detail [label]="'mobile.licenses.dateRenewal' | translate"
          >{{ shown.dateRenewal | plaDate: 'longDate' }} <pla-license-expiry [license]="shown"
        /></pla-detail>
      }
      <pla-detail [label]="'mobile.licenses.dateReceived' | translate">{{
        shown.dateReceived | plaDate: 'longDate'
      }}</pla-detail>
      <pla-detail [label]="'mobile.licenses.number' | translate">{{ shown.number }}</pla-detail>
      <pla-detail [label]="'mobile.licenses.provider' | translate">{{ shown.provider }}</pla-detail>
    </div>
  `,
})
export class LicenseDetailsComponent {
  readonly license = input.required<License>();
}
