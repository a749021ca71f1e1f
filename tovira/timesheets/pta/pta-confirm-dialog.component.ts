/*
 * Puts a question in a dialog and emits the answer once per question. A parent calls `present()`,
 * which resets the state, renders the dialog and opens it after that render. Typing goes through
 * `type()` into the `comment` signal, which `confirm()` checks before it emits and closes. The
 * dialog's own dismiss event clears `isOpen`, and only then can `present()` ask again.
 */
import { Component, Injector, afterNextRender, inject, input, output, signal, viewChild } from '@angular/core';
import { ZuvAssistiveMessage, ZuvDialog, ZuvInputContainer, ZuvLabel, ZuvTextarea } from '@bindings/generated/elements';
import { PlaSharedModule } from '@tovira/ui';

/** Asks before an approval, a rejection and the like. With a `commentLabel` it also needs a comment. */
@Component({
  selector: 'pta-confirm-dialog',
  imports: [PlaSharedModule, ZuvAssistiveMessage, ZuvDialog, ZuvInputContainer, ZuvLabel, ZuvTextarea],
  template: `
    @if (wasAsked()) {
      <zuv-dialog
        contentType="custom"
        maxWidth="26rem"
        trapFocus
        [header]="header()"
        (zuvDialogDidDismiss)="isOpen.set(false)">
        <div class="body">
          @if (isOpen()) {
            <p>{{ text() }}</p>
            @if (commentLabel(); as label) {
              <zuv-input-container noBottomMargin>
                <zuv-label>{{ label }}</zuv-label>
                <zuv-textarea
                  required
                  [value]="comment()"
                  [maxlength]="maxLength()"
                  [error]="isCommentError()"
                  (zuvChange)="type($event.detail.value)" />
              </zuv-input-container>
              <zuv-assistive-message
                ><zuv-label>{{ comment()?.length ?? 0 }} / {{ maxLength() }}</zuv-label></zuv-assistive-message
              >
              @if (isCommentError()) {
                <zuv-assistive-message type="error" role="alert">{{
                  'pta.timesheets.comment_required' | translate
                }}</zuv-assistive-message>
              }
            }
          }
          <footer>
            <zuv-button emphasis="low" (zuvMenuTrigger)="close()">{{ 'pta.mob_cancel' | translate }}</zuv-button>
            <zuv-button (zuvMenuTrigger)="confirm()">{{ confirmLabel() }}</zuv-button>
          </footer>
        </div>
      </zuv-dialog>
    }
  `,
  styles: `
    .body {
      padding: 0 var(--zuv_ref_spacing_24) var(--zuv_ref_spacing_16);
    }

    p {
      margin-top: 0;
    }

    footer {
      display: flex;
      flex-wrap: wrap;
      justify-content: end;
      gap: var(--zuv_ref_spacing_08);
      margin-top: var(--zuv_ref_spacing_16);
    }
  `,
})
export class PtaConfirmDialogComponent {
  readonly header = input.required<string>();
  readonly text = input.required<string>();
  readonly confirmLabel = input.required<string>();
  readonly commentLabel = input<string>();
  /**
   * Without a limit, `slice(0, Infinity)` in `type()` keeps the whole text.
   */
  readonly maxLength = input(Infinity);
  /** Gives the comment. */
  readonly confirmed = output<string>();

  private readonly injector = inject(Injector);
  private readonly dialog = viewChild(ZuvDialog);
  /**
   * Stops a second tap on the confirm button from emitting again while the dialog is still
   * closing.
   */
  private isAnswered = false;
  /** From the first question on. Until then the page does without the dialog's elements. */
  protected readonly wasAsked = signal(false);
  /**
   * Stays true until the dialog reports its dismissal. The question and the text field are then
   * removed, so the next question builds them anew.
   */
  protected readonly isOpen = signal(false);
  protected readonly comment = signal<string | null>(null);
  protected readonly isCommentError = signal(false);

  present(comment: string | null = null): void {
    if (this.isOpen()) return;
    this.comment.set(comment);
    this.isCommentError.set(false);
    this.isAnswered = false;
    this.isOpen.set(true);
    this.wasAsked.set(true);
    // On the first question the dialog element doesn't exist until `wasAsked` has been rendered,
    // so `viewChild` would still be undefined here. The injector is passed because this runs
    // outside an injection context.
    afterNextRender(() => void this.dialog()?.present(), { injector: this.injector });
  }

  protected type(text: string | null | undefined): void {
    // Cuts the text here too: with a limit of 5, "abcdefg" is stored as "abcde".
    this.comment.set(text?.slice(0, this.maxLength()) ?? null);
    this.isCommentError.set(false);
  }

  protected confirm(): void {
    const comment = this.comment()?.trim() ?? '';
    // A comment of nothing but spaces counts as missing. The dialog then stays open with the error
    // until the user types.
    if (this.commentLabel() && !comment) return this.isCommentError.set(true);
    if (!this.isAnswered) this.confirmed.emit(comment);
    this.close();
  }

  protected close(): void {
    // Must be set after `confirm()` has emitted, or the answer would be lost.
    this.isAnswered = true;
    void this.dialog()?.dismiss();
  }
}
