import { getAssetPath } from '@stencil/core';
import { type ComponentTextTable, componentTextsFile } from '../texts/component-texts';

const FOLDER = 'localization/translations/zuv';
/** If the texts take longer than this, in ms, the page starts in English. */
const TIME_LIMIT = 10_000;

/** The texts of a language; those of the default table when the server has none of its own for it. */
export async function loadTable(
  language: string | undefined,
  baseUrl: string | undefined,
): Promise<ComponentTextTable> {
  const file = componentTextsFile(language);
  try {
    return await fetchTable(`${folderAt(baseUrl)}/${file}`);
  } catch (failure) {
    const fallback = componentTextsFile();
    // If the server didn't respond, a second request would keep the page waiting just as long.
    if (file === fallback || !(failure instanceof MissingTable)) throw failure;
    return fetchTable(`${folderAt(baseUrl)}/${fallback}`);
  }
}

/** The host's own wording for some of the texts, in the folder "overrides" beside the tables. */
export async function loadOverrides(
  language: string | undefined,
  baseUrl: string | undefined,
): Promise<ComponentTextTable> {
  return fetchTable(`${folderAt(baseUrl)}/overrides/${componentTextsFile(language)}`);
}

export function mergeTables(table: ComponentTextTable, overrides: ComponentTextTable): ComponentTextTable {
  const components = Object.entries(overrides).map(([component, texts]) => [
    component,
    { ...table[component], ...texts },
  ]);
  return { ...table, ...Object.fromEntries(components) };
}

class MissingTable extends Error {}

async function fetchTable(address: string): Promise<ComponentTextTable> {
  const answer = await fetch(address, { signal: AbortSignal.timeout(TIME_LIMIT) });
  if (!answer.ok) throw new MissingTable(`The component texts at ${address} answered ${answer.status}.`);
  return (await answer.json()) as ComponentTextTable;
}

function folderAt(baseUrl: string | undefined): string {
  if (baseUrl) return `${baseUrl.replace(/\/+$/, '')}/${FOLDER}`;
  // When bundled into an app, the library has no folder of its own: the tables are among the app's assets.
  const library = new URL(getAssetPath('.'), document.baseURI).href;
  const isBundled = library === new URL('.', document.baseURI).href;
  return `${library}${isBundled ? 'assets/' : ''}${FOLDER}`;
}
