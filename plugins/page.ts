/*
 * Installs the product plug-ins on the current window when loaded.
 */
import { installProductPlugins } from './install';

installProductPlugins(window);
