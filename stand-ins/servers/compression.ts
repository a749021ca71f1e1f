import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';
import type { FastifyInstance } from 'fastify';

const COMPRESSIBLE = /^(text\/|image\/svg|application\/(.+\+)?(json|javascript|xml|manifest))/;
/** Responses below this size aren't worth compressing. */
const SMALLEST = 200;
/** Compressing whole apps takes time, so tests that don't measure sizes turn it off. */
const IS_OFF = process.env['COMPRESSION'] === 'off';

type Encoding = 'br' | 'gzip';

export function chooseEncoding(acceptEncoding: string | undefined, type: string, size: number): Encoding | undefined {
  if (IS_OFF || size < SMALLEST || !COMPRESSIBLE.test(type)) return undefined;
  return (['br', 'gzip'] as const).find(encoding =>
    new RegExp(`\\b${encoding}\\b(?!;q=0(\\.0*)?\\b)`).test(acceptEncoding ?? ''),
  );
}

/** @param isLasting compresses more thoroughly, as web servers do for built files, because they are loaded often */
export function compress(content: Buffer, encoding: Encoding, isLasting = false): Promise<Buffer> {
  if (encoding === 'gzip') return promisify(gzip)(content);
  return promisify(brotliCompress)(content, {
    params: {
      [constants.BROTLI_PARAM_QUALITY]: isLasting ? 11 : 5,
      [constants.BROTLI_PARAM_SIZE_HINT]: content.length,
    },
  });
}

/** Compresses text and binary responses, unless the route has already done so. */
export function compressAnswers(app: FastifyInstance): void {
  app.addHook('onSend', async (request, reply, payload) => {
    if (reply.hasHeader('content-encoding') || (typeof payload !== 'string' && !Buffer.isBuffer(payload)))
      return payload;
    const content = Buffer.from(payload as string);
    const type = String(reply.getHeader('content-type') ?? '');
    const encoding = chooseEncoding(request.headers['accept-encoding'], type, content.length);
    if (!encoding) return payload;
    const compressed = await compress(content, encoding);
    reply.headers({ 'content-encoding': encoding, 'content-length': compressed.length });
    return compressed;
  });
}
