/*
 * Starts the event bus tester once the page has loaded.
 */
import { EventBusTester } from './tester/event-bus-tester';

window.addEventListener('load', () => new EventBusTester(window).start());
