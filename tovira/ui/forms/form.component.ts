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
  signal,
  viewChild,
} from '@angular/core';
import type { AbstractControl } from '@angular/forms';
import { ZuvButton, ZuvIcon, ZuvProgressCircular } from '@bindings/generated/elements';
import { formClosed, formUsed } from '@bindings/open-overlays';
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
import type { Subtitle } from '../app-bar/title-line';
import { BannerComponent } from '../banner/banner.component';
import type { BannerData } from '../banner/banner.service';
import { FooterButtonsComponent } from '../layout/footer-buttons.component';
import { FormMessagesDirective, type FormMessages } from './form-messages.directive';
import { discardQuestion } from './discard-question';
import type { FormSubmission } from './form-submission';
import { injectFormLock } from './lock-form';

/** A complete form page or modal: title bar, banner, the screen's own `<form>`, and the submit button below. */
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
  // The `title` attribute would show a tooltip over the whole form.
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
  private readonly closed = new AbortController();
  /** Whether the user has touched the form or typed into it. */
  private isInUse = false;

  readonly title = input<string | null>();
  /**
   * The line below the title, such as the day that the form is about. Of several texts, those that aren't empty are shown
   * with commas between them: `[subtitle]="[employeeName, day | plaDate]"`.
   */
  readonly subtitle = input<Subtitle>();
  /** Such as "Step 1 of 3". Messages about the form leave it out of the form's name. */
  readonly step = input<string>();
  /** The employee whose record the form changes: their name begins the line below the title. */
  readonly employeeId = input<string | null>();
  /** Other actions for the record, such as "Delete", as in `pla-app-bar`. */
  readonly actions = input<AppBarActions>();
  /** Submits the form: the button is busy in the meantime, and the form shows why it was refused. */
  readonly submission = input<FormSubmission | null>();
  /** Where to go when a form page is closed and there is no previous page, for example after a reload. */
  readonly defaultHref = input<string | null>();
  /** Translated text of the submit button. Defaults to "Submit". */
  readonly submitLabel = input<string | null>();
  readonly disableSubmit = input(false, { transform: booleanAttribute });
  readonly hideSubmitButton = input(false, { transform: booleanAttribute });
  readonly hideDismissButton = input(false, { transform: booleanAttribute });
  /** If false, there is no row of buttons at the bottom, and the submit button is in the title bar. */
  readonly displayFormActions = input(true, { transform: booleanAttribute });
  /** `*plaWhenLoaded` sets this to false until its form has been loaded. */
  readonly isLoaded = signal(true);
  /** Shown above the fields, like messages from `BannerService`. */
  readonly banner = input<BannerData | null>();
  /**
   * A listener must close the form itself, and ask the user first, for example with `mayClose`. Without a listener, the
   * form does both.
   */
  @Output() readonly dismissed = new EventEmitter<void>();

  protected readonly employee = headerEmployee(this.employeeId, this.subtitle);
  protected readonly showsSubmitButton = computed(() => this.isLoaded() && !this.hideSubmitButton());
  protected readonly isBusy = computed(() => !!this.submission()?.busy());
  protected readonly isUnconfirmed = computed(() => this.isBusy() && !!this.submission()?.isUnconfirmed());
  protected readonly isSending = computed(() => this.isBusy() && !this.isUnconfirmed());

  private readonly stepLine = viewChild<ElementRef<HTMLElement>>('stepLine');

  constructor() {
    injectFormLock(this.submission);
    // A new step gets the focus: screen readers read it out, and the next key doesn't press "Next" again.
    let shownStep: string | undefined;
    effect(() => {
      if (shownStep && this.step() !== shownStep) this.stepLine()?.nativeElement.focus();
      shownStep = this.step();
    });
    const beginUse = (event: Event) => {
      const isClosing = event.target instanceof Element && !!event.target.closest('[data-automation=form-dismiss]');
      const isMerelyMoving = event instanceof KeyboardEvent && ['Escape', 'Tab'].includes(event.key);
      if (isClosing || isMerelyMoving) return;
      this.guardPage();
      if (this.isInUse) return;
      this.isInUse = true;
      // A value that the screen itself writes into a `pla-select` makes the form dirty, too.
      this.messages.markAsPristine();
    };
    // In the capture phase, so that what this very event changes still counts.
    for (const type of ['pointerdown', 'click', 'keydown', 'input', 'drop'])
      this.host.addEventListener(type, beginUse, true);

    // Before a field gets the focus, because iPhones open the keyboard first.
    const labelReturnKey = () => this.messages.labelReturnKey();
    if (this.messages.hasTouchKeyboard)
      for (const type of ['pointerdown', 'focusin']) this.host.addEventListener(type, labelReturnKey, true);

    this.lifetime.onDestroy(() => {
      this.closed.abort();
      formClosed(this.host);
    });

    afterNextRender(() => {
      // The user may have filled in parts of it in an earlier step.
      this.isInUse ||= this.messages.isDirty();
      if (this.isInUse) this.guardPage();
      const modal = this.host.closest('ion-modal');
      if (!modal) return;
      const { canDismiss } = modal;
      // A tap outside the modal or a swipe does the same as the close button. Code can close the modal without a question.
      modal.canDismiss = async (_, role) => {
        const isByUser = ['backdrop', 'gesture'].includes(role ?? '');
        if (isByUser) void this.dismiss();
        return !isByUser;
      };
      // Ionic reads the modal's accessible name before the form has been created.
      const dialog = modal.shadowRoot?.querySelector('[role=dialog]');
      const name = dialog?.getAttribute('aria-label');
      effect(() => dialog?.setAttribute('aria-label', this.title() ?? ''), { injector: this.injector });
      // The form may be the second page of a modal, which then shows its first page again.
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

  /** Shows the errors of all fields and focuses the first invalid one. Returns whether there was one. */
  showErrors(): boolean {
    return this.messages.showErrors();
  }

  /** Writes a value as if the user had entered it. */
  setValue(control: AbstractControl | null | undefined, value: unknown): void {
    control?.markAsDirty();
    control?.setValue(value);
  }

  submit(): void {
    if (this.isUnconfirmed()) return this.submission()?.tryAgain();
    if (this.disableSubmit() || this.isBusy()) return;
    // Like `requestSubmit`, which older iPhones don't support.
    this.host.querySelector('form')?.dispatchEvent(new Event('submit', { cancelable: true }));
  }

  /**
   * Enter in a field submits the form: browsers do that only if the form contains a submit button or has a single field.
   * On a touch screen, users press it to leave the field, so it goes on to the next one, or closes the keyboard.
   */
  protected submitOrLeaveField(event: Event): void {
    const field = event.target;
    const isInTextField = field instanceof HTMLInputElement && !['checkbox', 'radio', 'search'].includes(field.type);
    if (!isInTextField || event.defaultPrevented) return;
    if (this.messages.hasTouchKeyboard && this.messages.shownFields().length > 1) {
      event.preventDefault();
      this.messages.focusNext(field);
    } else if (this.showsSubmitButton()) {
      event.preventDefault();
      this.submit();
    }
  }

  /**
   * Asks the user before they leave a form that is being sent, or discard changes. Resolves to whether the form may
   * close.
   */
  mayClose(): Promise<boolean> {
    return (this.question ??= this.askToClose().finally(() => (this.question = undefined)));
  }

  private async askToClose(): Promise<boolean> {
    const submission = this.submission();
    if (submission?.busy()) return submission.mayLeave();
    this.messages.takeOverInput();
    if (!this.isInUse || !this.messages.isDirty()) return true;
    return this.dialogs.confirm(discardQuestion, undefined, this.closed.signal);
  }

  /** On a page, the tabs, the browser's Back and others ask `mayClose`, too. A modal is closed by its button. */
  private guardPage(): void {
    if (!this.host.closest('ion-modal')) formUsed(this.host, () => this.mayClose());
  }

  protected async dismiss(): Promise<void> {
    if (this.dismissed.observed) return this.dismissed.emit();
    if (!(await this.mayClose())) return;
    const modal = this.host.closest('ion-modal');
    if (modal) return void modal.dismiss(this.submission()?.result, 'cancel');
    const navigation = this.injector.get(NavController);
    const defaultHref = this.defaultHref();
    if (!defaultHref || this.outlet?.canGoBack()) navigation.back();
    else void navigation.navigateBack(defaultHref);
  }
}
