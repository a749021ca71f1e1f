import type {} from '@shell/common/lumeno-common';
import { byId, onClick } from './shared/dom';

const SENDER = 'lumenoTester';
const KEY = 'myKey';
const { DATA } = window.LumenoCommon;

/** Functions by the name in an entry's `data-functiontorun`. Each returns the line to show in the results. */
const FUNCTIONS: Record<string, () => Promise<string>> = {
  async setGlobalData() {
    const { action, data } = await DATA.setGlobalData(window, SENDER, { key: KEY, value: btoa('myValue') });
    return `${action} = ${data.success}`;
  },
  async getGlobalData() {
    const { data } = await DATA.getGlobalData(window, SENDER, { key: KEY });
    return `Data for key "${KEY}" = ${data.value}`;
  },
};

const dialog = byId<HTMLDialogElement>('dialog');

function show(results: string): void {
  byId('results').textContent = results;
  dialog.showModal();
}

for (const entry of document.querySelectorAll<HTMLElement>('[data-functiontorun]')) {
  entry.addEventListener('click', () => FUNCTIONS[entry.dataset['functiontorun']!]().then(show, console.error));
}
onClick('close', () => dialog.close());
// The content fills the dialog, so the dialog itself is the target only if the user clicks the backdrop.
dialog.addEventListener('click', ({ target }) => target === dialog && dialog.close());
