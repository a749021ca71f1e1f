import {
  Component,
  DestroyRef,
  ElementRef,
  EventEmitter,
  Injector,
  Output,
  afterNextRender,
  booleanAttribute,
  computed,
  effect,
  inject,
  input,
} from '@angular/core';
import type { AbstractControl } from '@angular/forms';
import { ZuvButton, ZuvIcon, ZuvProgressCircular } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { DialogService } from '@frame/ui/dialog.service';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/common';
import type { AppBarActions } from '../app-bar/app-bar-action';
import { BarActionsComponent } from '../app-bar/bar-actions.component';
import { headerEmployee } from '../app-bar/header-employee';
import { BannerComponent } from '../banner/banner.component';
import type { BannerData } from '../banner/banner.service';
import { FooterButtonsComponent } from '../layout/footer-buttons.component';
import { FormMessagesDirective, type FormMessages } from './form-messages.directive';
import type { FormSubmission } from './form-submission';

/** The whole of a form page or modal: title bar, banner, the screen's own `<form>`, and the submit button below. */
@Component({
  selector: 'pla-form',
  imports: [
    BannerComponent,
    BarActionsComponent,
    FooterButtonsComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonToolbar,
    TranslatePipe,
    ZuvButton,
    ZuvIcon,
    ZuvProgressCircular,
  ],
  hostDirectives: [FormMessagesDirective],
  // The attribute would be a tooltip over the whole form.
  host: { '[attr.title]': 'null' },
  templateUrl: './form.component.html',
  styleUrl: './form.component.css',
})
export class FormComponent {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);
  private readonly lifetime = inject(DestroyRef);
  private readonly messages = inject(FormMessagesDirective);
  private readonly dialogs = inject(DialogService);
  private readonly outlet = inject(IonRouterOutlet, { optional: true });
  private question?: Promise<boolean>;
  /** Whether the user has tapped or typed into the form. A choice that it begins with makes it dirty, too. */
  private isInUse = false;

  readonly title = input<string | null>();
  /** The last line of the title, such as the day that the form is about. */
  readonly subtitle = input<string | null>();
  /** Whose record the form changes: their name stands below the title. */
  readonly employeeId = input<string | null>();
  /** Other things to do with the record, such as "Delete": as in `pla-app-bar`. */
  readonly actions = input<AppBarActions>();
  /** How the form is sent: it makes the button busy and says why the form was refused. */
  readonly submission = input<FormSubmission | null>();
  /** Where closing a page's form leads when no page lies below it, as after a reload. */
  readonly defaultHref = input<string | null>();
  /** Ready text of the submit button; "Submit" without one. */
  readonly submitLabel = input<string | null>();
  readonly disableSubmit = input(false, { transform: booleanAttribute });
  readonly hideSubmitButton = input(false, { transform: booleanAttribute });
  readonly hideDismissButton = input(false, { transform: booleanAttribute });
  /** Without the row of actions at the bottom, the submit button stands in the title bar. */
  readonly displayFormActions = input(true, { transform: booleanAttribute });
  /** Shown above the fields, as is whatever `BannerService` is given. */
  readonly banner = input<BannerData | null>();
  /** Whoever listens closes the form, and asks the user before, as with `mayClose`. Else the form does both. */
  @Output() readonly dismissed = new EventEmitter<void>();

  protected readonly employee = headerEmployee(this.employeeId);
  protected readonly isBusy = computed(() => !!this.submission()?.busy());

  constructor() {
    const noteUse = (event: Event) => {
      const isInBar = event.target instanceof Element && !!event.target.closest('ion-toolbar');
      const isMerelyMoving = event instanceof KeyboardEvent && ['Escape', 'Tab'].includes(event.key);
      this.isInUse ||= !isInBar && !isMerelyMoving;
    };
    for (const type of ['click', 'input', 'keydown']) this.host.addEventListener(type, noteUse);

    afterNextRender(() => {
      // What was entered in an earlier step.
      this.isInUse ||= this.messages.isDirty();
      const modal = this.host.closest('ion-modal');
      if (!modal) return;
      const { canDismiss } = modal;
      // A tap beside the modal, Escape and a swipe. The form's own code closes it without a question.
      modal.canDismiss = async (_, role) => {
        if (!['backdrop', 'gesture'].includes(role ?? '')) return true;
        if (!this.dismissed.observed) return this.mayClose();
        this.dismissed.emit();
        return false;
      };
      // Ionic 9.0 reads the modal's name before the form is there.
      const dialog = modal.shadowRoot?.querySelector('[role=dialog]');
      const name = dialog?.getAttribute('aria-label');
      effect(() => dialog?.setAttribute('aria-label', this.title() ?? ''), { injector: this.injector });
      // The form may be the second page of a modal, which then shows the first again.
      this.lifetime.onDestroy(() => {
        modal.canDismiss = canDismiss;
        dialog?.setAttribute('aria-label', name ?? '');
      });
    });
  }

  configureMessages(messages: FormMessages): void {
    this.messages.configureMessages(messages);
  }

  setMessages(): void {
    this.messages.setMessages();
  }

  /** Shows the errors of all fields and focuses the first; tells whether there was one. */
  showErrors(): boolean {
    return this.messages.showErrors();
  }

  /** Writes a value as if the user had entered it. */
  setValue(control: AbstractControl | null | undefined, value: unknown): void {
    control?.markAsDirty();
    control?.setValue(value);
  }

  submit(): void {
    if (this.disableSubmit() || this.isBusy()) return;
    // As `requestSubmit` does, which older iPhones lack.
    this.host.querySelector('form')?.dispatchEvent(new Event('submit', { cancelable: true }));
  }

  /** Enter in a field: browsers submit only forms that have a submit button of their own, or a single field. */
  protected submitByEnter(event: Event): void {
    const isInTextField =
      event.target instanceof HTMLInputElement && !['checkbox', 'radio', 'search'].includes(event.target.type);
    if (!isInTextField || event.defaultPrevented || this.hideSubmitButton()) return;
    event.preventDefault();
    this.submit();
  }

  /** Asks before what the user has entered is thrown away. */
  mayClose(): Promise<boolean> {
    this.messages.takeOverInput();
    if (!this.isInUse || !this.messages.isDirty()) return Promise.resolve(true);
    return (this.question ??= this.dialogs
      .confirm({
        header: 'mobile.form.discard.question',
        message: 'mobile.form.discard.message',
        cancel: 'mobile.form.discard.keepEditing',
        confirm: 'mobile.form.discard.confirm',
      })
      .finally(() => (this.question = undefined)));
  }

  protected async dismiss(): Promise<void> {
    if (this.dismissed.observed) return this.dismissed.emit();
    if (!(await this.mayClose())) return;
    const modal = this.host.closest('ion-modal');
    if (modal) return void modal.dismiss(undefined, 'cancel');
    const navigation = this.injector.get(NavController);
    const defaultHref = this.defaultHref();
    if (!defaultHref || this.outlet?.canGoBack()) navigation.back();
    else void navigation.navigateBack(defaultHref);
  }
}
