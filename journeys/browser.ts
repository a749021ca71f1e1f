import { chromium, type Browser } from 'playwright-core';
import { findChromium } from '../tools/chromium.mjs';

/** A Chromium whose pages give a slow machine its time: each step goes on as soon as it can. */
export async function launchBrowser(): Promise<Browser> {
  const browser = await chromium.launch({ executablePath: findChromium() });
  return browser.on('context', context => context.setDefaultTimeout(Number(process.env['STEP_TIMEOUT'] ?? 120_000)));
}
