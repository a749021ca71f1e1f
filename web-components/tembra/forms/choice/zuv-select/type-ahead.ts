import { debounce, KeyCode } from '../../../utils';

/** After this pause, in milliseconds, the next letter starts a new search. */
const PAUSE = 500;

interface Labelled {
  label: string;
  disabled: boolean;
}

/** The next option after the current one that begins with the text. */
export function findTypeAheadMatch<O extends Labelled>(options: O[], text: string, current?: O): O | undefined {
  const startsWith = ({ label }: O) => label.toLowerCase().startsWith(text);
  const candidates = options.filter(option => !option.disabled && startsWith(option));
  if (text.length > 1 && current && startsWith(current)) return current;
  const next = candidates.indexOf(current as O) + 1;
  return candidates[next] ?? candidates[0];
}

/** Finds options by their first letters while the user types them. */
export class TypeAhead {
  private keyUpString = '';
  private shortcutKey?: number;
  private readonly forgetLater = debounce(() => (this.keyUpString = ''), PAUSE);

  /** A letter pressed together with one of these is a command. It may be released after them. */
  press({ keyCode, ctrlKey, metaKey, altKey }: KeyboardEvent): void {
    this.shortcutKey = ctrlKey || metaKey || altKey ? keyCode : undefined;
  }

  /** The option to select for a released key. The same letter again selects the next option that begins with it. */
  release<O extends Labelled>({ keyCode }: KeyboardEvent, options: O[], current?: O): O | undefined {
    const letter = String.fromCharCode(keyCode).toLowerCase();
    const isTyped =
      (keyCode >= KeyCode.LETTER_A && keyCode <= KeyCode.LETTER_Z) ||
      (keyCode >= KeyCode.ZERO && keyCode <= KeyCode.NINE);
    if (!isTyped || keyCode === this.shortcutKey) {
      this.keyUpString = '';
      return undefined;
    }
    const isRepeated = this.keyUpString !== '' && Array.from(this.keyUpString).every(typed => typed === letter);
    if (!isRepeated) {
      this.keyUpString += letter;
      this.forgetLater();
    }
    const match = findTypeAheadMatch(options, this.keyUpString, current);
    if (!match) this.keyUpString = '';
    return match;
  }
}
