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
  type AfterViewChecked,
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

/** A control that stands in a `pla-form-item`. */
export interface FormItemControl extends AbstractControl {
  formItem?: FormItemComponent;
}

type Field = HTMLElement & { value?: unknown; checked?: unknown; error?: boolean; required?: boolean };

const WIDTHS: Record<string, number> = { full: 100, small: 20, medium: 40, large: 60 };
const FOCUSABLE = '[tabindex="0"], :is(input, textarea):not([type="hidden"], [tabindex="-1"]), button';
let itemCount = 0;

/** One field of a form: its frame, its state, its error message, and the paragraphs in it as hints. */
@Component({
  selector: 'pla-form-item',
  imports: [NgTemplateOutlet, ZuvAssistiveMessage, ZuvInputContainer],
  // The hints and fields inside belong to the screen's template.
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

    /* Its text is the label: both in a row, as in a list. */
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
export class FormItemComponent implements MessageField, AfterContentChecked, AfterViewChecked, OnDestroy {
  private readonly form = inject(FormMessagesDirective, { optional: true });
  private readonly translation = inject(TranslationService);
  private readonly languages = inject(LanguageService);
  private readonly changes = inject(ChangeDetectorRef);
  readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** On wide screens: "full", "large", "medium" or "small". */
  readonly size = input('');
  /** Draws the frame around a bare `zuv-input`, `zuv-textarea` or `zuv-select`. Other fields never get a second one. */
  readonly wrapInItem = input(true, { transform: booleanAttribute });
  readonly showMessage = input(true, { transform: booleanAttribute });
  /** Marks the field as required. */
  readonly required = input(false, { transform: booleanAttribute });
  /** Texts for this field's errors; they win over those of the form. */
  readonly messages = input<FieldMessages>();

  readonly control = contentChild(NgControl);
  readonly inputEl = contentChild<NgControl, ElementRef<Field>>(NgControl, { read: ElementRef });
  private readonly ownFrame = contentChild(ZuvInputContainer);
  private readonly textInput = contentChild(ZuvInput);
  private readonly textarea = contentChild(ZuvTextarea);
  private readonly select = contentChild(ZuvSelect);
  private readonly messageBlock = viewChild<ElementRef<HTMLElement>>('messageBlock');

  readonly messageId = `pla-form-item-message-${itemCount++}`;
  readonly width = computed(() => WIDTHS[this.size()] ?? 100);
  readonly message = signal('');
  hasMessage = false;
  protected readonly state = signal<'valid' | 'invalid' | null>(null);
  /** The field is drawn as wrong. */
  readonly isWrong = computed(() => this.state() === 'invalid');
  /**
   * A submit found the error, before any input. Screen readers hear the message of the first wrong field, which gets the
   * focus, and the others' when the user comes to them: as alerts, all would be read out at once.
   */
  protected readonly isFoundBySubmit = signal(false);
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
      // A date marks its parts itself.
      const inputs = this.element.querySelectorAll<HTMLZuvInputElement>('zuv-input:not(.zuv-date-input)');
      for (const input of inputs) void markTextField(input, 'aria-invalid', isWrong);
    });
    effect(() => {
      // The kit's own fields ask the item themselves.
      const field = this.inputEl()?.nativeElement;
      if (!field?.localName.startsWith('zuv-')) return;
      if (this.required()) field.required = true;
      if (!this.showMessage() && this.ownFrame()) return;
      // A group would add a message of its own.
      if (!/^zuv-(radio|checkbox)-group$/.test(field.localName)) field.error = this.isWrong();
      if (!field.hasAttribute('aria-describedby')) field.setAttribute('aria-describedby', this.messageId);
    });
  }

  get value(): unknown {
    const field = this.inputEl()?.nativeElement;
    if (!field) return false;
    return 'checked' in field ? field.checked : field.value;
  }

  /** Screens replace their form groups, and change controls without events. */
  ngAfterContentChecked(): void {
    const control = this.control()?.control ?? null;
    if (control !== this.attached) this.attach(control);
    this.updateItemClasses();
  }

  ngAfterViewChecked(): void {
    this.hasMessage = !!this.messageBlock()?.nativeElement.querySelector('p');
  }

  ngOnDestroy(): void {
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
    const isNew = control.pristine && !this.isFoundBySubmit();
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
    // What cannot be read counts as empty, but "required" would not tell the user what is wrong.
    const isUnreadable = errors['number'] || errors['date'];
    const key = Object.keys(errors).find(key => texts[key] && !(isUnreadable && key === 'required'));
    const fallback = () => defaultMessageOf(errors, this.languages.getCurrentLanguage());
    this.setMessage(key ? texts[key] : this.translation.fromLocalizedStringInstant(fallback()));
  }

  revealError(): boolean {
    if (!this.attached?.invalid) return false;
    this.attached.markAsTouched();
    if (!this.isWrong()) this.isFoundBySubmit.set(true);
    this.updateItemClasses();
    // The field is described by its message when it gets the focus.
    this.changes.detectChanges();
    return true;
  }

  focus(): void {
    // The parts of a date lie in a shadow root.
    const date = this.element.querySelector<HTMLElement & { setFocus(): Promise<void> }>('zuv-input.zuv-date-input');
    if (date) void date.setFocus();
    else this.focusable()?.focus({ preventScroll: true });
    this.element.scrollIntoView?.({ block: 'nearest' });
  }

  private focusable(): HTMLElement | null {
    const field = this.element.querySelector<HTMLElement>(FOCUSABLE);
    const radioGroup = field?.matches('[type="radio"]') && field.closest<HTMLElement>('[role="radiogroup"]');
    if (!radioGroup) return field;
    // A radio button that gets the focus is chosen, but the choice is the user's.
    radioGroup.tabIndex = -1;
    return radioGroup;
  }

  protected followEdit(): void {
    const control = this.attached;
    // The elements also report values that the form has written.
    if (!control || !this.element.matches(':focus-within')) return;
    const { value } = this;
    if (value === this.lastValue) return;
    this.lastValue = value;
    this.isFoundBySubmit.set(false);
    control.markAsTouched();
    // Only while an edit waits for the blur, which validates anew.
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
