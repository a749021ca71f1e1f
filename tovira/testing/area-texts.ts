import communication from '../communication/texts.en.json';
import pay from '../pay/texts.en.json';
import people from '../people/texts.en.json';
import performance from '../performance/texts.en.json';
import schedules from '../schedules/texts.en.json';
import structure from '../structure/texts.en.json';
import time from '../time/texts.en.json';
import timesheets from '../timesheets/texts.en.json';
import ui from '../ui/texts.en.json';

/** Of all areas, for tests of parts that no area's file provides. "tools/english-texts.spec.ts" checks what each brings. */
export const areaTexts = {
  ...communication,
  ...pay,
  ...people,
  ...performance,
  ...schedules,
  ...structure,
  ...time,
  ...timesheets,
  ...ui,
};
