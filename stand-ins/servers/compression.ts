import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';
import type { FastifyInstance } from 'fastify';

const COMPRESSIBLE = /^(text\/|image\/svg|application\/(.+\+)?(json|javascript|xml|manifest))/;
/** Below this size the headers cost more than is won. */
const SMALLEST = 200;
/** Where nobody measures sizes, compressing whole apps only costs time. */
const IS_OFF = process.env['COMPRESSION'] === 'off';

export type Encoding = 'br' | 'gzip';

export function chooseEncoding(acceptEncoding: string | undefined, type: string, size: number): Encoding | undefined {
  if (IS_OFF || size < SMALLEST || !COMPRESSIBLE.test(type)) return undefined;
  return (['br', 'gzip'] as const).find(encoding =>
    new RegExp(`\\b${encoding}\\b(?!;q=0(\\.0*)?\\b)`).test(acceptEncoding ?? ''),
  );
}

/** @param isLasting it is worth more time, since many will load it: the way web servers keep built files */
export function compress(content: Buffer, encoding: Encoding, isLasting = false): Promise<Buffer> {
  if (encoding === 'gzip') return promisify(gzip)(content);
  return promisify(brotliCompress)(content, {
    params: {
      [constants.BROTLI_PARAM_QUALITY]: isLasting ? 11 : 5,
      [constants.BROTLI_PARAM_SIZE_HINT]: content.length,
    },
  });
}

/** Compresses what routes answer as text or bytes, unless they have done so themselves. */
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
