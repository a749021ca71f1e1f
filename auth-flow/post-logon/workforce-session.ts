import type { ProductPlugins } from '@plugins/install';
import { DatabaseCommand, type OfflineSession, type ProductAnswer } from '@plugins/velquist/commands';

/** What the workforce product's native plug-in needs to know of a session. */
export interface WorkforceSessionRecord {
  appID: 'ZuvLumeno';
  /** The company's workforce address. */
  server: string;
  isOrganizationalDevice: boolean;
  mobileAppData: { name?: string; version?: string };
  credentialsData: { personId: string; personName: string };
}

/** Opens the session in which the phone stores a person's offline punches. */
export function initSession(page: ProductPlugins, record: WorkforceSessionRecord): Promise<void> {
  const { server, credentialsData, ...details } = record;
  const session: OfflineSession = { serverUrl: server, ...credentialsData, ...details };
  return new Promise((resolve, reject) => {
    if (!page.morlekDatabase) throw new Error('The page has no workforce plug-in.');
    page.morlekDatabase.setObjectValues(
      DatabaseCommand.CURRENT_SESSION,
      JSON.stringify(session),
      answer => {
        const { status, msg } = (answer ?? {}) as Partial<ProductAnswer>;
        if (status) resolve();
        else reject(new Error(msg || 'The workforce plug-in refused the session.'));
      },
      reject,
    );
  });
}
