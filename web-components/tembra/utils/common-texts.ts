import { translateComponentText } from '../foundation/texts/component-texts';
import { tembraConfig } from './config';

/** What an empty list shows. Ask for it in `render`: the texts may come later than the element. */
export const getNoOptionsText = (): string =>
  translateComponentText(tembraConfig.get('_t'), 'SELECT.NO_OPTIONS_STRING.message', 'No options found.');
