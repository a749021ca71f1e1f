/*
 * Shows the default form of the chosen category and submits its answers under that category's
 * slug. It starts with the form passed in; after that, each change of category loads a form and
 * follows its record in the store, which goes either to `show` or, if it needs the full form, to
 * `openInFull`. A single `FormRecord` is adapted to each form instead of being replaced, so typed
 * text outlives a change of category. `submit` therefore goes by the fields of the current form
 * and not by the controls that exist.
 */
import { Component, DestroyRef, Input, computed, inject, signal, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormRecord } from '@angular/forms';
import { loaded, notLoaded } from '@frame/state/loadable';
import { DialogService } from '@frame/ui/dialog.service';
import { oneAtATime } from '@frame/ui/overlays';
import { Store } from '@ngrx/store';
import { PlaForms, PlaSharedModule, SelectorMode, discardQuestion, type OptionSelectorConfiguration } from '@tovira/ui';
import { distinctUntilChanged, skip, startWith, switchMap, tap } from 'rxjs';
import { HrsdNavigationService } from '../hrsd-navigation.service';
import { attachmentsOf, isTextField, needsFullForm, type RequestForm } from '../knowledge-base-api';
import { LoadCategoryForms } from '../store/knowledge-base.actions';
import { getDefaultForm, type LoadableRecord } from '../store/knowledge-base.slice';
import { HrsdFileAttachmentComponent } from './file-attachment.component';
import { FormAttachments } from './form-attachments';
import { answersOf, controlsOf } from './request-form-helper';
import { HelpSubmission } from './help-submission';

interface CategoryChoice {
  id: string;
  displayName: string;
  slug: string;
}

/**
 * The default form, for questions that no other form covers: the user chooses a category and answers a few questions.
 */
@Component({
  selector: 'hrsd-submit-request',
  imports: [HrsdFileAttachmentComponent, PlaForms, PlaSharedModule],
  template: `
    <pla-form [title]="'hrsd.submitRequest' | translate" [submission]="submission" [banner]="attachments.banner()">
      <pla-form-item>
        <pla-select [formControl]="category" [label]="'hrsd.category' | translate" [config]="categoryConfig" />
      </pla-form-item>
      @if (hasNoForm()) {
        <p>{{ 'hrsd.forms.noneFound' | translate }}</p>
      } @else {
        <form *plaWhenLoaded="questions" [formGroup]="form" (ngSubmit)="submit()">
          @for (field of fields(); track field.slug) {
            <pla-form-item [required]="!!field.required">
              <zuv-label>{{ field.label }}</zuv-label>
              <zuv-textarea [formControlName]="field.slug" [placeholder]="field.placeholder" />
            </pla-form-item>
          }
          <hrsd-file-attachment
            [files]="attachments.uploadedFiles()"
            [isUploading]="attachments.isUploading()"
            (uploadFile)="attachments.upload($event)"
            (deleteFile)="attachments.remove($event)" />
        </form>
      }
    </pla-form>
  `,
})
export class HrsdSubmitRequestComponent implements OnInit {
  private readonly store = inject(Store);
  private readonly navigation = inject(HrsdNavigationService);
  private readonly dialogs = inject(DialogService);
  private readonly lifetime = inject(DestroyRef);

  @Input() categories: readonly CategoryChoice[] = [];
  @Input() currentCategory!: CategoryChoice;
  @Input() requestFormDetail!: RequestForm;

  protected readonly submission = new HelpSubmission();
  protected readonly form = new FormRecord<FormControl>({});
  /**
   * Takes `form`, so it has to stay below it: fields are initialised in the order they are
   * written.
   */
  protected readonly attachments = new FormAttachments(this.form);
  protected readonly category = new FormControl('', { nonNullable: true });
  protected categoryConfig?: OptionSelectorConfiguration;
  /** The default form of the chosen category. */
  private readonly defaultForm = signal<LoadableRecord<RequestForm>>(notLoaded(null));
  /**
   * True only when a load has ended with neither a form nor an error; the other states are left to
   * `questions` in the template.
   */
  protected readonly hasNoForm = computed(() => {
    const { value, error, loading } = this.defaultForm();
    return !value && !error && !loading;
  });
  /**
   * Functions rather than values, so that each read gets the current record, and `reload` asks for
   * the category selected at that moment.
   */
  protected readonly questions = {
    value: () => this.defaultForm().value,
    error: () => this.defaultForm().error,
    reload: () => this.loadForm(this.category.value),
  };
  protected readonly fields = computed(
    () => this.defaultForm().value?.form_definition.fields?.filter(isTextField) ?? [],
  );

