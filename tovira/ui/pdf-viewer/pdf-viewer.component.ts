import {
  Component,
  ElementRef,
  ViewEncapsulation,
  booleanAttribute,
  effect,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { ZuvButton, ZuvIcon } from '@bindings/generated/elements';
import { LoggerService } from '@frame/contracts';
import { TranslatePipe } from '@frame/language';
import { ListPlaceholderComponent } from '../list/list-placeholder.component';
import { ListSpinnerComponent } from '../list/list-spinner.component';
import type { PdfPages } from './pdf-pages';

type PdfSource = ArrayBuffer | Uint8Array | Blob | readonly number[];

/** Copies the data, because the library transfers the buffer to its worker, after which it is empty. */
async function bytesOf(source: PdfSource): Promise<Uint8Array> {
  return source instanceof Blob
    ? new Uint8Array(await source.arrayBuffer())
    : new Uint8Array(source as ArrayBuffer).slice();
}

/** Shows a PDF that the screen has loaded, and a spinner until then. Use it instead of the page's `ion-content`. */
@Component({
  selector: 'pla-pdf-viewer',
  imports: [ListPlaceholderComponent, ListSpinnerComponent, TranslatePipe, ZuvButton, ZuvIcon],
  // The styles must apply to the pages, which aren't part of the template.
  encapsulation: ViewEncapsulation.None,
  template: `
    @let hasFailed = isBroken() || error();
    @if (hasFailed) {
      <pla-list-placeholder failed [showRetry]="showRetry()" (retry)="tryAgain()">{{
        errorLabel() | translate
      }}</pla-list-placeholder>
    } @else if (loading()) {
      <pla-list-spinner [wrapInCard]="false" />
    } @else {
      <zuv-button
        class="pdf-zoom"
        iconOnly
        [attr.aria-label]="(isEnlarged() ? 'mobile.pdf.fitToWidth' : 'mobile.pdf.enlarge') | translate"
        (zuvMenuTrigger)="isEnlarged.set(!isEnlarged())">
        <zuv-icon slot="icon-only" [name]="isEnlarged() ? 'fullscreen' : 'zoom-in'" />
      </zuv-button>
    }
    <div class="pdf-document" role="document" tabindex="0" [class.loading]="loading() || hasFailed">
      <div #pages class="pdf-pages" [class.enlarged]="isEnlarged()"></div>
    </div>
  `,
  styleUrl: './pdf-viewer.component.css',
})
export class PdfViewerComponent {
  private readonly logger = inject(LoggerService);

  readonly pdfSource = input<PdfSource | null>();
  /** Set this if the screen couldn't load the document. */
  readonly error = input(false, { transform: (error: unknown) => !!error });
  readonly errorLabel = input('mobile.pdf.pdfError');
  readonly showRetry = input(false, { transform: booleanAttribute });
  readonly retry = output();

  private readonly container = viewChild.required<ElementRef<HTMLElement>>('pages');
  private readonly attempt = signal(0);
  readonly loading = signal(true);
  protected readonly isBroken = signal(false);
  protected readonly isEnlarged = signal(false);

  constructor() {
    effect(onCleanup => {
      const [source, container] = [this.pdfSource(), this.container().nativeElement];
      this.attempt();
      this.loading.set(true);
      this.isBroken.set(false);
      if (!source) return;
      let pages: PdfPages | undefined;
      let isCurrent = true;
      const fail = (error: unknown) => {
        if (!isCurrent) return;
        this.logger.warn('PdfViewerComponent: the document could not be shown', { error });
        this.isBroken.set(true);
      };
      Promise.all([import('./pdf-pages'), bytesOf(source)])
        .then(async ([{ PdfPages }, bytes]) => {
          if (!isCurrent) return;
          pages = new PdfPages(container, fail);
          await pages.show(bytes);
          if (isCurrent) this.loading.set(false);
        })
        .catch(fail);
      onCleanup(() => {
        isCurrent = false;
        pages?.close();
      });
    });
  }

  /** The failure may have been in loading the library, so this tries again. */
  protected tryAgain(): void {
    this.attempt.update(attempt => attempt + 1);
    this.retry.emit();
  }
}
