import type { PhoneWindow } from './phone-plugins';

// eslint-disable-next-line @typescript-eslint/no-explicit-any -- what a plug-in answers is between it and its caller
export type PluginCallback = (result: any) => void;

/** Calls a native service, which runs one of the two callbacks. Throws on a page without plug-ins. */
export function callPlugin(
  service: string,
  action: string,
  args: unknown[],
  success?: PluginCallback,
  failure?: PluginCallback,
): void {
  const { cordova } = window as PhoneWindow;
  if (!cordova) throw new Error(`The plug-in service ${service} exists only inside the native app.`);
  cordova.exec(success ?? null, failure ?? null, service, action, args);
}

/** Like `callPlugin`, but returns a promise. */
export function askPlugin<Result>(service: string, action: string, args: unknown[]): Promise<Result> {
  return new Promise((resolve, reject) => callPlugin(service, action, args, resolve, reject));
}
