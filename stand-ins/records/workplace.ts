export interface Position {
  latitude: number;
  longitude: number;
}

/** Everybody's workplace: the centre of the geofence, and its radius in metres. */
export const WORKPLACE = { name: 'Main site', latitude: 39.2866, longitude: -76.6099, radius: 200 };

/** The positions that can be selected in the phone's controls. */
export const POSITIONS = {
  inside: { latitude: 39.2869, longitude: -76.6103 },
  outside: { latitude: 39.3299, longitude: -76.6205 },
} satisfies Record<string, Position>;

const METRES_PER_DEGREE = 111_320;

export function isInsideFence({ latitude, longitude }: Position): boolean {
  const north = latitude - WORKPLACE.latitude;
  const east = (longitude - WORKPLACE.longitude) * Math.cos((latitude * Math.PI) / 180);
  return Math.hypot(north, east) * METRES_PER_DEGREE <= WORKPLACE.radius;
}
