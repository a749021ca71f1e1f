import { chromium, type Browser } from 'playwright-core';
import { findChromium } from '../tools/chromium.mjs';

/** Starts a Chromium with long timeouts for slow machines: each step still continues as soon as it can. */
export async function launchBrowser(): Promise<Browser> {
  const browser = await chromium.launch({ executablePath: findChromium() });
  return browser.on('context', context => context.setDefaultTimeout(Number(process.env['STEP_TIMEOUT'] ?? 120_000)));
}
