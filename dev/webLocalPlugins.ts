/*
 * Tries out device plug-ins from a web page: it shows its own address and the menu item that leads
 * to it, then the phone's model once the device is ready, and opens the in-app browser on a click.
 * The outcome of each step replaces the text in `status`.
 */
import type { PhoneWindow } from '@plugins/phone-plugins';
import { ExamplePages, examplePageAddress } from '../handlers/example/example-pages';
import { byId, onClick, onDeviceReady } from './shared/dom';

/**
 * Widens the type only and adds nothing at run time, so the plug-ins still have to be checked for
 * before use.
 */
const page: Window & PhoneWindow = window;
const status = byId('status');

byId('address').textContent = location.href;
byId('menu-item').textContent = JSON.stringify(
  {
    id: 'example.5',
    type: 'WEB_CORDOVA',
    label: ExamplePages.localPluginLabel,
    url: examplePageAddress(ExamplePages.localPluginPage),
  },
  null,
  2,
);

// Plug-in objects such as `device` are filled in by the time Cordova reports that the device is
// ready. If `device` is absent, the line ends in "undefined" instead of throwing.
onDeviceReady(() =>
  status.replaceChildren(
    Object.assign(document.createElement('b'), { textContent: 'Victory!!!' }),
    ' Device plugin call succeeed.',
    document.createElement('br'),
    `and your device is: ${page.device?.model}`,
  ),
);

onClick('browser', () => {
  // The two checks tell a page without any plug-in layer from one that lacks just this plug-in.
  if (!page.cordova) status.textContent = 'The plug-in layer is missing.';
  else if (!page.cordova.InAppBrowser) status.textContent = 'The in-app browser is missing.';
  else {
    // `_blank` opens the site in the in-app browser, and `location=yes` shows its address bar, so
    // this page stays loaded behind it.
    const opened = page.cordova.InAppBrowser.open(ExamplePages.publicWebSite, '_blank', 'location=yes');
    status.textContent = `launched window: ${String(opened)}`;
  }
});
