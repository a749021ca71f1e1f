import type { DemoCompany } from '@stand-ins/records';

/** A text that is selected completely with one click, for copying. */
function copyable(text: string): HTMLElement {
  return Object.assign(document.createElement('code'), { textContent: text });
}

/** Lists the companies and the users who can sign in. */
export async function listDemoUsers(panel: HTMLElement): Promise<void> {
  const { companies } = (await (await fetch('/stand-ins/demo.json')).json()) as { companies: DemoCompany[] };
  for (const { name, accessCode, users } of companies) {
    const table = panel.appendChild(document.createElement('table'));
    table.createCaption().append(`${name}: `, copyable(accessCode));
    for (const { name, password, role, timeProduct, otherTimeProducts = [], note } of users) {
      const timeProducts = [timeProduct, ...otherTimeProducts].join(' + ').toLowerCase();
      const row = table.insertRow();
      row.insertCell().append(copyable(name));
      row.insertCell().append(copyable(password));
      row.insertCell().append([role, timeProducts, note].filter(Boolean).join(', '));
    }
  }
}
