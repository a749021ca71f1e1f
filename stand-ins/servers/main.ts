import { COMPANIES } from '@stand-ins/records';
import { createServer } from './server';

const port = Number(process.env['PORT'] ?? 8100);

// The journeys find buttons by their English names, so everybody's language must be English.
if (process.env['ALL_READ_ENGLISH']) {
  for (const person of COMPANIES.flatMap(({ people }) => people)) if (person.language === 'fr') person.language = 'en';
}

try {
  const server = await createServer({
    port,
    site: process.env['SITE'] ?? 'dist/site',
    host: process.env['HOST'],
    pageOrigins: process.env['PAGE_ORIGINS']?.split(' '),
  });
  console.log(`ready ${server.origin}`);
} catch (error) {
  if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error;
  console.error(`Port ${port} is taken. Set PORT to another one.`);
  process.exit(1);
}
