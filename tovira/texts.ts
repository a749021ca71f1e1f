import communication from './communication/texts.en.json';
import pay from './pay/texts.en.json';
import people from './people/texts.en.json';
import performance from './performance/texts.en.json';
import structure from './structure/texts.en.json';
import time from './time/texts.en.json';
import timesheets from './timesheets/texts.en.json';
import ui from './ui/texts.en.json';
import core from './core/texts.en.json';

/** The English texts of every screen: they answer whatever the user's language lacks. */
export const texts = {
  ...core,
  ...ui,
  ...communication,
  ...pay,
  ...people,
  ...performance,
  ...structure,
  ...time,
  ...timesheets,
};
