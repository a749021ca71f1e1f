/*
 * Sends the form's texts as a request for a dialog; the user's choice comes back later as a
 * separate message.
 */
import { byId, onClick } from './shared/dom';
import { send } from './shared/send';

const textOf = (id: string) => byId<HTMLInputElement>(id).value;

onClick('show', () =>
  send('confirmationDialog', {
    message: textOf('title'),
    positiveButtonText: textOf('positive'),
    negativeButtonText: textOf('negative'),
  }),
);

window.handleEventBusMessage = ({ action, data }) => {
  if (action !== 'confirmationDialogResponse') return;
  const { buttonPressed } = data as { buttonPressed?: string };
  // A response without a button counts as not positive and shows `Truth`.
  byId('message').textContent = buttonPressed === 'positive' ? 'You monster!' : 'Truth';
};
