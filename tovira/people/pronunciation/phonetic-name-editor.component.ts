/*
 * Lets the user choose, for each name, a suggested spelling or type one. The form is created by
 * the page through a function here and passed in, and the component fills it with the stored
 * spellings. Choosing the custom option enables the text entry beside it, and any other choice
 * disables it, which also takes it out of validation. When the dictionary arrives, the suggestions
 * are computed again and the stored spelling is matched against them, as long as the user has
 * changed nothing.
 */
import { Component, Injector, computed, effect, inject, input, type OnInit } from '@angular/core';
import { FormControl, FormGroup, Validators, type AbstractControl } from '@angular/forms';
import { ZuvDivider } from '@bindings/generated/elements';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { NamePronunciationConstants, getPronunciationSuggestions, type Dictionary } from './phonetics';

const { beginAndEndWithLettersRegEx, lettersHyphensSpacesRegEx, noDoubleSpaceOrHyphenRegEx, phoneticNameMaxLength } =
  NamePronunciationConstants;

/** No suggestion looks like this. */
export const customSelection = '#custom';

/**
 * One text can break several rules and then gets several messages: "a1" fails the first two
 * patterns, whereas "a--b" fails just the last.
 */
const MESSAGES = [
  [beginAndEndWithLettersRegEx, 'mobile.people.namePronunciation.phoneticSpelling.error.mustBeginAndEndWithLetters'],
  [lettersHyphensSpacesRegEx, 'mobile.people.namePronunciation.phoneticSpelling.error.invalidCharacters'],
  [noDoubleSpaceOrHyphenRegEx, 'mobile.people.namePronunciation.phoneticSpelling.error.moreThanOneNonLetterSeparator'],
] as const;

/**
 * An empty text is no pattern error. The required validator deals with it, so no spelling message
 * appears before the user types.
 */
export const isRegExWithError = ({ value }: AbstractControl<string>, pattern: RegExp) =>
  !!value && !pattern.test(value);

const messagesOf = (control: AbstractControl<string>) =>
  MESSAGES.filter(([pattern]) => isRegExWithError(control, pattern)).map(([, key]) => key);

/**
 * Starts disabled, in step with a choice that starts as ''. If it were enabled, the required
 * validator would make the form invalid although a suggestion is chosen.
 */
function customControl() {
  // The key "spelling" is the one for which the template passes its own message to the form item.
  const spelling = (control: AbstractControl<string>) => (messagesOf(control).length ? { spelling: true } : null);
  return new FormControl(
    { value: '', disabled: true },
    { nonNullable: true, validators: [Validators.required, Validators.maxLength(phoneticNameMaxLength), spelling] },
  );
}

/** For each name, the choice and the custom entry, which counts only while it is chosen. */
export function createPhoneticNameForm() {
  const choice = () => new FormControl('', { nonNullable: true });
  const form = new FormGroup({
    first: choice(),
    customFirst: customControl(),
    last: choice(),
    customLast: customControl(),
  });
  const { first, customFirst, last, customLast } = form.controls;
  for (const [chosen, custom] of [
    [first, customFirst],
    [last, customLast],
  ]) {
    // This also runs when the component sets the choice in code, so the entry for a stored custom
    // spelling is enabled without further steps.
    chosen.valueChanges.subscribe(value => (value === customSelection ? custom.enable() : custom.disable()));
  }
  return form;
}

type PhoneticNameForm = ReturnType<typeof createPhoneticNameForm>;

/**
 * Reads the raw value because the plain form value leaves out disabled controls. With "ZOH-ee"
 * chosen, a text left in the custom entry is ignored. If nothing is chosen, the spelling is ''.
 */
export function phoneticNamesOf(form: PhoneticNameForm) {
  const { first, customFirst, last, customLast } = form.getRawValue();
  return {
    phoneticFirstName: first === customSelection ? customFirst : first,
    phoneticLastName: last === customSelection ? customLast : last,
  };
}

