import { INTERVAL, READY_TIMEOUT } from '@shell/common/constants';
import { Logger } from './logger';

/** A product handler that the drawer starts. */
export interface ProductHandler {
  initHandler(page: Window): Promise<unknown>;
}

declare global {
  interface Window {
    /** Every handler that the drawer page hosts. */
    zuvHandlers: string[];
    /** Those that the drawer starts; the others start themselves. */
    importHandlers: string[];
    /** The modules of the handler script, by the handler's name. */
    zuvHandlerModules?: Record<string, { handler: ProductHandler }>;
    /** The handlers that are listening although session storage refused their mark, because the phone is full. */
    unmarkedHandlers?: string[];
  }
}

/** Starts the handlers of `importHandlers`. If one fails, the others still start. */
export function initHandlers(page: Window): void {
  for (const name of page.importHandlers) void startHandler(page, name);
}

async function startHandler(page: Window, name: string): Promise<void> {
  Logger.info(`Trying to dynamically import ${name} handler`);
  try {
    const { handler } = importHandler(page, name);
    Logger.info(`Successfully imported ${name} handler`);
    handler.initHandler(page).catch(() => undefined);
  } catch {
    Logger.error(`Failed to import ${name} handler`);
  }
}

function importHandler(page: Window, name: string): { handler: ProductHandler } {
  const modules = page.zuvHandlerModules ?? {};
  if (!Object.hasOwn(modules, name)) throw new Error(`The handler script holds no "${name}".`);
  return modules[name]!;
}

/** Marks a handler as listening, in the web view's session storage. */
export function markStarted(page: Window, name: string): void {
  try {
    page.sessionStorage.setItem(name, 'true');
  } catch {
    (page.unmarkedHandlers ??= []).push(name);
  }
}

export function hasStarted(page: Window, name: string): boolean {
  return page.sessionStorage.getItem(name) === 'true' || page.unmarkedHandlers?.includes(name) === true;
}

/**
 * Waits up to 15 seconds until the named handlers are listening. If one never starts, the others are still asked.
 * Returns whether all of them are.
 */
export async function handlersStarted(page: Window, names: string[]): Promise<boolean> {
  for (let polls = 0; polls < READY_TIMEOUT; polls++) {
    if (names.every(name => hasStarted(page, name))) return true;
    await new Promise(resolve => setTimeout(resolve, INTERVAL));
  }
  return false;
}
