import {
  Component,
  EventEmitter,
  Output,
  booleanAttribute,
  computed,
  inject,
  input,
  signal,
  type OnDestroy,
} from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { provideValueAccessor } from '@bindings/forms';
import { ZuvIcon, ZuvInputContainer, ZuvLabel, ZuvTextarea } from '@bindings/generated/elements';
import type { LocalizedString } from '@frame/contracts';
import { TranslatePipe, TranslationService } from '@frame/language';
import { map, takeWhile, tap } from 'rxjs';
import { OptionSelectorService } from '../option-selector/option-selector.service';
import {
  SelectorActionRole,
  SelectorMode,
  keyOf,
  sourceOf,
  type OptionSelectorConfiguration,
  type OptionValue,
  type OptionsSource,
  type SelectorOption,
} from '../option-selector/selector-configuration';
import { DisplayInputDirective } from './display-input.directive';
import { KitField } from './kit-field';

export interface HeldOption {
  label: LocalizedString | string;
  value: OptionValue;
}

const isOption = (held: unknown): held is HeldOption =>
  typeof held === 'object' && !!held && 'label' in held && 'value' in held;
const isAwaited = ({ options, optionsSource }: OptionSelectorConfiguration) => !options && !optionsSource;
const listOf = (held: unknown): unknown[] => [held].flat().filter(entry => entry != null && entry !== '');
let selectCount = 0;

/**
 * A field that opens the option selector. If its configuration has actions, they must write the selection into the
 * control. Otherwise, the control's value is that of the selected option, or a list of values. While the options are
 * loading, leave them undefined: the selector then opens as soon as they are there.
 */
@Component({
  selector: 'pla-select',
  imports: [DisplayInputDirective, TranslatePipe, ZuvIcon, ZuvInputContainer, ZuvLabel, ZuvTextarea],
  providers: [provideValueAccessor(() => SelectComponent)],
  host: { class: 'full-width', '(click)': 'presentSelector()' },
  template: `
    <zuv-input-container noBottomMargin>
      <zuv-label data-automation="pla-select-text-label"
        ><span [id]="labelId()">{{ label() }}</span></zuv-label
      >
      <!-- Long values and large text need more than one line. -->
      <zuv-textarea
        plaDisplayInput
        class="remove-extra-line select-input-display"
        data-automation="pla-select-input"
        [value]="inputValue()"
        [placeholder]="placeholder()"
        [required]="isRequired()"
        [disabled]="isDisabled()"
        [error]="isWrong()" />
      <zuv-icon slot="end" name="menu-caret-down" aria-hidden="true" />
    </zuv-input-container>
    <span
      class="down-arrow"
      role="button"
      aria-haspopup="dialog"
      [tabindex]="isDisabled() ? -1 : 0"
      [attr.aria-disabled]="isDisabled()"
      [attr.aria-label]="'pellora.Select' | translate"
      [attr.aria-describedby]="describedBy()"
      (keydown.enter)="openByKey($event)"
      (keydown.space)="openByKey($event)"></span>
    <span hidden [id]="valueId">{{ inputValue() }} {{ isRequired() ? ('pellora.Required' | translate) : '' }}</span>
  `,
  styleUrl: './picker-field.css',
  // Aligns the value and the arrow with those of the other pickers.
  styles: 'zuv-textarea { padding-top: 1px; } zuv-icon { margin-inline-end: calc(-1 * var(--zuv_ref_spacing_02)); }',
})
export class SelectComponent extends KitField<unknown> implements OnDestroy {
  private readonly selector = inject(OptionSelectorService);
  private readonly translation = inject(TranslationService);
  private timer?: ReturnType<typeof setTimeout>;

  readonly config = input<OptionSelectorConfiguration | null>();
  private readonly config$ = toObservable(this.config);
  /** Called each time the selector opens, instead of using `config`. */
  readonly getConfigFn = input<() => OptionSelectorConfiguration>();
  /** Has no effect: in the design system, labels are always above the value. */
  readonly placement = input('floating');
  readonly singleSelectAlwaysModal = input(false, { transform: booleanAttribute });
  readonly index = input<number>();
  /** Emits the selected option's value, or a list of values. */
  @Output() readonly optionSelected = new EventEmitter<OptionValue>();

