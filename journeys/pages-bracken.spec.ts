/*
 * Registers the page walk for the users whose access code is BRACKEN.
 */
import { testPagesOf } from './page-walk';

await testPagesOf('BRACKEN');
