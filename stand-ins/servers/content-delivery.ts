import type { FastifyPluginAsync } from 'fastify';

const VERSION = '/kzr-cdn/tembra/v:version';
const LIBRARY = '/web-components/dist/tembra';

const STYLE_SHEETS = {
  'tokens/fonts/noto/tembra-fonts-noto-hinted-cdn.css': `@import '/shell/chrome/fonts.css';`,
  // We have no licence to distribute the display font.
  'tokens/fonts/volte/tembra-fonts-volte-cdn.css': `@font-face { font-family: 'Sorrel Rounded'; src: url('/tovira/assets/fonts/noto/noto-sans-latin-500-normal.woff2'); }`,
  'tokens/css/tembra-tokens.css': `@import '${LIBRARY}/tembra.css';`,
  'tokens/css/tembra-tokens.html-base-styles.css': `body { margin: 0; font-family: 'Noto Sans', sans-serif; color: var(--zuv_sys_color_text_highEmphasis_onLight); }`,
};

export const PICTURE_PATH = '/kzr-cdn/pictures/:number';

/** A picture of hills under a sun, with different colours for each number. */
export function drawLandscape(seed: number): string {
  const color = (turn: number, lightness: number) => `hsl(${(seed * 47 + turn) % 360} 42% ${lightness}%)`;
  return `<svg xmlns="http://www.w3.org/2000/svg" width="640" height="360" viewBox="0 0 64 36">
  <path fill="${color(0, 86)}" d="M0 0h64v36H0z"/><circle fill="#fff6d6" cx="${20 + ((seed * 7) % 26)}" cy="11" r="5"/>
  <path fill="${color(20, 58)}" d="M0 24q14-14 30-3t34-6v21H0z"/><path fill="${color(35, 34)}" d="M0 29q20-9 36-1t28-3v11H0z"/>
</svg>`;
}

/** Pictures that need no token, and the design system for the live-code preview. Every version number returns the current build. */
export const contentDelivery: FastifyPluginAsync = async app => {
  for (const [path, styles] of Object.entries(STYLE_SHEETS)) {
    app.get(`${VERSION}/${path}`, (_request, reply) => reply.type('text/css').send(styles));
  }
  for (const script of ['tembra.esm.js', 'tembra.js']) {
    app.get(`${VERSION}/web-components/tembra/${script}`, (_request, reply) =>
      reply.type('text/javascript').send(`import('${LIBRARY}/tembra.esm.js');`),
    );
  }
  app.get<{ Params: { number: string } }>(PICTURE_PATH, ({ params }, reply) =>
    reply.type('image/svg+xml').send(drawLandscape(Number(params.number))),
  );
  // The URL in an export from which it can be imported again.
  app.get('/live', (_request, reply) => reply.redirect('/dev/elements/#zuv-live-code', 302));
};