  private readonly held = signal<unknown>(null);
  /** The labels of all options that the selector has shown, by value. Needed if the control holds only the value. */
  private readonly offered = signal<ReadonlyMap<OptionValue, LocalizedString>>(new Map());
  readonly inputValue = computed(() =>
    listOf(this.held())
      .map(entry => this.labelOf(entry))
      .join(', '),
  );

  protected readonly valueId = `pla-select-value-${selectCount++}`;
  protected readonly labelId = computed(() =>
    this.index() === undefined ? `${this.valueId}-label` : `pla-select-text-label-${this.index()}`,
  );
  /** Chromium doesn't notice when an empty text is filled, so it counts only once there is a value. */
  protected readonly describedBy = computed(() => {
    const hasValue = this.inputValue() || this.isRequired();
    return [this.labelId(), hasValue && this.valueId, this.formItem?.messageId].filter(Boolean).join(' ');
  });

  /** A value that the screen sets counts as the user's choice: the control becomes dirty and touched. */
  writeValue(value: unknown): void {
    clearTimeout(this.timer);
    this.held.set(value);
    const entries = listOf(value);
    if (!entries.length) return;
    if (entries.every(isOption)) this.timer = setTimeout(() => this.setValue(value as HeldOption | HeldOption[]));
    this.commit(value);
  }

  setValue(value: HeldOption | HeldOption[]): void {
    this.held.set(value);
    this.optionSelected.emit(Array.isArray(value) ? value.map(option => option?.value) : value.value);
    this.formItem?.updateItemClasses();
  }

  presentSelector(): void {
    if (this.isDisabled()) return;
    const config = this.getConfigFn()?.() ?? this.config();
    if (config) this.selector.show(this.complete(config), this.singleSelectAlwaysModal());
  }

  ngOnDestroy(): void {
    clearTimeout(this.timer);
  }

  protected openByKey(event: Event): void {
    event.preventDefault();
    this.presentSelector();
  }

  private labelOf(entry: unknown): string {
    const option = isOption(entry) ? entry : this.config()?.options?.find(({ value }) => value === entry);
    const label = option?.label ?? this.offered().get(entry) ?? String(entry);
    return typeof label === 'string' ? label : (this.translation.fromLocalizedStringInstant(label) ?? '');
  }

  /** If the options are still loading, follows the field's configuration until it has them. */
  private sourceFrom(config: OptionSelectorConfiguration): OptionsSource {
    if (!isAwaited(config)) return sourceOf(config);
    const options$ = this.config$.pipe(
      map(now => now?.options),
      takeWhile(options => !options, true),
    );
    return { ...sourceOf(config), items: () => options$, loading: () => options$.pipe(map(options => !options)) };
  }

  private complete(config: OptionSelectorConfiguration): OptionSelectorConfiguration {
    const source = this.sourceFrom(config);
    const remember = (options: readonly SelectorOption[] = []) =>
      this.offered.update(known => new Map([...known, ...options.map(({ value, label }) => [value, label] as const)]));
    const apply = (selection: OptionValue[]) => {
      const isMulti = config.mode === SelectorMode.MULTI_SELECT;
      const value = isMulti ? selection : selection[0].value;
      this.held.set(value);
      this.commit(value);
      this.optionSelected.emit(value);
    };
    return {
      title: { value: this.label() ?? '' },
      selectedValues: listOf(this.held()).map(entry =>
        keyOf(config, { label: {}, value: isOption(entry) ? entry.value : entry }),
      ),
      // The control's validators decide whether an answer is needed.
      mayBeEmpty: true,
      ...config,
      options: undefined,
      optionsSource: {
        items: () => source.items().pipe(tap(items => remember(items ?? []))),
        loading: () => source.loading(),
        hasMore: () => source.hasMore(),
        error: () => source.error(),
        loadMore: () => source.loadMore(),
        refreshData: () => source.refreshData(),
      },
      actions: config.actions ?? [
        { label: { translationKey: 'pellora.Cancel' }, role: SelectorActionRole.Cancel },
        { label: { translationKey: 'pellora.Done' }, isPrimary: true, handler: apply },
      ],
    };
  }
}
