// All changes that the build makes to Stencil's output, because neither Stencil nor its bundler has an option for them.
// After an update of Stencil, the build may stop because a change no longer fits. Then look at the new output and adapt
// the change, or delete it if its reason is gone.
import { glob, readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';

const WHAT_TO_DO = 'Adapt the change in tools/patch-compiled-elements.mjs, or delete it if its reason is gone.';

function change(code, { reason, from, to }) {
  if (code.search(from) < 0) throw new Error(`Stencil no longer writes ${from}. ${reason} ${WHAT_TO_DO}`);
  return code.replaceAll(from, to);
}

/** Applies the changes to the only file that contains this text, and returns the file's path. */
async function changeFileWith(text, folder, changes) {
  const found = [];
  for await (const name of glob('*.js', { cwd: folder })) {
    const file = join(folder, name);
    const code = await readFile(file, 'utf8');
    if (code.includes(text)) found.push({ file, code });
  }
  if (found.length !== 1) {
    const scripts = found.length ? `${found.length} scripts` : 'No script';
    throw new Error(`${scripts} in ${folder} contain "${text}". ${changes[0].reason} ${WHAT_TO_DO}`);
  }
  const [{ file, code }] = found;
  await writeFile(file, changes.reduce(change, code));
  return file;
}

/** The runtime of the lazy elements, which the apps bundle. */
export const patchRuntime = folder =>
  changeFileWith('var cmpModules =', folder, [
    {
      reason:
        'An app’s bundle knows the elements’ files by name only: with a parameter after it, an element that failed to load once would never load.',
      from: /\$\{cacheBustParams [^}]+\}/g,
      to: '',
    },
    {
      reason:
        'An element in a page asks for its file only once: after a few seconds without a network, the app’s start or a dialog would wait for it for good.',
      from: /return import\((.+?)\)\.then\(\n {4}\(importedModule\)/gs,
      to: `const load = (failures = 0) =>
    import($1).catch(async error => {
      if (failures === 5) {
        // The page opens without the element, as it would without this change.
        hostRef.$$onRenderResolve$$?.();
        hostRef.$$onReadyResolve$$?.(hostRef.$$hostElement$$);
        // Unhandled, so that the app tells the user why something is missing.
        void Promise.reject(error);
      }
      await new Promise(resolve => setTimeout(resolve, Math.min(failures + 1, 5) * LAZY_LOAD_RETRY_INTERVAL_MS));
      return load(failures + 1);
    });
  return load().then(
    (importedModule)`,
    },
    {
      reason:
        'Ionic moves pages while they load. An element with slots was then connected twice (Stencil 4.45.6, since stenciljs/core#6519), so that its listeners kept each page in memory.',
      from: /(hostRef\.\$lazyInstance\$\) \{\s+)(?=fireConnectedCallback\(|disconnectInstance\()/g,
      to: '$1if (!hostRef.$$deferredConnectedCallback$$) ',
    },
    {
      reason: 'The same for an element that has been removed before its first render.',
      from: /safeCall\(instance, "connectedCallback", void 0, elm\);(?=\s+\}\s+\{)/g,
      to: '$&\n        if (!elm.isConnected) disconnectInstance(instance, elm);',
    },
    {
      reason: 'The first screen’s elements come in the app’s main script, which enters them there as already fetched.',
      from: /$/g,
      to: '\nexport { cmpModules as fetchedBundles };\n',
    },
  ]);

/** The build that pages load as a single script has its own version number. */
export const patchVersion = (folder, from, to) =>
  changeFileWith(from, folder, [{ reason: 'The standalone build has a version of its own.', from, to }]);

/** The phone's menu and tabs load the same build. */
export const patchStandaloneRuntime = folder =>
  changeFileWith('s-retry=', folder, [
    {
      reason:
        'An element asks for its file only three times: after a moment without a network, the menu and the tabs would stay hidden.',
      from: /import\((`\.\/\$\{\w+\}\.entry\.js)(\$\{[^`]+\}`)\)/g,
      to: `import($1$2).catch(async error => {
  // On other pages, a list that a user has opened in vain would open much later.
  if (!document.querySelector('template#after-home')) throw error;
  for (let failures = 1; ; failures++) {
    await new Promise(resolve => setTimeout(resolve, Math.min(failures, 5) * 1000));
    const module = await import($1?s-retry=\${failures}\`).catch(() => null);
    if (module) return module;
  }
})`,
    },
  ]);

/** Stencil generates Angular wrappers that are declared in an NgModule. */
export const patchWrappers = code =>
  change(code, {
    reason: 'The apps import the Angular wrappers one by one, which only standalone components allow.',
    from: /standalone: false/g,
    to: 'standalone: true',
  });

/** Keeps only some of the elements in the loader's table. */
export const patchLoader = (code, keeps) =>
  change(code, {
    reason: 'The table of all elements weighs 10 kB, of which the first screen needs little.',
    from: /(?<=JSON\.parse\()".*"(?=\))/g,
    to: table => JSON.stringify(JSON.stringify(JSON.parse(JSON.parse(table)).filter(keeps))),
  });
