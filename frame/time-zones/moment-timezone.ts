import moment from 'moment-timezone/moment-timezone';
import zones from './zones.json';

/**
 * Replaces "moment-timezone" by a path in `tsconfig.base.json`: the same package, with time zone data only from 2010
 * on. Its own data goes back to 1835 and is four times as large.
 */
moment.tz.load(zones);

export type { Moment, MomentInput } from 'moment';
export default moment;
