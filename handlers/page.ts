/*
 * Puts the imported handler on the window under its name, 'velquist-handler'.
 */
import type {} from '@shell/chrome/handler-loader';
import { handler } from './velquist/velquist-handler';

window.zuvHandlerModules = { 'velquist-handler': { handler } };
