import { createHash } from 'node:crypto';
import { readFile, stat } from 'node:fs/promises';
import { extname, join, resolve, sep } from 'node:path';
import type { FastifyPluginAsync } from 'fastify';
import { injectBridge } from '@stand-ins/phone/server-hooks';
import { webViewOfHost } from '@stand-ins/phone/web-views';
import { chooseEncoding, compress } from './compression';

const TYPES: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.csv': 'text/csv; charset=utf-8',
  '.gif': 'image/gif',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.map': 'application/json; charset=utf-8',
  '.mjs': 'text/javascript; charset=utf-8',
  '.pdf': 'application/pdf',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.txt': 'text/plain; charset=utf-8',
  '.wasm': 'application/wasm',
  '.webmanifest': 'application/manifest+json',
  '.webp': 'image/webp',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
};

/**
 * File names with a content hash: "main-5VQW3KTA.js" and "worker-4NMKOPRI.js" of the apps, "p-1f0c9a3b.entry.js" and "p-CoFktRCB.js" of the
 * elements, "media/noto-sans-DUBPJEHV.woff2" of the styles.
 */
const HASHED_NAME = /\/((main|chunk|styles|worker|p)|media\/[\w-]+)-[\w-]{8}(\.[a-z]+)?\.[a-z0-9]+$/;

/** Serves the built pages and scripts of these folders like a production web server. The first one that has a file wins. */
export function siteServer(...folders: string[]): FastifyPluginAsync {
  const roots = folders.map(folder => resolve(folder));
  const compressed = new Map<string, Promise<Buffer>>();

  return async app => {
    // Where the phone's pages look for its plug-ins. Its web views have them by now, and a plain browser has none.
    app.get('/cordova.js', (_request, reply) => reply.type(TYPES['.js']).send(''));
    app.get('/*', async (request, reply) => {
      const { pathname, search, searchParams } = new URL(request.url, 'http://site');
      const file = await findIn(roots, pathname === '/' ? '/stand-ins/phone/index.html' : pathname);
      // With two slashes in front, the path would name another host.
      if (file === 'folder') return reply.redirect(`${pathname.replace(/^\/+/, '/')}/${search}`, 302);
      if (!file) return reply.code(404).type('text/plain; charset=utf-8').send(`There is no ${pathname} here.\n`);

      const type = TYPES[extname(file)] ?? 'application/octet-stream';
      let content = await readFile(file);
      const view = webViewOfHost(request.headers.host ?? '');
      if (view && extname(file) === '.html') content = Buffer.from(injectBridge(content.toString(), view));
      if (extname(file) === '.html') content = Buffer.from(await addVersions(content.toString(), roots));

      const digest = hash(content);
      const etag = `"${digest}"`;
      const lasting = HASHED_NAME.test(pathname) || searchParams.has('version');
      reply.headers({ etag, 'cache-control': lasting ? 'public, max-age=31536000, immutable' : 'no-cache' });
      if (request.headers['if-none-match']?.includes(etag)) return reply.code(304).send();

      reply.type(type);
      const encoding = chooseEncoding(request.headers['accept-encoding'], type, content.length);
      if (!encoding) return reply.send(content);
      const key = `${encoding} ${digest}`;
      if (!compressed.has(key)) compressed.set(key, compress(content, encoding, lasting));
      return reply.header('content-encoding', encoding).send(await compressed.get(key));
    });
  };
}

/**
 * Adds a hash to the addresses of the simulated phone's own files, so that browsers keep them. On a real phone, the shell
 * needn't ask a server for them either.
 */
async function addVersions(html: string, roots: string[]): Promise<string> {
  let result = html;
  for (const [address, path, query] of html.matchAll(/"(\/stand-ins\/phone\/[\w-]+\.(?:js|css))(\?[^"]*)?"/g)) {
    const version = hash(await readFile((await findIn(roots, path!))!));
    result = result.replace(address, `"${path}${query ? `${query}&` : '?'}version=${version}"`);
  }
  return result;
}

const hash = (content: Buffer) => createHash('sha1').update(content).digest('base64url');

async function findIn(roots: string[], pathname: string): Promise<string | undefined> {
  const found = await Promise.all(roots.map(root => findFile(root, pathname)));
  return found.find(file => file && file !== 'folder') ?? found.find(Boolean);
}

/** The file behind a path; "folder" when only the closing slash is missing. */
async function findFile(root: string, pathname: string): Promise<string | undefined> {
  let path: string;
  try {
    path = join(root, decodeURIComponent(pathname));
  } catch {
    return undefined;
  }
  if (path.includes('\0') || !(path + sep).startsWith(root + sep)) return undefined;
  const found = await stat(path).catch(() => undefined);
  if (found?.isFile()) return path;
  if (!found?.isDirectory()) return undefined;
  return pathname.endsWith('/') ? findFile(root, `${pathname}index.html`) : 'folder';
}
