import { escapeHtml } from '@tovira/ui/formats/escape-html';
import type { WithholdingFormQuestionnaire } from '../tax-forms-api';

/** The page is written into its frame, so these addresses are relative to the app's page. */
const OWN_FILES = '../withholding-form-iframe/iframe';

const HEAD = `<!doctype html>
<html lang="en">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<script src="{BASE_FORM_ENGINE_URL}/public/dom.js"></script>
<script src="${OWN_FILES}/resize.js"></script>
<script src="{BASE_FORM_ENGINE_URL}/public/toolkit.js"></script>
<script src="{BASE_FORM_ENGINE_URL}/public/client.js"></script>
<link rel="stylesheet" href="${OWN_FILES}/iframe.css">
</head>
<body>
<div id="fe-html" class="fe fe-html fe-{PLATFORM_NAME}"><div class="fe-body"><div class="fe-container"></div></div></div>`;

const SETTINGS = `
var formEngineBaseUrl = '{BASE_FORM_ENGINE_URL}';
var formEngineFormPath = '{FORM_PATH}';
var formEnginePlatformName = '{PLATFORM_NAME}';
var formEnginePrefillData = {PREFILL_DATA};
`;

const PLACEHOLDER = /\{(BASE_FORM_ENGINE_URL|FORM_PATH|PLATFORM_NAME|PREFILL_DATA)\}/g;

/** JSON, escaped so that it can't end a script element or a text in single quotes. */
const inlineJson = (value: unknown) =>
  JSON.stringify(value ?? null).replace(
    /[<'\u2028\u2029]/g,
    letter => `\\u${letter.charCodeAt(0).toString(16).padStart(4, '0')}`,
  );

const THIS_MACHINE = /^(.+\.)?localhost$/;

/**
 * The engine's scripts run in the app's origin and could read the tokens. So they are only loaded from known hosts, and over
 * HTTPS, except on the developer's machine.
 */
function checkEngine(baseUrl: string, hosts: readonly string[]): void {
  const { protocol, hostname } = new URL(baseUrl);
  const isSafe = protocol === 'https:' || (protocol === 'http:' && THIS_MACHINE.test(hostname));
  if (!isSafe) throw new Error('The form engine has no HTTPS address.');
  if (!hosts.includes(hostname))
    throw new Error(`The form engine's host "${hostname}" is missing in "formEngineHosts" in the configuration file.`);
}

/** The frame's page for a questionnaire. Filled in one pass, so that no value is taken for a placeholder. */
export function framePage(
  { baseUrl, formPath, prefillData }: WithholdingFormQuestionnaire,
  platform: string,
  engineHosts: readonly string[],
): string {
  checkEngine(baseUrl, engineHosts);
  const texts: Record<string, string> = { BASE_FORM_ENGINE_URL: baseUrl, FORM_PATH: formPath, PLATFORM_NAME: platform };
  const head = HEAD.replace(PLACEHOLDER, (_, name: string) => escapeHtml(texts[name]));
  const settings = SETTINGS.replace(PLACEHOLDER, (_, name: string) =>
    name in texts ? inlineJson(texts[name]).slice(1, -1) : inlineJson(prefillData),
  );
  return `${head}<script>${settings}</script><script src="${OWN_FILES}/iframe.js"></script></body></html>`;
}
