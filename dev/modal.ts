/*
 * Compares three ways to show a modal: on the page alone, on the page with a `goModal` message,
 * and as a requested confirmation dialog.
 */
import { byId, onClick } from './shared/dom';
import { send } from './shared/send';

const showModal = (isShown: boolean) => (byId('modal').hidden = !isShown);

onClick('worst', () => showModal(true));
onClick('better', () => {
  send('goModal', { modal: true });
  showModal(true);
});
onClick('best', () => {
  send('confirmationDialog', {
    message: 'Warning! Do not leave this page! If you do a unicorn will die.',
    positiveButtonText: 'OK',
    negativeButtonText: 'Cancel',
  });
  // Hides the page's own modal, which another button may have opened.
  showModal(false);
});
onClick('close', () => {
  send('goModal', { modal: false });
  showModal(false);
});

// The result of the dialog isn't used here.
window.handleEventBusMessage = () => undefined;
