import { KeyCode } from '../../utils';

/** Space follows the link when it goes up; going down it would scroll the page. */
export const keepPageStill = (event: KeyboardEvent) => {
  if (event.keyCode === KeyCode.SPACE) event.preventDefault();
};
