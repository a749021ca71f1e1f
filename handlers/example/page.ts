/*
 * Starts the example handler as soon as this script is loaded.
 */
import { ExampleHandler } from './example-handler';

void new ExampleHandler(window).start();
