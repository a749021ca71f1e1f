import { h } from '@stencil/core';
import { KeyCode, tembraConfig, translateComponentText } from '../../utils';

type SearchBar = HTMLElement & { value?: string; setFocus(visible?: boolean): Promise<void> };

interface FieldSettings {
  /** The list belongs to a menu of actions, not of choices. */
  isPlainMenu?: boolean;
  class?: string;
  [property: string]: unknown;
}

/** The search above a list of options: in a field of the list's own, or in that of the dialog around it. */
export class ListSearch {
  text = '';
  own?: SearchBar;

  constructor(
    private readonly findDialog: () => Element | null,
    private readonly onSearch: () => void,
  ) {}

  get inDialog(): SearchBar | null | undefined {
    return this.findDialog()?.querySelector<SearchBar>('zuv-searchbar');
  }

  readonly follow = ({ detail }: CustomEvent<{ value?: string }>): void => {
    const text = detail?.value?.trim() ?? '';
    if (text === this.text) return;
    this.text = text;
    this.onSearch();
  };

  /** Further settings are passed to the field as its properties. */
  render({ isPlainMenu, class: ownClass = '', ...properties }: FieldSettings) {
    return [
      <zuv-searchbar
        class={{ searchbar: true, 'zuv-menu-non-selectable': !!isPlainMenu, [ownClass]: !!ownClass }}
        inputAriaLabel={translateComponentText(
          tembraConfig.get('_t'),
          'SELECT.SEARCH_ARIA_LABEL.message',
          'Search in the list of options below',
        )}
        {...properties}
        onZuvChange={this.follow}
        ref={(searchBar?: HTMLElement) => (this.own = searchBar as SearchBar)}></zuv-searchbar>,
      <zuv-divider direction="horizontal" hasMargin={false}></zuv-divider>,
    ];
  }
}

/** Whether the key types something into a search field. */
export function isTyping({ keyCode, ctrlKey, metaKey, altKey }: KeyboardEvent): boolean {
  if (ctrlKey || metaKey || altKey) return false;
  const ranges = [
    [KeyCode.LETTER_A, KeyCode.LETTER_Z],
    [KeyCode.ZERO, KeyCode.NINE],
    [96, 111], // numeric pad
    [186, 192], // punctuation
  ];
  return keyCode === KeyCode.BACKSPACE || ranges.some(([first, last]) => keyCode >= first && keyCode <= last);
}
