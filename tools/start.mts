/*
 * Builds everything, then runs the server as a child process and, once that is ready, prints the
 * accounts of its demo data and the address to open. The two processes end together: signals are
 * passed on to the server, and its exit ends this process with the same code.
 */
import { spawn } from 'node:child_process';
import { join } from 'node:path';
import { buildAll } from './build.mts';

const root = join(import.meta.dirname, '..');
const port = process.env['PORT'] ?? '8100';

interface Demo {
  companies: {
    accessCode: string;
    products: string[];
    users: User[];
  }[];
}

interface User {
  name: string;
  password: string;
  role: string;
  timeProduct: string;
  otherTimeProducts?: string[];
  note?: string;
}

try {
  await buildAll();
} catch (error) {
  console.error((error as Error).message);
  process.exit(1);
}

const server = spawn(process.execPath, ['--enable-source-maps', join(root, 'dist/stand-ins/server.mjs')], {
  cwd: root,
  env: { ...process.env, PORT: port },
  stdio: ['inherit', 'pipe', 'inherit'],
});
server.stdout.on('data', async (data: Buffer) => {
  process.stdout.write(data);
  // Output before this is only passed on. It is piped instead of inherited so that these words can
  // be seen here.
  if (!data.toString().includes('ready http')) return;
  const { companies } = (await (await fetch(`http://localhost:${port}/stand-ins/demo.json`)).json()) as Demo;
  for (const { accessCode, products, users } of companies) {
    console.log(`\nCompany access code ${accessCode} (${products.join(', ')})`);
    for (const { name, password, role, timeProduct, otherTimeProducts = [], note } of users) {
      const timeProducts = [timeProduct, ...otherTimeProducts].join(' + ').toLowerCase();
      console.log(`  ${role.padEnd(14)} ${timeProducts.padEnd(5)} ${name} / ${password}${note ? `  (${note})` : ''}`);
    }
  }
  console.log(`\nThe phone: http://localhost:${port}`);
});
// The code is null if a signal ended the server, which counts as success here.
server.on('exit', code => process.exit(code ?? 0));
for (const signal of ['SIGINT', 'SIGTERM'] as const) process.on(signal, () => server.kill(signal));
