import { translateComponentText } from '../foundation/texts/component-texts';
import { tembraConfig } from './config';

/** The text of an empty list. Call this in `render`: the texts may load later than the element. */
export const getNoOptionsText = (): string =>
  translateComponentText(tembraConfig.get('_t'), 'SELECT.NO_OPTIONS_STRING.message', 'No options found.');
