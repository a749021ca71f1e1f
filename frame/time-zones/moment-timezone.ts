import moment from 'moment-timezone/moment-timezone';
import zones from './zones.json';

/**
 * What the apps get for "moment-timezone" (a path in "tsconfig.base.json"): the package with the clocks of the years
 * that users see. Its own data goes back to 1835 and weighs four times as much.
 */
moment.tz.load(zones);

export type { Moment, MomentInput } from 'moment';
export default moment;
