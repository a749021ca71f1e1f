import { NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectorRef,
  Component,
  ElementRef,
  ViewEncapsulation,
  booleanAttribute,
  computed,
  contentChild,
  effect,
  inject,
  input,
  signal,
  viewChild,
  type AfterContentChecked,
  type OnDestroy,
} from '@angular/core';
import { NgControl, type AbstractControl, type ValidationErrors } from '@angular/forms';
import { markTextField } from '@bindings/aria.directive';
import { ZuvAssistiveMessage, ZuvInput, ZuvInputContainer, ZuvSelect, ZuvTextarea } from '@bindings/generated/elements';
import { LanguageService, TranslationService } from '@frame/language';
import { isObservable, take, type Subscription } from 'rxjs';
import { defaultMessageOf } from './default-messages';
import {
  FormMessagesDirective,
  type FieldMessage,
  type FieldMessages,
  type MessageField,
} from './form-messages.directive';

/** A control inside a `pla-form-item`. */
interface FormItemControl extends AbstractControl {
  formItem?: FormItemComponent;
}

type Field = HTMLElement & { value?: unknown; checked?: unknown; error?: boolean; required?: boolean };

const WIDTHS: Record<string, number> = { full: 100, small: 20, medium: 40, large: 60 };
const FOCUSABLE = '[tabindex="0"], :is(input, textarea):not([type="hidden"], [tabindex="-1"]), button';
let itemCount = 0;

/** A field of a form with its frame, its state, its error message, and hints, which are the paragraphs inside. */
@Component({
  selector: 'pla-form-item',
  imports: [NgTemplateOutlet, ZuvAssistiveMessage, ZuvInputContainer],
  // The styles also apply to projected hints and fields.
  encapsulation: ViewEncapsulation.None,
  host: {
    '[class.item-valid]': 'state() === "valid"',
    '[class.item-invalid]': 'state() === "invalid"',
    '[style.--pla-field-width]': 'width() + "%"',
    '(zuvChange)': 'followEdit()',
    '(zuvCheckboxChanged)': 'followEdit()',
  },
  template: `
    <ng-template #field><ng-content /></ng-template>
    @if (needsFrame()) {
      <zuv-input-container noBottomMargin><ng-container [ngTemplateOutlet]="field" /></zuv-input-container>
    } @else {
      <ng-container [ngTemplateOutlet]="field" />
    }
    @if (showMessage()) {
      <div #messageBlock class="item-message" [id]="messageId">
        @if (isWrong() && message()) {
          <zuv-assistive-message type="error" [attr.role]="isFoundBySubmit() ? 'none' : 'alert'"
            ><p>{{ message() }}</p></zuv-assistive-message
          >
        }
        <ng-content select="p" />
      </div>
    }
  `,
  styles: `
    pla-form-item {
      display: block;
      min-width: 0;
      margin-bottom: var(--zuv_ref_spacing_16);
      scroll-margin-block: 3rem;
    }

    pla-form-item zuv-input-container.zuv-input-maximum {
      min-width: 0;
      margin-bottom: 0;
    }

    pla-form-item .item-message > * {
      margin: 0.375rem 0.625rem 0;
    }

    pla-form-item .item-message > p {
      color: var(--pla-quiet);
      font-size: 0.875rem;
    }

    pla-form-item zuv-assistive-message p {
      margin: 0;
    }

    /* A switch or checkbox is in one row with its label, as in a list. */
    :root pla-form-item > zuv-switch {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: var(--zuv_ref_spacing_16);
      margin-inline: 0;
      padding-inline: 0;
    }

    @media (min-width: 600px) {
      pla-form-item {
        max-width: max(var(--pla-field-width), 10rem);
      }
    }
  `,
})
export class FormItemComponent implements MessageField, AfterContentChecked, OnDestroy {
  private readonly form = inject(FormMessagesDirective, { optional: true });
  private readonly translation = inject(TranslationService);
  private readonly languages = inject(LanguageService);
  private readonly changes = inject(ChangeDetectorRef);
  readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** On wide screens: "full", "large", "medium" or "small". */
  readonly size = input('');
  /** Adds a frame around a `zuv-input`, `zuv-textarea` or `zuv-select` that has none. Other fields bring their own. */
  readonly wrapInItem = input(true, { transform: booleanAttribute });
  readonly showMessage = input(true, { transform: booleanAttribute });
  /** Marks the field as required. */
  readonly required = input(false, { transform: booleanAttribute });
  /** Error messages for this field. They override those of the form. */
  readonly messages = input<FieldMessages>();