@Component({
  selector: 'pla-phonetic-name-editor',
  imports: [PlaForms, PlaSharedModule, ZuvDivider],
  template: `
    @for (part of parts; track part.id) {
      @if (part.name) {
        @let question = 'mobile.people.namePronunciation.howToSay' | translate: { name: part.name };
        <pla-section-heading [label]="question" />
        <pla-form-item>
          <zuv-radio-group fullWidth [formControl]="part.choice" [attr.aria-label]="question">
            @for (suggestion of part.suggestions(); track suggestion) {
              <zuv-radio-button [id]="part.id + suggestion" [value]="suggestion">{{ suggestion }}</zuv-radio-button>
              <zuv-divider [hasMargin]="false" />
            }
            @if (!dictionary()) {
              <pla-list-spinner />
            }
            <zuv-radio-button [value]="customSelection">{{
              'mobile.people.namePronunciation.custom' | translate
            }}</zuv-radio-button>
          </zuv-radio-group>
        </pla-form-item>
        @if (part.custom.enabled) {
          @let messages = messagesOf(part.custom);
          <pla-form-item [messages]="{ spelling: 'mobile.people.namePronunciation.checkSpelling' | translate }">
            <zuv-label>{{ 'mobile.people.namePronunciation.spellingOf' | translate: { name: part.name } }}</zuv-label>
            <zuv-input required [formControl]="part.custom" />
            <p aria-live="polite">
              @for (message of messages; track message) {
                {{ message | translate }}
              }
            </p>
          </pla-form-item>
        }
      }
    }
  `,
})
export class PhoneticNameEditorComponent implements OnInit {
  private readonly injector = inject(Injector);

  /** Some people have only one of the two names. */
  readonly firstName = input.required<string | null>();
  readonly lastName = input.required<string | null>();
  readonly existingPhoneticFirstName = input<string>();
  readonly existingPhoneticLastName = input<string>();
  readonly parentFormGroup = input.required<PhoneticNameForm>();
  /** There are no suggestions until it has been loaded. */
  readonly dictionary = input<Dictionary>();

  protected readonly customSelection = customSelection;
  protected readonly messagesOf = messagesOf;
  protected parts: ReturnType<PhoneticNameEditorComponent['prepare']>[] = [];

  /**
   * Required inputs can't be read in the constructor yet. The names and stored spellings are read
   * once here, so later changes to them are not followed; the dictionary is followed through the
   * computed suggestions.
   */
  ngOnInit(): void {
    const { first, customFirst, last, customLast } = this.parentFormGroup().controls;
    this.parts = [
      this.prepare('firstName', this.firstName(), this.existingPhoneticFirstName(), first, customFirst),
      this.prepare('lastName', this.lastName(), this.existingPhoneticLastName(), last, customLast),
    ];
  }

  /** Makes a name's suggestions and selects what is stored, unless the user has already made a choice. */
  prepare(
    id: string,
    name: string | null,
    existing: string | undefined,
    choice: FormControl<string>,
    custom: FormControl<string>,
  ) {
    const suggestions = computed(() => getPronunciationSuggestions(name ?? '', this.dictionary() ?? {}));
    const stored = existing?.trim() ?? '';
    const select = () => {
      // Setting a value in code doesn't make a control dirty, so the effect's own writes don't
      // stop a later run. Only input by the user does.
      if (choice.dirty || custom.dirty) return;
      // With "ZOH-ee" stored and no dictionary yet, the list is empty and the spelling goes into
      // the custom entry. Once the dictionary brings "ZOH-ee" as a suggestion, the next run
      // selects that and the custom entry is disabled. With nothing stored, the choice stays ''.
      const isCustom = !!stored && !suggestions().includes(stored);
      // The text is set before the choice, so the entry already holds it when the choice enables
      // it.
      if (isCustom) custom.setValue(stored);
      choice.setValue(isCustom ? customSelection : stored);
    };
    // The effect is created outside the constructor, where there is no injection context, so it
    // needs the injector. It also ends with the component.
    effect(select, { injector: this.injector });
    return { id, name, suggestions, choice, custom };
  }
}
