/*
 * Shows a heading, Ionic's date and time wheels and two buttons inside an `ion-modal`. The opener
 * supplies the inputs and gets the result from the modal's dismissal, since the component has no
 * outputs. Nothing is passed on while the wheels turn; the value is read once, when the user
 * presses Done.
 */
import { CUSTOM_ELEMENTS_SCHEMA, Component, ElementRef, Input, ViewEncapsulation, inject } from '@angular/core';
import { ZuvButton } from '@bindings/generated/elements';
import { LanguageService, TranslatePipe } from '@frame/language';
import type { DatetimePresentation } from '@ionic/core/components';
import { defineCustomElement } from '@ionic/core/components/ion-datetime.js';

/** The wheels of `pla-datetime-picker`. It closes with the picked wall time. */
@Component({
  selector: 'pla-datetime-dialog',
  imports: [TranslatePipe, ZuvButton],
  // The bare element: Ionic's Angular wrapper would pull @angular/forms into the first screen.
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  // It sizes the modal around it.
  encapsulation: ViewEncapsulation.None,
  template: `
    <h2>{{ label }}</h2>
    <ion-datetime
      #picker
      size="cover"
      max="2100"
      [presentation]="presentation"
      [value]="value"
      [locale]="language"
      [hourCycle]="hourCycle" />
    <footer>
      <zuv-button emphasis="low" (zuvMenuTrigger)="close()">{{ 'pellora.Cancel' | translate }}</zuv-button>
      <zuv-button (zuvMenuTrigger)="close(picker.value)">{{ 'pellora.Done' | translate }}</zuv-button>
    </footer>
  `,
  styles: `
    ion-modal.pla-datetime-modal {
      --width: min(21rem, 92vw);
      --height: fit-content;
      --border-radius: var(--pla-radius);
      /* Ionic takes the backdrop from a modal that lies over another. */
      --backdrop-opacity: 0.32 !important;
    }

    ion-modal.pla-datetime-modal pla-datetime-dialog.ion-page {
      position: relative;
      contain: none;
    }

    pla-datetime-dialog h2 {
      margin: 1.25rem 1.25rem 0;
      font-size: 1.125rem;
      font-weight: 600;
    }

    pla-datetime-dialog ion-datetime {
      --background: var(--zuv_sys_color_surface_light);
      --wheel-fade-background-rgb: 255, 255, 255;
      --wheel-highlight-background: var(--pla-tint);
      --wheel-highlight-border-radius: var(--zuv_sys_radius_field);
    }

    pla-datetime-dialog footer {
      display: flex;
      justify-content: end;
      gap: var(--zuv_ref_spacing_08);
      padding: var(--zuv_ref_spacing_08) var(--zuv_ref_spacing_16) var(--zuv_ref_spacing_16);
    }
  `,
})
export class DatetimeDialogComponent {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /**
   * Read once, so a change of language doesn't reach a dialog that is already open.
   */
  protected readonly language = inject(LanguageService).getCurrentLanguage();

  /**
   * Shown as it is, so the opener must pass translated text.
   */
  @Input() label = '';
  @Input() value = '';
  @Input() presentation: DatetimePresentation = 'time';
  /**
   * If it's not set, Ionic takes the hour cycle from the locale.
   */
  @Input() hourCycle?: 'h12' | 'h23';

  constructor() {
    // The template uses the bare tag, which stays an unknown element without wheels until it's
    // registered. Registering it again for a later dialog does nothing.
    defineCustomElement();
  }

  /**
   * Cancel passes no argument, so the modal's data is undefined, which is how the opener can tell
   * it from Done. Outside an `ion-modal`, nothing happens.
   */
  protected close(picked?: unknown): void {
    void this.host.closest('ion-modal')?.dismiss(picked);
  }
}
