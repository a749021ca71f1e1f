import { createServer } from './server';

const server = await createServer({
  port: Number(process.env['PORT'] ?? 8100),
  site: process.env['SITE'] ?? 'dist/site',
  host: process.env['HOST'],
});
console.log(`ready ${server.origin}`);
