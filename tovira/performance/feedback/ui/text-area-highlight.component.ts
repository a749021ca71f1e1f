/*
 * Marks flagged words in a text area and names them in messages below it. The text is cut into
 * pieces, which the template draws as a copy behind the field; the messages are made from the same
 * pieces, so they agree with the marks. The component doesn't keep the text: it emits each input,
 * and the parent must pass the new text back as value before the marks follow.
 */
import { Component, computed, input, output } from '@angular/core';
import { ZuvAssistiveMessage } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { MAX_ANSWER_LENGTH, type FlaggedWords } from '../feedback-api';

interface TextPiece {
  text: string;
  /**
   * Missing for the plain text around the marks.
   */
  level?: 'block' | 'warn';
}

/**
 * Digits and letters such as “é” continue a word; “-” and “_” end it. The default is for the
 * places before the first and after the last character, which thus count as word edges.
 */
const isLetter = (character = '') => /[\p{L}\p{N}]/u.test(character);

/**
 * Splits a text at the flagged words: whole words, ignoring case. A word that is both blocked and warned of is blocked.
 */
export function markWords(text: string, block: readonly string[], warn: readonly string[]): TextPiece[] {
  // Blocked words come first, as find takes the first match. Empty words must go: one could match
  // with end equal to at, and the loop would then stay at the same place forever.
  const flagged = [
    ...block.map(word => ({ word, level: 'block' as const })),
    ...warn.map(word => ({ word, level: 'warn' as const })),
  ].filter(({ word }) => word);
  // Checks the end of the word, while the loop checks its start: “bad” is found in “Bad!” but not
  // in “badge”.
  const startsAt = (at: number, word: string) =>
    text.slice(at, at + word.length).toLowerCase() === word.toLowerCase() && !isLetter(text[at + word.length]);
  // With “bad” blocked, “A bad day” has its match at 2 and its end at 5, which gives “A ”, “bad”
  // with its level, and “ day”.
  const pieces: TextPiece[] = [];
  let plainFrom = 0;
  for (let at = 0; at < text.length; at++) {
    const found = !isLetter(text[at - 1]) && flagged.find(({ word }) => startsAt(at, word));
    if (!found) continue;
    const end = at + found.word.length;
    pieces.push({ text: text.slice(plainFrom, at) }, { text: text.slice(at, end), level: found.level });
    plainFrom = end;
    // The loop adds 1, so the search goes on right at end and marks can't overlap.
    at = end - 1;
  }
  // The rest may be empty. Joined, the pieces give exactly the given text, which the copy needs to
  // line up with the field.
  return [...pieces, { text: text.slice(plainFrom) }];
}

/**
 * Shared by all instances, so that each gets its own messageId and aria-describedby finds the
 * right messages.
 */
let fields = 0;

/**
 * A text area that marks flagged words. The marks are in a copy of the text behind it, which also gives it its height.
 */
@Component({
  selector: 'zuv-text-area-highlight',
  imports: [TranslatePipe, ZuvAssistiveMessage],
  template: `
    <div class="field" [class.wrong]="invalid() || blocked()">
      <div class="copy" aria-hidden="true">
        @for (piece of pieces(); track $index) {
          <span [class]="piece.level" [textContent]="piece.text"></span>
        }
      </div>
      <textarea
        #field
        required
        [maxLength]="maxLength"
        [value]="value() ?? ''"
        [attr.aria-labelledby]="labelledBy()"
        [attr.aria-describedby]="messageId"
        [attr.aria-invalid]="invalid() || !!blocked()"
        (input)="handleOnChange.emit(field.value)"></textarea>
    </div>
    <div role="status" [id]="messageId">
      @if (blocked(); as words) {
        <zuv-assistive-message role="none" type="error">{{
          'mobile.perf.feedback.words.blocked' | translate: { words }
        }}</zuv-assistive-message>
      }
      @if (warned(); as words) {
        <zuv-assistive-message role="none" type="warning">{{
          'mobile.perf.feedback.words.warned' | translate: { words }
        }}</zuv-assistive-message>
      }
      @if (invalid()) {
        <zuv-assistive-message role="none" type="error">{{
          'mobile.perf.feedback.give.answerMissing' | translate
        }}</zuv-assistive-message>
      }
    </div>
  `,
  styleUrls: ['./question.css', './text-area-highlight.component.css'],
})
export class TextAreaHighlightComponent {
  readonly value = input<string | null>();
  readonly newFlaggedWords = input<FlaggedWords | null>();
  readonly blockEnabled = input<boolean>();
  readonly warnEnabled = input<boolean>();
  readonly labelledBy = input<string>();
  /** Shows that the answer is missing. */
  readonly invalid = input(false);
  readonly handleOnChange = output<string>();

  protected readonly messageId = `text-area-highlight-${fields++}`;
  protected readonly maxLength = MAX_ANSWER_LENGTH;
  /**
   * A level counts only if its switch is on and its words are there; otherwise its list is empty.
   */
  protected readonly pieces = computed(() =>
    markWords(
      this.value() ?? '',
      (this.blockEnabled() && this.newFlaggedWords()?.flaggedBlockWords) || [],
      (this.warnEnabled() && this.newFlaggedWords()?.flaggedWarnWords) || [],
    ),
  );
  protected readonly blocked = computed(() => this.wordsOf('block'));
  protected readonly warned = computed(() => this.wordsOf('warn'));

  /**
   * Gives each word once, in lower case: “Bad” and “bad” become “bad”. Without any the result is
   * an empty string, which is falsy, so the template shows no message.
   */
  private wordsOf(level: TextPiece['level']): string {
    const words = this.pieces().flatMap(piece => (piece.level === level ? [piece.text.toLowerCase()] : []));
    return [...new Set(words)].join(', ');
  }
}
