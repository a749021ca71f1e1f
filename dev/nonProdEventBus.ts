/*
 * Makes four bus functions global at once, but starts the bus on load.
 */
import { DeveloperEventBus } from './shared/event-bus';

const bus = new DeveloperEventBus(window);
/**
 * Callers use these without the bus as `this`.
 */
const { generateMessage, createResponse, sendMessage, fireEvent } = bus;
Object.assign(window, { generateMessage, createResponse, sendMessage, fireEvent });
window.addEventListener('load', () => bus.start());
