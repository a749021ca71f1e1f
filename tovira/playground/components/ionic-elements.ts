/*
 * Registers the Ionic custom elements that the sample pages write as bare tags. Every module
 * exports its function under the same name, so each import is renamed after its element.
 */
import { defineCustomElement as avatar } from '@ionic/core/components/ion-avatar.js';
import { defineCustomElement as chip } from '@ionic/core/components/ion-chip.js';
import { defineCustomElement as item } from '@ionic/core/components/ion-item.js';
import { defineCustomElement as label } from '@ionic/core/components/ion-label.js';
import { defineCustomElement as listHeader } from '@ionic/core/components/ion-list-header.js';
import { defineCustomElement as list } from '@ionic/core/components/ion-list.js';
import { defineCustomElement as note } from '@ionic/core/components/ion-note.js';
import { defineCustomElement as radioGroup } from '@ionic/core/components/ion-radio-group.js';
import { defineCustomElement as radio } from '@ionic/core/components/ion-radio.js';
import { defineCustomElement as selectOption } from '@ionic/core/components/ion-select-option.js';
import { defineCustomElement as select } from '@ionic/core/components/ion-select.js';
import { defineCustomElement as textarea } from '@ionic/core/components/ion-textarea.js';

/** The samples use the bare elements: the Angular wrappers of the form controls would grow the first screen. */
export function defineIonicElements(): void {
  // A page that uses another bare Ionic tag needs it added here, or the browser leaves that tag as
  // an unknown, inert element.
  const elements = [
    avatar,
    chip,
    item,
    label,
    list,
    listHeader,
    note,
    radio,
    radioGroup,
    select,
    selectOption,
    textarea,
  ];
  // Ionic's define functions skip a tag that is already registered, so several pages can call this
  // from their constructors.
  for (const define of elements) define();
}
