import { spawn } from 'node:child_process';
import { join } from 'node:path';
import type { TestProject } from 'vitest/node';

declare module 'vitest' {
  export interface ProvidedContext {
    /** Where the phone of this run is served. */
    phoneUrl: string;
  }
}

/** Starts the built servers on a free port for as long as the journeys run. */
export default async function startServer(project: TestProject): Promise<() => void> {
  const server = spawn(process.execPath, [join(import.meta.dirname, '../dist/stand-ins/server.mjs')], {
    env: { ...process.env, PORT: '0' },
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  const phoneUrl = await new Promise<string>((resolve, reject) => {
    let printed = '';
    server.stdout.on('data', (data: Buffer) => {
      printed += data.toString();
      const address = /ready (http\S+)/.exec(printed)?.[1];
      if (address) resolve(address);
    });
    server.on('exit', code => reject(new Error(`The servers ended with ${code} before they were ready.`)));
  });
  project.provide('phoneUrl', phoneUrl);
  return () => void server.kill();
}
