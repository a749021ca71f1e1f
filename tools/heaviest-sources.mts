import { existsSync, readFileSync } from 'node:fs';

interface BuildStats {
  inputs: Record<string, { imports: { path: string; kind: string }[] }>;
  outputs: Record<
    string,
    {
      entryPoint?: string;
      imports: { path: string; kind: string }[];
      inputs: Record<string, { bytesInOutput: number }>;
    }
  >;
}

const packageOf = (source: string) => /node_modules\/((?:@[^/]+\/)?[^/]+)/.exec(source)?.[1];

/**
 * The packages and files that weigh most in an app's scripts, each with the files that import it, up to the first.
 * @param scripts without them, the script with which the app starts
 */
export function heaviestSources(app: string, scripts?: readonly string[]): string {
  // Written by the optimised build (`build.mts`).
  const stats = new URL(`../.cache/build/${app}-stats.json`, import.meta.url);
  if (!existsSync(stats)) return 'After "npm run build", this says what weighs most.';
  const { inputs, outputs } = JSON.parse(readFileSync(stats, 'utf8')) as BuildStats;
  const names = new Set(
    scripts ?? Object.keys(outputs).filter(name => outputs[name]!.entryPoint?.endsWith('/main.ts')),
  );
  // The main script is a few lines that import the others.
  for (const name of scripts ? [] : names) {
    for (const { path, kind } of outputs[name]!.imports) if (kind === 'import-statement') names.add(path);
  }
  const loaded = [...names].flatMap(name => outputs[name] ?? []);

  const importers = new Map<string, string | undefined>();
  for (const { entryPoint } of loaded) if (entryPoint) importers.set(entryPoint, undefined);
  // What is loaded with `import()` may share a script with other files, which then has no `entryPoint`.
  const sources = new Set(loaded.flatMap(output => Object.keys(output.inputs)));
  for (const { path, kind } of Object.values(inputs).flatMap(({ imports }) => imports)) {
    if (kind === 'dynamic-import' && sources.has(path)) importers.set(path, undefined);
  }
  // The map grows while it is read: the nearest files come first, and so the shortest way to each.
  for (const [file] of importers) {
    for (const { path, kind } of inputs[file]?.imports ?? []) {
      if (kind === 'import-statement' && !importers.has(path)) importers.set(path, file);
    }
  }
  const wayTo = (source: string): string[] => {
    const importer = importers.get(source);
    if (!importer) return [];
    return packageOf(importer) ? wayTo(importer) : [importer, ...wayTo(importer)];
  };

  const weights = new Map<string, { bytes: number; source: string }>();
  for (const [source, { bytesInOutput }] of loaded.flatMap(output => Object.entries(output.inputs))) {
    const name = packageOf(source) ?? source;
    const soFar = weights.get(name);
    const isNearer = !soFar || (wayTo(source).length || Infinity) < (wayTo(soFar.source).length || Infinity);
    weights.set(name, { bytes: (soFar?.bytes ?? 0) + bytesInOutput, source: isNearer ? source : soFar.source });
  }
  return [...weights]
    .sort(([, a], [, b]) => b.bytes - a.bytes)
    .slice(0, 25)
    .map(([name, { bytes, source }]) => [`${Math.round(bytes / 1000)} kB ${name}`, ...wayTo(source)].join(' < '))
    .join('\n');
}
