/*
 * Shows one field of a request as a row: the new value with the replaced one below it, or a photo.
 * For a photo the new value is a link, which runs from `photoHref` through a download at the
 * gateway into `photo`; `photoFailed` and `photoUrl` are read from that one signal. A failure is
 * shown in the row and also reported to the parent as a banner.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { TranslationService } from '@frame/language';
import { PlaSharedModule, type BannerData } from '@tovira/ui';
import { catchError, of, switchMap } from 'rxjs';
import { objectUrl } from '../../object-url';
import { GatewayLinksService } from '../../gateway-links.service';
import { PHOTO_FIELD_TYPE, isUnchanged, type InboxFieldStatus, type InboxValue } from '../inbox-api';

/**
 * A value of its own for a failed download, which can't be confused with a photo's URL or with the
 * `null` of a field that has no link.
 */
const FAILED = Symbol();

/** One field of a request: its new value, and the one that it replaces. */
@Component({
  selector: 'pla-inbox-detail-change',
  imports: [PlaSharedModule],
  host: {
    class: 'pla-row',
    '[hidden]': 'isUnchanged() && !showWhenUnchanged()',
    '[attr.data-automation]': 'fieldId()',
  },
  template: `
    @if (!isPhoto()) {
      <p class="name">{{ name() }}</p>
      <p class="value">{{ textOf(newValue()) || '-' }}</p>
      @if (!isUnchanged() && textOf(oldValue()); as oldValue) {
        <p>{{ 'mobile.inbox.simpleRowSubValue' | translate: { oldValue } }}</p>
      }
    } @else if (photoFailed()) {
      <p>{{ 'mobile.people.photoLoadFail' | translate }}</p>
    } @else {
      <h3 class="value">{{ 'pellora.Submitted' | translate }}</h3>
      @if (photoHref()) {
        <pla-icon-photo [attr.aria-label]="name()" [photo]="photoUrl()" />
      } @else {
        <p>{{ 'mobile.people.photoRemoved' | translate }}</p>
      }
    }
  `,
  styles: `
    :host(:not([hidden])) {
      display: block;
    }
    p,
    h3 {
      margin: 0;
      color: var(--pla-quiet);
      font-size: 0.875rem;
    }
    .value {
      color: inherit;
      font-size: 1rem;
      white-space: pre-line;
    }
    .name {
      font-size: 0.8125rem;
    }
  `,
})
export class InboxDetailChangeComponent {
  private readonly links = inject(GatewayLinksService);
  private readonly translation = inject(TranslationService);

  readonly name = input.required<string>();
  readonly oldValue = input<InboxValue>();
  readonly newValue = input<InboxValue>();
  readonly showWhenUnchanged = input(false);
  readonly fieldId = input<string>();
  readonly fieldType = input<string>();
  readonly fieldStatus = input<InboxFieldStatus>();
  readonly errorOnChange = output<BannerData>();

  /**
   * The call reaches the imported function, not this field, which would need `this`. The host is
   * hidden by its result unless the parent sets `showWhenUnchanged`.
   */
  protected readonly isUnchanged = computed(() =>
    isUnchanged({
      type: this.fieldType(),
      status: this.fieldStatus(),
      oldValue: this.oldValue(),
      newValue: this.newValue(),
    }),
  );
  protected readonly isPhoto = computed(() => this.fieldType() === PHOTO_FIELD_TYPE);
  /**
   * Empty for other fields, which therefore download nothing, and for a photo without a new value,
   * which the template reports as removed.
   */
  protected readonly photoHref = computed(() => (this.isPhoto() ? this.textOf(this.newValue()) : ''));

  /**
   * `toObservable` first emits after the inputs are set, so `photo` is undefined until then and
   * while the first download runs. `switchMap` drops a running download when the link changes.
   */
  private readonly photo = toSignal(
    toObservable(this.photoHref).pipe(switchMap(href => (href ? this.fetchPhoto(href) : of(null)))),
  );
  protected readonly photoFailed = computed(() => this.photo() === FAILED);
  protected readonly photoUrl = computed(() => {
    const photo = this.photo();
    // Undefined, `null` and `FAILED` all become `null` here; the template checks for the failure
    // before it uses this.
    return typeof photo === 'string' ? photo : null;
  });

  protected textOf(value: InboxValue | undefined): string {
    // `false` is a value and reads as a translated "no". Only null and undefined become an empty
    // text, for which the template shows "-" as the new value and leaves out the line of the old
    // one.
    if (typeof value !== 'boolean') return String(value ?? '');
    return this.translation.instant(value ? 'pellora.Yes' : 'pellora.No');
  }

  private fetchPhoto(href: string) {
    return this.links.getBlob(href).pipe(
      switchMap(objectUrl),
      catchError(() => {
        // Caught inside the inner stream: the outer one lives on, so a later link is still
        // downloaded. This covers a failed download as well as a failure in `objectUrl`.
        this.errorOnChange.emit({ mode: 'error', messageTranslations: [{ id: 'mobile.people.photoLoadFail' }] });
        return of(FAILED);
      }),
    );
  }
}
