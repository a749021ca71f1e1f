import type { LiveContent } from './drovane-data';

/** A script module that the preview imports. */
export interface LivePackage {
  /** The text after the word "import": a name, names in braces, or "* as name". */
  imports: string;
  src: string;
}

/** Where the preview loads the library from. */
interface LibraryPlace {
  /** The folder of one version at the content delivery. */
  base: string;
  components?: string;
  tokens?: string;
  fonts?: string;
}

export const packageComments = (packages?: LivePackage[]): string =>
  (packages ?? []).map(({ imports, src }) => `// Imported package ${imports} from ${src}\n`).join('');

const quoted = (address: string) => `"${address.replaceAll('"', '%22')}"`;

/** The three texts are inserted unchanged: running them is what the preview is for. */
export function previewDocument(content: LiveContent, place: LibraryPlace, packages?: LivePackage[]): string {
  const { base, fonts } = place;
  const tokens = place.tokens ?? `${base}/tokens/css`;
  const components = place.components ?? `${base}/web-components/tembra`;
  const stylesheets = [
    `${fonts ?? `${base}/tokens/fonts/noto`}/tembra-fonts-noto-hinted-cdn.css`,
    `${fonts ?? `${base}/tokens/fonts/volte`}/tembra-fonts-volte-cdn.css`,
    `${tokens}/tembra-tokens.css`,
    `${tokens}/tembra-tokens.html-base-styles.css`,
  ];
  const imports = (packages ?? []).map(({ imports, src }) => `import ${imports} from '${src}';`).join('\n');
  return [
    '<!DOCTYPE html><html dir="ltr" lang="en"><head>',
    ...stylesheets.map(address => `<link rel="stylesheet" href=${quoted(address)}>`),
    `<script type="module" src=${quoted(`${components}/tembra.esm.js`)}></script>`,
    `<script nomodule="" src=${quoted(`${components}/tembra.js`)}></script>`,
    `<style>${content.liveCss}</style></head><body>${content.liveHtml}</body>`,
    `<script type="module">${imports}\n${content.liveJs}</script></html>`,
  ].join('');
}
