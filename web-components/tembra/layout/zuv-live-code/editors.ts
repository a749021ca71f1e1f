/*
 * Sets up the CodeMirror editors for HTML, CSS and JavaScript, with a common set of extensions and
 * two switchable themes. A CodeEditor builds its view from the extensions of its language, the
 * theme slot and a listener that hands the full text to onUpdate. Text set from outside passes
 * through the same listener, so the owner also hears of changes it made itself. That circle ends
 * in setText, which ignores a text that is already there.
 */
import { autocompletion, closeBrackets, closeBracketsKeymap, completionKeymap } from '@codemirror/autocomplete';
import { defaultKeymap, history, historyKeymap } from '@codemirror/commands';
import { css } from '@codemirror/lang-css';
import { html } from '@codemirror/lang-html';
import { javascript } from '@codemirror/lang-javascript';
import {
  HighlightStyle,
  bracketMatching,
  defaultHighlightStyle,
  foldGutter,
  foldKeymap,
  indentOnInput,
  syntaxHighlighting,
} from '@codemirror/language';
import { lintKeymap } from '@codemirror/lint';
import { highlightSelectionMatches, searchKeymap } from '@codemirror/search';
import { Compartment, type Extension } from '@codemirror/state';
import { EditorView, drawSelection, highlightActiveLine, keymap, lineNumbers } from '@codemirror/view';
import { tagSource, tokenSource } from './completions';

export type Language = 'HTML' | 'CSS' | 'JS';

/** Tab keeps moving the focus, so that keyboard users can leave an editor. */
const STANDARD: Extension = [
  lineNumbers(),
  foldGutter(),
  history(),
  drawSelection(),
  indentOnInput(),
  bracketMatching(),
  closeBrackets(),
  highlightActiveLine(),
  highlightSelectionMatches(),
  keymap.of([
    ...closeBracketsKeymap,
    ...defaultKeymap,
    ...searchKeymap,
    ...historyKeymap,
    ...foldKeymap,
    ...completionKeymap,
    ...lintKeymap,
  ]),
];

/**
 * With override, the given source replaces the completions that come with the language. JS has
 * none, so it keeps those of the JavaScript package.
 */
const LANGUAGES: Record<Language, () => Extension> = {
  HTML: () => [STANDARD, autocompletion({ override: [tagSource] }), html()],
  CSS: () => [css(), autocompletion({ override: [tokenSource] }), STANDARD],
  JS: () => [javascript(), autocompletion(), STANDARD],
};

/** The kit's colours, mixed with black or white until they stand out from the ground. */
function themeOf(dark: boolean): Extension {
  // The percentage belongs to black or white, and the highlight colour gets the rest: 40% of it on
  // dark ground, 75% on light.
  const [color, backgroundColor, mix] = dark ? ['#f0f0f0', '#222', 'white 60%'] : ['#111', '#fff', 'black 25%'];
  // Styles without a colour, such as bold or underlined ones, stay as they are.
  const specs = defaultHighlightStyle.specs.map(spec =>
    spec['color'] ? { ...spec, color: `color-mix(in srgb, ${spec['color']}, ${mix})` } : spec,
  );
  return [
    EditorView.theme({ '&': { color, backgroundColor } }, { dark }),
    syntaxHighlighting(HighlightStyle.define(specs)),
  ];
}

/**
 * Built once and shared, so that a change of theme only swaps ready extensions.
 */
const [LIGHT, DARK] = [themeOf(false), themeOf(true)];
/**
 * A compartment is just a key. Each editor's state keeps its own content for it, so one serves
 * them all.
 */
const themeSlot = new Compartment();

interface EditorOptions {
  area: HTMLElement;
  language: Language;
  text: string;
  isDark: boolean;
  /** Called for every update of the view: of its text, its selection or its layout. */
  onUpdate: (text: string) => void;
}

export class CodeEditor {
  private readonly view: EditorView;

  constructor({ area, language, text, isDark, onUpdate }: EditorOptions) {
    // The area must already be in the shadow tree: CodeMirror puts its style sheets into the given
    // root, and styles in the document would not reach the editor.
    this.view = new EditorView({
      parent: area,
      root: area.getRootNode() as ShadowRoot,
      doc: text,
      extensions: [
        LANGUAGES[language](),
        themeSlot.of(isDark ? DARK : LIGHT),
        EditorView.contentAttributes.of({ 'aria-label': language, tabindex: '0' }),
        // Ignore mere focus changes: the first click into the preview would rebuild it, and be lost.
        EditorView.updateListener.of(({ state, docChanged, selectionSet, geometryChanged }) => {
          // A moved cursor or a new layout reports the same text again, so the receiver has to
          // cope with repeats.
          if (docChanged || selectionSet || geometryChanged) onUpdate(state.doc.toString());
        }),
      ],
    });
  }

  get text(): string {
    return this.view.state.doc.toString();
  }

  setText(insert: string): void {
    // Typed text comes back here through the owner's property. Without the comparison, each key
    // press would replace the whole document and disturb the cursor.
    if (insert !== this.text) this.view.dispatch({ changes: { from: 0, to: this.view.state.doc.length, insert } });
  }

  setDark(isDark: boolean): void {
    // Only the slot's content changes; text, selection and undo history stay.
    this.view.dispatch({ effects: themeSlot.reconfigure(isDark ? DARK : LIGHT) });
  }
}