  /** The category to go back to if the user doesn't want to discard what they have entered. */
  private lastCategory = '';

  ngOnInit(): void {
    const options = this.categories.map(({ slug, displayName }) => ({ value: slug, label: { value: displayName } }));
    this.categoryConfig = { mode: SelectorMode.SINGLE_SELECT, options };
    // Must come before `show`, which notes the control's value as the category to go back to.
    this.category.setValue(this.currentCategory.slug);
    this.show(loaded(this.requestFormDetail));
    // Example: with 'pay' at the start, `skip` drops that first value and `distinctUntilChanged`
    // drops the select's repeated 'pay', so the first load comes with 'leave'. `switchMap` lets go
    // of the former category's record, so its late answer can't replace the newer form.
    this.category.valueChanges
      .pipe(
        // When its value is set, the select emits it once more.
        startWith(this.category.value),
        distinctUntilChanged(),
        skip(1),
        tap(slug => this.loadForm(slug)),
        switchMap(slug => this.store.select(getDefaultForm(slug))),
        takeUntilDestroyed(this.lifetime),
      )
      .subscribe(form => (form.value && needsFullForm(form.value) ? this.openInFull(form.value) : this.show(form)));
  }

  protected submit(): void {
    const details = this.defaultForm().value;
    if (!details || this.form.invalid || !this.attachments.areComplete()) return;
    // Built from `fields`, so answers kept from another category are not sent.
    const request = {
      form_id: details.id,
      category_slug: this.category.value,
      form_data: this.fields().map(field => ({ field_id: field.slug, values: answersOf(field, [], this.form.value) })),
      ...attachmentsOf(this.attachments.uploadedFiles()),
    };
    void this.submission.submit(request, details);
  }

  private loadForm(categoryId: string): void {
    this.store.dispatch(LoadCategoryForms({ categoryId, isDefault: true }));
  }

  /** Keeps what the user has typed, also for questions that only the other category has. */
  private show(form: LoadableRecord<RequestForm>): void {
    // Set even without a value, so that the template sees loading and errors; the controls wait
    // until a form arrives.
    this.defaultForm.set(form);
    if (!form.value) return;
    this.lastCategory = this.category.value;
    // `fields` is computed from `defaultForm`, so it already gives the new form's questions here.
    const wanted = new Map(this.fields().flatMap(field => controlsOf(field, [])));
    // A disabled control keeps its text but counts neither for validity nor in `form.value`. Going
    // from questions a and b to b and c disables a, keeps the text of b, and adds c.
    for (const [key, control] of Object.entries(this.form.controls)) if (!wanted.has(key)) control.disable();
    for (const [key, control] of wanted) {
      const held = this.form.controls[key];
      // Validators go in before `enable`, which checks the control again and so applies the new
      // form's rules.
      held?.setValidators(control.validator);
      held?.enable();
      // Does nothing if the key exists, so a held control isn't replaced by the empty one.
      this.form.addControl(key, control);
    }
  }

  private readonly openInFull = oneAtATime(async (form: RequestForm) => {
    // Read before the waits below, during which the selection could change.
    const slug = this.category.value;
    // Setting the category back runs through `valueChanges` again, which reloads and shows the
    // former form.
    if (this.form.dirty && !(await this.dialogs.confirm(discardQuestion)))
      return this.category.setValue(this.lastCategory);
    await this.submission.close();
    this.navigation.viewForm(form, slug);
  });
}
