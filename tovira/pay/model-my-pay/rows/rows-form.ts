import { afterNextRender, DestroyRef, Directive, ElementRef, inject, Injector, signal, viewChild } from '@angular/core';
import { FormControl, FormGroup, Validators, type AbstractControl } from '@angular/forms';
import { TranslationService } from '@frame/language';
import { FormMessagesDirective } from '@tovira/ui';

export type RowGroup<Row> = FormGroup<{ [Field in keyof Row]: FormControl<Row[Field]> }>;

/** One control for each field of the record. */
export function rowGroupOf<Row extends { description: string }>(row: Row): RowGroup<Row> {
  const controls = Object.entries(row).map(
    ([name, value]) => [name, new FormControl(value, { nonNullable: true })] as const,
  );
  const group = new FormGroup(Object.fromEntries(controls));
  group.controls['description'].addValidators([Validators.required, Validators.pattern(/\S/)]);
  return group as unknown as RowGroup<Row>;
}

/** A field that is not shown must not keep the form invalid. */
export const enableIf = (isShown: boolean, ...controls: AbstractControl[]) =>
  controls.forEach(control => (isShown ? control.enable() : control.disable()));

/**
 * What the earnings and the deductions share: limits, messages, and telling screen readers of added and deleted rows.
 */
@Directive()
export abstract class RowsForm {
  protected readonly translation = inject(TranslationService);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);
  private readonly messages = viewChild.required(FormMessagesDirective);
  private timer?: ReturnType<typeof setTimeout>;

  readonly AMOUNT_MAX_VALUE = 9999999999.99;
  readonly ALWAYS_TWO_DECIMAL_PLACES = '1.2-2';
  readonly ALWAYS_FOUR_DECIMAL_PLACES = '1.4-4';
  readonly descriptionMaxLength = 40;
  /** Only ever grows, so that a new row doesn't get the id of a deleted one. */
  currentMaxRecordId = -1;
  protected readonly status = signal('');

  constructor() {
    inject(DestroyRef).onDestroy(() => clearTimeout(this.timer));
    afterNextRender(() => this.setErrorMessages());
  }

  abstract setErrorMessages(): void;

  /** @param labels the translation keys of the labels, by control name */
  protected setRequiredMessages(labels: Record<string, string>): void {
    const required = (key: string) =>
      this.translation.instant('mobile.pay.modelMyPay.validation.required', { label: this.translation.instant(key) });
    this.messages().configureMessages(
      Object.fromEntries(Object.entries(labels).map(([name, key]) => [name, { required: required(key) }])),
    );
    this.messages().configureMessages({
      description: { pattern: this.translation.instant('mobile.pay.modelMyPay.validation.invalidDescription') },
    });
  }

  protected announceAdded(recordId: number, status: string): void {
    this.announce(500, status, [`[data-record="${recordId}"] zuv-input input`], true);
  }

  /** @param ids of the elements that may take the focus, the best first */
  protected announceDeleted(status: string, ids: string[]): void {
    this.announce(
      0,
      status,
      ids.flatMap(id => [`#${id} button`, `#${id}`]),
    );
  }

  private announce(delay: number, status: string, selectors: string[], sparesTyping = false): void {
    const focusAndTell = () => {
      const isTyping = sparesTyping && this.host.ownerDocument.activeElement instanceof HTMLInputElement;
      if (!isTyping)
        selectors
          .map(selector => this.host.querySelector<HTMLElement>(selector))
          .find(Boolean)
          ?.focus();
      this.status.set(status);
    };
    clearTimeout(this.timer);
    this.timer = setTimeout(() => afterNextRender(focusAndTell, { injector: this.injector }), delay);
  }
}
