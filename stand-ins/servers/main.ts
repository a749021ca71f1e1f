import { createServer } from './server';

const port = Number(process.env['PORT'] ?? 8100);

try {
  const server = await createServer({
    port,
    site: process.env['SITE'] ?? 'dist/site',
    host: process.env['HOST'],
  });
  console.log(`ready ${server.origin}`);
} catch (error) {
  if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error;
  console.error(`Port ${port} is taken. Set PORT to another one.`);
  process.exit(1);
}
