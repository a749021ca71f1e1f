import moment from 'moment/dist/moment';

/** The date languages that a host may ask for; American English is built in. */
const LOCALES: Record<string, () => Promise<unknown>> = {
  cs: () => import('moment/dist/locale/cs'),
  da: () => import('moment/dist/locale/da'),
  de: () => import('moment/dist/locale/de'),
  'en-ca': () => import('moment/dist/locale/en-ca'),
  'en-gb': () => import('moment/dist/locale/en-gb'),
  es: () => import('moment/dist/locale/es'),
  'es-mx': () => import('moment/dist/locale/es-mx'),
  'es-pr': () => import('moment/dist/locale/es-us'),
  'es-us': () => import('moment/dist/locale/es-us'),
  fil: () => import('moment/dist/locale/fil'),
  fr: () => import('moment/dist/locale/fr'),
  'fr-ca': () => import('moment/dist/locale/fr-ca'),
  it: () => import('moment/dist/locale/it'),
  ja: () => import('moment/dist/locale/ja'),
  ms: () => import('moment/dist/locale/ms'),
  nl: () => import('moment/dist/locale/nl'),
  pl: () => import('moment/dist/locale/pl'),
  pt: () => import('moment/dist/locale/pt-br'),
  sv: () => import('moment/dist/locale/sv'),
  tl: () => import('moment/dist/locale/fil'),
  za: () => import('moment/dist/locale/zh-cn'),
  zh: () => import('moment/dist/locale/zh-cn'),
  'zh-hk': () => import('moment/dist/locale/zh-hk'),
};

let wanted = 'en';

/** Switches the date library to a language, and returns the library's name for it. */
export async function setDateLanguage(language: string | undefined): Promise<string> {
  const tag = (language ?? '').replaceAll('_', '-').toLowerCase();
  const key = [tag, tag.split('-')[0]].find(name => Object.hasOwn(LOCALES, name));
  wanted = key ? momentName(key) : 'en';
  if (key) await LOCALES[key]();
  // Loading a locale makes it the current one, even if another was requested in the meantime.
  return moment.locale(wanted);
}

function momentName(key: string): string {
  const renamed: Record<string, string> = { 'es-pr': 'es-us', pt: 'pt-br', tl: 'fil', za: 'zh-cn', zh: 'zh-cn' };
  return renamed[key] ?? key;
}

export { moment };
