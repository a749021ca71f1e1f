/*
 * Answers the event bus when it asks whether the page holds unsaved data, which is so while its
 * input field isn't empty.
 */
import { byId } from './shared/dom';
import type {} from './shared/event-bus';

const field = byId<HTMLInputElement>('data');

field.addEventListener('input', () => (byId('status').textContent = field.value ? 'You have unsaved data.' : ''));

window.handleEventBusMessage = message => {
  // Other messages get no answer from here.
  if (message.action !== 'isUnsavedDataPresent') return;
  // Reads the field at the time of the question, so no separate flag can fall behind. Spaces alone
  // count as data.
  window.sendMessage(window.createResponse(message, { unsavedData: field.value !== '' }));
};
