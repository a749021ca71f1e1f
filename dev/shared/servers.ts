/** Test URLs that the developer pages offer. */
export const DevServers = {
  workforce: 'https://dev01.velquist.example',
  secondWorkforce: 'https://dev02.velquist.example',
  unanswered: 'https://nobody.invalid',
  sampleFiles: 'https://sample-files.example',
  search: 'https://www.google.com/',
} as const;

export function isRealUrl(text: string): boolean {
  try {
    return ['http:', 'https:'].includes(new URL(text).protocol);
  } catch {
    return false;
  }
}
