/*
 * Builds the example menu as a tree of plain objects, new on each call. `web`, `group` and `spa`
 * make the usual entries and put `example.` before their ids, while the remote and native entries
 * are written out in full with that prefix. Ids must be unique across the whole tree, because the
 * drawer keeps one item for each id.
 */
import { type MenuItem, type MenuModule, MenuType } from '@shell/chrome/menu-model';
import { examplePageAddress, ExamplePages } from './example-pages';

/**
 * Leaves out what `web` takes as arguments, so options can't replace those, but they can replace
 * the type.
 */
type Options = Partial<Omit<MenuItem, 'id' | 'label' | 'url'>>;

/**
 * The options come last and win: entry 1.1 passes `CORDOVA` and so isn't of type `WEB`.
 */
const web = (id: string, label: string, page: string, options: Options = {}): MenuItem => ({
  id: `example.${id}`,
  type: MenuType.WEB,
  label,
  url: examplePageAddress(page),
  ...options,
});

const group = (id: string, label: string, menuItems: MenuItem[]): MenuItem => ({
  id: `example.${id}`,
  type: MenuType.MENU_PARENT,
  label,
  menuItems,
});

/**
 * The `url` after the spread replaces the one from `web`. Route 'pay' gives
 * `spaExample.html?route=pay`. The route isn't encoded, so it must be fit for a query as it is.
 */
const spa = (id: string, label: string, route: string): MenuItem => ({
  ...web(id, label, 'spaExample', { spa: ExamplePages.spa }),
  url: `${examplePageAddress('spaExample')}?route=${route}`,
});

/** A menu of the developer pages, which try out what the shell can do with a page. */
export function exampleMenu(isIos: boolean): MenuModule {
  // The platform changes only this label; ids and addresses stay the same.
  const native = isIos ? 'Native iOS Screen' : 'Native Fragment';
  // Used bare and with parameters. Their values are in Base64, then percent-encoded because of its
  // `=`, `+` and `/`: 'bong' becomes `Ym9uZw==`, then `Ym9uZw%3D%3D`.
  const { nativeScreen } = ExamplePages;
  const menuItems = [
    group('root', 'Examples', [
      web('0', 'Event Bus Tester', 'eventBusTester'),
      web('1', 'Lumeno Common Lib Tester', 'LumenoCommonLibTester'),
      group('groupoing.0', 'Navigation Examples', [
        web('0.0', 'Unsaved Data Example', 'unsavedData', { supportsUnsavedData: true }),
        web('0.1', 'Inner Nav Example', 'innerNav'),
        web('0.2', 'Custom Toolbar Navigation', 'customToolbar', { showToolbar: false }),
        web('0.3', 'Slideout Navigation', 'slideout'),
      ]),
      group('groupoing.1', 'Menu Type Examples', [
        web('1.0', 'Web Local', 'webLocal'),
        web('1.1', ExamplePages.localPluginLabel, ExamplePages.localPluginPage, { type: MenuType.CORDOVA }),
        { id: 'example.1.2', type: MenuType.WEB, label: 'Web Remote', url: ExamplePages.publicWebSite },
        { id: 'example.1.3', type: MenuType.NATIVE, label: native, url: nativeScreen },
        {
          id: 'example.1.3.1',
          type: MenuType.NATIVE,
          label: `${native} with parameters`,
          url: `${nativeScreen}?foo=${encodeURIComponent(btoa('bar'))}&bing=${encodeURIComponent(btoa('bong'))}`,
        },
        web('1.4', 'Custom Toolbar', 'customToolbar', { showToolbar: false }),
        web('1.5', 'No Toolbar', 'noToolbar', { showToolbar: false }),
        web('1.6', 'No Footer', 'noFooter', { showFooter: false }),
        web('1.7', 'Fake Home', 'fakeHome', { clearPageStack: true, showToolbar: false }),
      ]),
      group('groupoing.2', 'SPA Example', [
        spa('2.0', 'Pay', 'pay'),
        spa('2.1', 'Benefits', 'benefits'),
        spa('2.2', 'Giving', 'giving'),
        spa('2.3', 'Org Chart', 'org'),
      ]),
      group('groupoing.3', 'Dialog Examples', [
        web('3.0', 'In-Page Modal', 'inPageModal'),
        web('3.1', 'Confirmation Dialog', 'confirmationDialog'),
        web('3.2', 'Modal Dialog Options', 'modal'),
      ]),
    ]),
  ];
  return { moduleID: 'example', moduleName: 'Examples', menuItems };
}