  readonly control = contentChild(NgControl);
  readonly inputEl = contentChild<NgControl, ElementRef<Field>>(NgControl, { read: ElementRef });
  /** The kit's own fields (`pla-...`) read the state from the form item instead. */
  private readonly zuvField = computed(() => {
    const field = this.inputEl()?.nativeElement;
    return field?.localName.startsWith('zuv-') ? field : undefined;
  });
  private readonly ownFrame = contentChild(ZuvInputContainer);
  private readonly textInput = contentChild(ZuvInput);
  private readonly textarea = contentChild(ZuvTextarea);
  private readonly select = contentChild(ZuvSelect);
  private readonly messageBlock = viewChild<ElementRef<HTMLElement>>('messageBlock');

  readonly messageId = `pla-form-item-message-${itemCount++}`;
  readonly width = computed(() => WIDTHS[this.size()] ?? 100);
  readonly message = signal('');
  /** For forms that adapt their layout to the messages. */
  get hasMessage(): boolean {
    return !!this.messageBlock()?.nativeElement.querySelector('p');
  }

  protected readonly state = signal<'valid' | 'invalid' | null>(null);
  /** Whether the field is displayed as invalid. */
  readonly isWrong = computed(() => this.state() === 'invalid');
  /**
   * Whether the error was found on submit, before the user changed the field. Then its message isn't an alert: screen
   * readers would read all messages at once. Instead, they read a field's message when it gets the focus, and the first
   * invalid field gets it right away.
   */
  protected readonly isFoundBySubmit = signal(false);
  /** A field with several parts sets this until the user has filled in all of them, or left it. Then errors are shown. */
  readonly isBeingFilledIn = signal(false);
  protected readonly needsFrame = computed(
    () => this.wrapInItem() && !this.ownFrame() && !!(this.textInput() ?? this.textarea() ?? this.select()),
  );

  private attached: FormItemControl | null = null;
  private events?: Subscription;
  private messageStream?: Subscription;
  private lastErrors: ValidationErrors | null = null;
  private lastValue: unknown;

  constructor() {
    this.form?.add(this);
    effect(() => this.updateMessage());
    effect(() => {
      const isWrong = this.isWrong();
      // Date fields set `aria-invalid` on their parts themselves.
      const inputs = this.element.querySelectorAll<HTMLZuvInputElement>('zuv-input:not(.zuv-date-input)');
      for (const input of inputs) void markTextField(input, 'aria-invalid', isWrong);
    });
    effect(onCleanup => {
      const field = this.zuvField();
      if (!field || !this.required()) return;
      field.required = true;
      onCleanup(() => (field.required = false));
    });
    effect(() => {
      const field = this.zuvField();
      if (!field) return;
      if (!this.showMessage() && this.ownFrame()) return;
      // Groups would show a second error message.
      if (!/^zuv-(radio|checkbox)-group$/.test(field.localName)) field.error = this.isWrong();
      if (!field.hasAttribute('aria-describedby')) field.setAttribute('aria-describedby', this.messageId);
    });
  }

  get value(): unknown {
    const field = this.inputEl()?.nativeElement;
    if (!field) return false;
    return 'checked' in field ? field.checked : field.value;
  }

