/*
 * Shows the support code with a button that copies it. The code comes from the log service as a
 * signal, which is undefined until the first value arrives. Until then, and for an empty code, the
 * template renders nothing, so the button can't copy a missing code.
 */
import { CUSTOM_ELEMENTS_SCHEMA, Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@frame/language';
import { LoggerPersistService } from '@frame/logging';
import { ClipboardService } from '@frame/device/clipboard.service';

/** Shows the code that users tell support, who find the app's log by it. */
@Component({
  selector: 'pla-support-details',
  imports: [TranslatePipe],
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  template: `
    @if (supportCode(); as code) {
      <p>{{ 'mobile.support.supportMessage' | translate }}</p>
      <p class="code">{{ code }}</p>
      <p>
        <zuv-button (click)="copyToClipboard(code)">{{ 'mobile.support.copyToClipboard' | translate }}</zuv-button>
      </p>
    }
  `,
  styles: `
    :host {
      display: block;
      padding: var(--zuv_ref_spacing_24);
      text-align: center;
    }

    .code {
      font-size: 1.5rem;
      font-weight: 500;
      user-select: text;
    }
  `,
})
export class SupportDetailsComponent {
  private readonly clipboard = inject(ClipboardService);
  /**
   * `toSignal` needs the injection context of this initializer: it ends the subscription when the
   * component is destroyed.
   */
  protected readonly supportCode = toSignal(inject(LoggerPersistService).supportCode$);

  constructor() {
    this.clipboard.initClipboard('support');
  }

  copyToClipboard(code: string): Promise<void> {
    return this.clipboard.copyAndTell(code);
  }
}
