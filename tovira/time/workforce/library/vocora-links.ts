import { isWebAddress } from '@frame/http';
import { libraryLog } from './log';
import { APP_FLAVOR_KEY, PERSON_ID_KEY, getCurrentSession, librarySettings } from './session';

export const VocoraLinkLauncher = { PZR: 'PZR', QDL: 'QDL', MYPANE: 'MYPANE' } as const;
export type VocoraLinkLauncher = keyof typeof VocoraLinkLauncher;

const VocoraLinkFeature = { TILE_CLICK: 'TILE_CLICK', AUTH: 'AUTH' } as const;

export interface VocoraLinkPayload {
  feature: string;
  launchedBy: VocoraLinkLauncher;
  userId: string | null;
  vanityUrl: string;
  tenantId: string;
  redirectUrl: string;
}

export interface LinkAnswer {
  status: boolean;
  value: string;
}

const refuse = (value: string) => Promise.reject<never>({ status: false, value });
const launcherFor = (launcher: VocoraLinkLauncher) =>
  sessionStorage.getItem(APP_FLAVOR_KEY) === 'hxn' ? VocoraLinkLauncher.MYPANE : launcher;

/** `btoa` throws on characters beyond Latin-1. */
const asciiJson = (value: unknown) =>
  JSON.stringify(value).replace(/[^ -~]/g, unit => `\\u${unit.charCodeAt(0).toString(16).padStart(4, '0')}`);

export function openVocoraUniversalLink(payload: VocoraLinkPayload, callerName: string): void {
  const host = (librarySettings.linkHost ?? payload.vanityUrl).replace(/\/$/, '');
  const path = payload.launchedBy === VocoraLinkLauncher.MYPANE ? '/hxnvocora/' : '/vocora/';
  const link = `${host}${path}?payload=${encodeURIComponent(btoa(asciiJson(payload)))}`;
  if (!isWebAddress(link)) throw new Error('The messaging product has no web address.');
  libraryLog.info('UniversalLinks', `${callerName} - launching universal link to Vocora`);
  librarySettings.openPage(link);
}

export function launchVocoraLink(
  redirectUrl: string,
  tenantId: string,
  vanityUrl: string,
  launcher: VocoraLinkLauncher = VocoraLinkLauncher.PZR,
  userId: string | null = null,
): void {
  const payload = {
    feature: VocoraLinkFeature.TILE_CLICK,
    launchedBy: launcherFor(launcher),
    userId: userId ?? sessionStorage.getItem(PERSON_ID_KEY),
    vanityUrl,
    tenantId,
    redirectUrl,
  };
  openVocoraUniversalLink(payload, 'launchUniversalLink');
}

export async function launchTileLink(redirectUrl: string, tenantId: string, vanityUrl: string): Promise<LinkAnswer> {
  const session = await getCurrentSession().catch(() => null);
  if (!session?.personId) return refuse('Could not launch Universal Link from Tile.');
  launchVocoraLink(redirectUrl, tenantId, vanityUrl, VocoraLinkLauncher.QDL, String(session.personId));
  return { status: true, value: `Universal Link from Tile has been launched: ${redirectUrl}` };
}

export async function authVocora(payload: Record<string, unknown>): Promise<LinkAnswer> {
  const { personId, mobileExtras } = await getCurrentSession().catch(() =>
    refuse('Could not authenticate Vocora user.'),
  );
  const { tenantId, vanityUrl } = mobileExtras?.vocora ?? {};
  if (!personId || !tenantId || !vanityUrl) {
    return refuse(
      `Could not authenticate Vocora user, invalid params - userId: ${personId} tenantId: ${tenantId} vanityUrl: ${vanityUrl}`,
    );
  }
  const credentials = {
    launchedBy: launcherFor(VocoraLinkLauncher.QDL),
    userId: String(personId),
    tenantId,
    vanityUrl,
  };
  openVocoraUniversalLink(
    { feature: VocoraLinkFeature.AUTH, redirectUrl: vanityUrl, ...payload, ...credentials },
    'authVocora',
  );
  return { status: true, value: 'Vocora authentication credentials have been generated.' };
}
