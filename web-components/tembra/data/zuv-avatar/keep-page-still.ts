import { KeyCode } from '../../utils';

/** Space follows the link on keyup; without this, its keydown would scroll the page. */
export const keepPageStill = (event: KeyboardEvent) => {
  if (event.keyCode === KeyCode.SPACE) event.preventDefault();
};
