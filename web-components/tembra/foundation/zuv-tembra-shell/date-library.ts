import moment from 'moment';

/** The date languages that a host may ask for; American English is built in. */
const LOCALES: Record<string, () => Promise<unknown>> = {
  cs: () => import('moment/locale/cs'),
  da: () => import('moment/locale/da'),
  de: () => import('moment/locale/de'),
  'en-ca': () => import('moment/locale/en-ca'),
  'en-gb': () => import('moment/locale/en-gb'),
  es: () => import('moment/locale/es'),
  'es-mx': () => import('moment/locale/es-mx'),
  'es-pr': () => import('moment/locale/es-us'),
  'es-us': () => import('moment/locale/es-us'),
  fil: () => import('moment/locale/fil'),
  fr: () => import('moment/locale/fr'),
  'fr-ca': () => import('moment/locale/fr-ca'),
  it: () => import('moment/locale/it'),
  ja: () => import('moment/locale/ja'),
  ms: () => import('moment/locale/ms'),
  nl: () => import('moment/locale/nl'),
  pl: () => import('moment/locale/pl'),
  pt: () => import('moment/locale/pt-br'),
  sv: () => import('moment/locale/sv'),
  tl: () => import('moment/locale/fil'),
  za: () => import('moment/locale/zh-cn'),
  zh: () => import('moment/locale/zh-cn'),
  'zh-hk': () => import('moment/locale/zh-hk'),
};

/** Lets the date library speak a language, and gives the name under which it knows it. */
export async function setDateLanguage(language: string | undefined): Promise<string> {
  const tag = (language ?? '').replaceAll('_', '-').toLowerCase();
  const key = [tag, tag.split('-')[0]].find(name => Object.hasOwn(LOCALES, name));
  // Loading a locale makes it the current one, even when it was asked for first and came last.
  if (key) await LOCALES[key]();
  return moment.locale(key ? momentName(key) : 'en');
}

function momentName(key: string): string {
  const renamed: Record<string, string> = { 'es-pr': 'es-us', pt: 'pt-br', tl: 'fil', za: 'zh-cn', zh: 'zh-cn' };
  return renamed[key] ?? key;
}

export { moment };
