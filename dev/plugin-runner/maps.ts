import { succeeded, zuvMapping } from './faces';
import { chunkSubstr, getPropByPath, isEmpty } from './utilities';

export const DATA_CHUNK_SIZE = 5000;
const KNOWN_PLACES_ENDPOINT = 'mobileapp/knownplaces';
const TIMECARD_ENDPOINT = 'mobileapp/timecarddata';
const KNOWN_PLACES_MULTI_ENDPOINT = 'mobileapp/knownplacesmulti';
const MAPPING_USE_RADIUS = 'EMPLOYEE_VIEW_KNOWNPLACE_AREA';
const DATA_TYPES = { PUNCH_DATA: 'knownplaces', TIMECARD_DATA: 'users' } as const;
const MAPS = { PUNCH_MAP: 'punch', TIMECARD_MAP: 'timecard' } as const;
const TOTAL_USERS = 150;
const EDIT_BY_EMPLOYEE = -1;
const VALIDATION = { GPS: 'GPS', WIFI: 'WIFI' } as const;
const GEOFENCE_METHOD_ID = { UNDEFINED: -1, GPS: 0, WIFI: 1 } as const;
const GEOFENCE_METHOD = { GPS: 'gps', WIFI: 'wifi' } as const;

/** The centre of the test data, and how far its places are spread, in metres. */
export interface Area {
  latitude: number;
  longitude: number;
  radius: number;
}

/** Enough places for more than one chunk. Every third is recognised by its wireless network. */
const knownPlacesAround = ({ latitude, longitude, radius }: Area) =>
  Array.from({ length: 60 }, (_, index) => ({
    name: `Site ${index + 1}`,
    position: { latitude: latitude + (index % 8) / 500, longitude: longitude + Math.floor(index / 8) / 500 },
    radius,
    wifi: index % 3 === 2 ? { ssid: `Site-${index + 1}` } : {},
  }));

export function buildPunchTileContract(places: ReturnType<typeof knownPlacesAround>) {
  return {
    map: MAPS.PUNCH_MAP,
    source: KNOWN_PLACES_ENDPOINT,
    rights: [MAPPING_USE_RADIUS],
    [DATA_TYPES.PUNCH_DATA]: places.map(place => {
      const method = isEmpty(place.wifi) ? 'GPS' : 'WIFI';
      return {
        name: place.name,
        ...place.position,
        radius: place.radius,
        ssid: getPropByPath(place, 'wifi.ssid', ''),
        validation: VALIDATION[method],
        geofenceMethod: GEOFENCE_METHOD[method],
      };
    }),
  };
}

function buildTimecardContract(places: ReturnType<typeof knownPlacesAround>) {
  return {
    map: MAPS.TIMECARD_MAP,
    source: TIMECARD_ENDPOINT,
    placesSource: KNOWN_PLACES_MULTI_ENDPOINT,
    [DATA_TYPES.TIMECARD_DATA]: Array.from({ length: TOTAL_USERS }, (_, index) => {
      const { position, wifi } = places[index % places.length]!;
      const geofenceMethodId = GEOFENCE_METHOD_ID[isEmpty(wifi) ? 'GPS' : 'WIFI'];
      const punch = { time: Date.now() - index * 60_000, ...position, geofenceMethodId, editBy: EDIT_BY_EMPLOYEE };
      return { name: `Employee ${index + 1}`, punches: [punch] };
    }),
  };
}

/** The plug-in handles calls in order, so there is no need to wait for a response. */
export function showMap(dataType: string, contract: object): void {
  console.log(contract);
  const mapId = String(Date.now());
  chunkSubstr(JSON.stringify(contract), DATA_CHUNK_SIZE).forEach(
    (piece, index) => void zuvMapping.saveDataChunk(mapId, String(index), dataType, piece).then(succeeded),
  );
  void zuvMapping.launchMap(mapId, true).then(succeeded);
}

export const showPunchMap = (area: Area) =>
  showMap(DATA_TYPES.PUNCH_DATA, buildPunchTileContract(knownPlacesAround(area)));

export const showTimecardMap = (area: Area) =>
  showMap(DATA_TYPES.TIMECARD_DATA, buildTimecardContract(knownPlacesAround(area)));
