import communication from './communication/texts.en.json';
import pay from './pay/texts.en.json';
import people from './people/texts.en.json';
import performance from './performance/texts.en.json';
import playground from './playground/texts.en.json';
import schedules from './schedules/texts.en.json';
import structure from './structure/texts.en.json';
import time from './time/texts.en.json';
import timesheets from './timesheets/texts.en.json';
import ui from './ui/texts.en.json';

/** The English texts of the areas and of what they share, loaded with the first: an area may name another's pages. */
export const texts = {
  ...communication,
  ...pay,
  ...people,
  ...performance,
  ...playground,
  ...schedules,
  ...structure,
  ...time,
  ...timesheets,
  ...ui,
};
