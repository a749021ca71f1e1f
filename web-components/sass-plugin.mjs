// Compiles the elements' style sheets. Starting the Sass compiler for each of them takes most of a build's time: here
// one process serves all, and a sheet is compiled again only when it or something that it uses has changed.
import { createHash } from 'node:crypto';
import { mkdir, readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';
import { initAsyncCompiler } from 'sass-embedded';
import { addPrefixes } from '../tools/oldest-browsers.mjs';

const cache = new URL('../.cache/sass/', import.meta.url);
const IDLE_TIME = 500;

const hash = text => createHash('sha256').update(text).digest('hex');

/** A Stencil plug-in. */
export function sass() {
  const fileHashes = new Map();
  let compiler;
  let running = 0;

  function hashFile(file) {
    if (!fileHashes.has(file))
      fileHashes.set(
        file,
        readFile(file, 'utf8').then(hash, () => 'missing'),
      );
    return fileHashes.get(file);
  }

  async function isCurrent({ uses }) {
    const hashes = await Promise.all(Object.keys(uses).map(hashFile));
    return Object.values(uses).every((known, index) => known === hashes[index]);
  }

  async function compile(source, file) {
    compiler ??= initAsyncCompiler();
    running++;
    try {
      const { css, loadedUrls } = await (await compiler).compileStringAsync(source, { url: pathToFileURL(file) });
      const files = loadedUrls.map(url => fileURLToPath(url)).filter(used => used !== file);
      return {
        css,
        uses: Object.fromEntries(await Promise.all(files.map(async used => [used, await hashFile(used)]))),
      };
    } finally {
      running--;
      setTimeout(stopWhenIdle, IDLE_TIME).unref();
    }
  }

  /** The compiler's process would keep the build from ending. */
  async function stopWhenIdle() {
    if (running || !compiler) return;
    const idle = compiler;
    compiler = undefined;
    await (await idle).dispose();
  }

  return {
    name: 'sass',
    pluginType: 'css',
    async transform(source, file) {
      if (!file.endsWith('.scss')) return null;
      const entry = join(fileURLToPath(cache), `${hash(file + source)}.json`);
      let result = await readFile(entry, 'utf8').then(JSON.parse, () => undefined);
      if (!result || !(await isCurrent(result))) {
        result = await compile(source, file);
        await mkdir(cache, { recursive: true });
        await writeFile(entry, JSON.stringify(result));
      }
      const code = await addPrefixes(result.css, file);
      return { id: file.replace(/\.scss$/, '.css'), code, dependencies: Object.keys(result.uses) };
    },
  };
}
