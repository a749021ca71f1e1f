import signIn from '@auth-flow/texts.en.json';
import communication from './communication/texts.en.json';
import core from './core/texts.en.json';
import pay from './pay/texts.en.json';
import people from './people/texts.en.json';
import performance from './performance/texts.en.json';
import schedules from './schedules/texts.en.json';
import structure from './structure/texts.en.json';
import time from './time/texts.en.json';
import timesheets from './timesheets/texts.en.json';
import ui from './ui/texts.en.json';

/**
 * The English texts of every screen: they answer whatever the user's language lacks. Outside the shell the app signs
 * users in itself.
 */
export const texts = {
  ...signIn,
  ...core,
  ...ui,
  ...communication,
  ...pay,
  ...people,
  ...performance,
  ...schedules,
  ...structure,
  ...time,
  ...timesheets,
};
