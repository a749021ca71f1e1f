/** The shell's device information that the workforce product needs. */
export interface ShellDeviceInfo {
  app?: {
    appInstanceId?: string;
    isEMMManaged?: boolean;
    appReviewRequested?: boolean;
    versions?: { App?: string };
    name?: string;
  };
  device?: {
    description?: { os?: { platform?: string }; [member: string]: unknown };
    permissions?: Record<string, boolean>;
  };
}

/** What the workforce product needs to register a person's phone. */
export interface MobileDeviceInfo {
  personId: number;
  appInstanceId?: string;
  mobileDevice: {
    description: Record<string, unknown>;
    permissions?: Record<string, boolean>;
  };
  /** "ANDROID" or "IOS". Empty if the shell doesn't say. */
  mobileDeviceType: string;
  mobileAppName?: string;
}

export function toMobileDeviceInfo({ app, device }: ShellDeviceInfo, personId: number): MobileDeviceInfo {
  return {
    personId,
    appInstanceId: app?.appInstanceId,
    mobileDevice: {
      description: {
        isEMMManaged: app?.isEMMManaged,
        appReviewRequested: app?.appReviewRequested,
        appVersion: app?.versions?.App,
        ...device?.description,
      },
      permissions: device?.permissions,
    },
    mobileDeviceType: upperCaseWords(device?.description?.os?.platform ?? ''),
    mobileAppName: app?.name,
  };
}

const upperCaseWords = (text: string): string =>
  text
    .replace(/([a-z])([A-Z])/g, '$1 $2')
    .split(/[\s_-]+/)
    .filter(Boolean)
    .join(' ')
    .toUpperCase();