  /** Screens may replace their form groups, and change controls without emitting events. */
  ngAfterContentChecked(): void {
    const control = this.control()?.control ?? null;
    if (control !== this.attached) this.attach(control);
    this.updateItemClasses();
  }

  ngOnDestroy(): void {
    const control = this.attached;
    // Angular removes the field's validators, but doesn't validate the control again.
    queueMicrotask(() => control?.updateValueAndValidity({ emitEvent: false }));
    this.attach(null);
    this.messageStream?.unsubscribe();
    this.form?.remove(this);
  }

  clearErrors(): void {
    this.attached?.setErrors(null);
    this.state.set(null);
  }

  setMessage(message: FieldMessage | null | undefined): void {
    this.messageStream?.unsubscribe();
    if (isObservable(message)) this.messageStream = message.pipe(take(1)).subscribe(text => this.message.set(text));
    else this.message.set(message ?? '');
  }

  updateItemClasses(): void {
    const control = this.attached;
    if (!control) return;
    // The form was reset.
    if (control.untouched) this.isFoundBySubmit.set(false);
    const isNew = (control.pristine || this.isBeingFilledIn()) && !this.isFoundBySubmit();
    if (control.valid || isNew || control.disabled) this.state.set('valid');
    else if (control.invalid) this.state.set('invalid');
    if (control.errors === this.lastErrors) return;
    this.lastErrors = control.errors;
    this.updateMessage();
  }

  updateMessage(): void {
    const texts = { ...this.form?.messagesOf(this.control()?.path ?? []), ...this.messages() };
    const errors = this.attached?.errors;
    if (!errors) return;
    // A value that can't be parsed is null, so "required" applies as well, but wouldn't tell the user what is wrong.
    const isUnreadable = errors['number'] || errors['date'] || errors['time'];
    const key = Object.keys(errors).find(key => texts[key] && !(isUnreadable && key === 'required'));
    const fallback = () => defaultMessageOf(errors, this.languages.getCurrentLanguage());
    this.setMessage(key ? texts[key] : this.translation.fromLocalizedStringInstant(fallback()));
  }

  revealError(): boolean {
    if (!this.attached?.invalid) return false;
    this.attached.markAsTouched();
    if (!this.isWrong()) this.isFoundBySubmit.set(true);
    this.updateItemClasses();
    // The message must be in the DOM before the field gets the focus.
    this.changes.detectChanges();
    return true;
  }

  focus(): void {
    // The parts of a date field are in a shadow root.
    const date = this.element.querySelector<HTMLElement & { setFocus(): Promise<void> }>('zuv-input.zuv-date-input');
    if (date) void date.setFocus();
    else this.focusable()?.focus({ preventScroll: true });
    this.element.scrollIntoView?.({ block: 'nearest' });
  }

  private focusable(): HTMLElement | null {
    const field = this.element.querySelector<HTMLElement>(FOCUSABLE);
    const radioGroup = field?.matches('[type="radio"]') && field.closest<HTMLElement>('[role="radiogroup"]');
    if (!radioGroup) return field;
    // The error message describes the group, and not its first radio button.
    radioGroup.tabIndex = -1;
    return radioGroup;
  }

  protected followEdit(): void {
    const control = this.attached;
    // The elements also emit a change when the form sets their value.
    if (!control || !this.element.matches(':focus-within')) return;
    const { value } = this;
    if (value === this.lastValue) return;
    this.lastValue = value;
    this.isFoundBySubmit.set(false);
    control.markAsTouched();
    // With `updateOn: 'blur'`, hides the error until the new value is validated on blur.
    if (control.updateOn === 'blur' && value !== control.value) this.clearErrors();
  }

  private attach(control: FormItemControl | null): void {
    this.events?.unsubscribe();
    if (this.attached?.formItem === this) delete this.attached.formItem;
    this.attached = control;
    if (!control) return;
    control.formItem = this;
    this.events = control.events.subscribe(() => this.updateItemClasses());
  }
}
