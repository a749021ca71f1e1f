import type { PzrPunch } from '../workforce-frame-api';
import { buildPunchSummary } from './records';
import { getCurrentSession } from './session';

const CHUNK_LENGTH = 5000;

/** The phone's own map of punches. */
export class MapWrapper {
  private variables: { frameWindow?: Window; useRadius: boolean; appId: string } = { useRadius: false, appId: '' };

  setMapVariables(frameWindow: Window, useRadius: boolean, appId: string): void {
    this.variables = { frameWindow, useRadius, appId };
  }

  /** @param dataType "knownplaces" for punches, "users" for timecards */
  async launchMapPlugin(dataType: string, data: unknown, mapId = String(Date.now())): Promise<unknown> {
    const { serverUrl, mobileExtras } = await getCurrentSession().catch(() =>
      Promise.reject({ status: false, value: 'Could not get session data, no map' }),
    );
    const { xsrf = null, knownPlacesInMap = false } = mobileExtras ?? {};
    return this.prepareMap(dataType, data, mapId, serverUrl, xsrf, knownPlacesInMap);
  }

  private async prepareMap(
    dataType: string,
    data: unknown,
    mapId: string,
    serverUrl: string,
    xsrf: string | null,
    knownPlacesInMap: boolean,
  ): Promise<unknown> {
    const plugin = window.pzrPunchMap;
    if (!plugin) throw { status: false, value: 'The map plug-in is not available' };
    const { useRadius, appId } = this.variables;
    const { punches } = (data ?? {}) as { punches?: PzrPunch[] };
    const text = JSON.stringify({
      ...(data as object),
      punches: punches?.map(buildPunchSummary),
      appId,
      serverUrl,
      xsrf,
      knownPlacesInMap,
    });
    for (let index = 0; index * CHUNK_LENGTH < text.length; index++) {
      const chunk = text.slice(index * CHUNK_LENGTH, (index + 1) * CHUNK_LENGTH);
      await plugin.saveDataChunk(mapId, String(index), dataType, chunk);
    }
    return plugin.launchMap(mapId, useRadius);
  }
}
