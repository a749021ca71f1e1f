import {
  Component,
  ElementRef,
  EventEmitter,
  Injector,
  Output,
  afterNextRender,
  booleanAttribute,
  inject,
  input,
} from '@angular/core';
import type { AbstractControl } from '@angular/forms';
import { ZuvButton, ZuvIcon } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/common';
import { BannerComponent } from '../banner/banner.component';
import type { BannerData } from '../banner/banner.service';
import { FormMessagesDirective, type FormMessages } from './form-messages.directive';

/** The whole of a form page or modal: title bar, banner, the screen's own `<form>`, and the submit button below. */
@Component({
  selector: 'pla-form',
  imports: [
    BannerComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonFooter,
    IonHeader,
    IonToolbar,
    TranslatePipe,
    ZuvButton,
    ZuvIcon,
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
  private readonly messages = inject(FormMessagesDirective);

  readonly title = input<string | null>();
  readonly subtitle = input<string | null>();
  /** Ready text of the submit button; "Submit" without one. */
  readonly submitLabel = input<string | null>();
  readonly disableSubmit = input(false, { transform: booleanAttribute });
  readonly hideSubmitButton = input(false, { transform: booleanAttribute });
  readonly hideDismissButton = input(false, { transform: booleanAttribute });
  /** Without the row of actions at the bottom, the submit button stands in the title bar. */
  readonly displayFormActions = input(true, { transform: booleanAttribute });
  /** Shown above the fields, as is whatever `BannerService` is given. */
  readonly banner = input<BannerData | null>();
  /** When nobody listens, the form closes its modal or goes back by itself. */
  @Output() readonly dismissed = new EventEmitter<void>();

  constructor() {
    afterNextRender(() => {
      const modal = this.host.closest('ion-modal');
      if (modal) modal.canDismiss = (_, role) => Promise.resolve(role !== 'backdrop' || !this.isFilledIn());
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
    if (this.disableSubmit()) return;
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

  /** Then a tap beside the modal must not take away what the user has entered. */
  private isFilledIn(): boolean {
    return !!this.host.querySelector('form.ng-dirty');
  }

  protected dismiss(): void {
    const modal = this.host.closest('ion-modal');
    if (this.dismissed.observed) this.dismissed.emit();
    else if (modal) void modal.dismiss();
    else this.injector.get(NavController).back();
  }
}
