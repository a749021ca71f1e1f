import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import latest from 'moment-timezone/data/packed/latest.json' with { type: 'json' };
import moment from 'moment-timezone/moment-timezone-utils.js';

const [FIRST_YEAR, LAST_YEAR] = [2010, 2037];

/** The offsets of all time zones in the years that users see. Zones with identical offsets are merged. */
export function recentZones() {
  const { version, links } = latest;
  const zones = latest.zones.map(zone => moment.tz.unpack(zone));
  const recent = moment.tz.filterLinkPack({ version, zones, links }, FIRST_YEAR, LAST_YEAR);
  return { version, zones: recent.zones, links: recent.links, countries: [] };
}

if (import.meta.main) {
  const file = join(import.meta.dirname, '../frame/time-zones/zones.json');
  writeFileSync(file, `${JSON.stringify(recentZones(), null, 2)}\n`);
}
