import type { DemoCompany } from '@stand-ins/records';

/** One click selects all of it, ready to be copied. */
function copyable(text: string): HTMLElement {
  return Object.assign(document.createElement('code'), { textContent: text });
}

/** Lists who can sign in where. */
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
