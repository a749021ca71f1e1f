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

/** The design system for the live-code preview. Every version number returns the current build. */
export const contentDelivery: FastifyPluginAsync = async app => {
  for (const [path, styles] of Object.entries(STYLE_SHEETS)) {
    app.get(`${VERSION}/${path}`, (_request, reply) => reply.type('text/css').send(styles));
  }
  for (const script of ['tembra.esm.js', 'tembra.js']) {
    app.get(`${VERSION}/web-components/tembra/${script}`, (_request, reply) =>
      reply.type('text/javascript').send(`import('${LIBRARY}/tembra.esm.js');`),
    );
  }
  // The URL in an export from which it can be imported again.
  app.get('/live', (_request, reply) => reply.redirect('/dev/elements/#zuv-live-code', 302));
};
