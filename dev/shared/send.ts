import type {} from './event-bus';

/** Sends a message through the developer event bus, which the page loads after its own script. */
export const send = (action: string, data?: unknown): void => window.sendMessage(window.generateMessage(action, data));
