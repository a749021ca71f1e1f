/** What the example menu and the developer pages agree on. */
export const ExamplePages = {
  /** The app's asset folder with the developer pages. */
  folder: 'file:///android_asset/www/dev/',
  /** The page that uses the phone's plug-ins, without ".html". */
  localPluginPage: 'webLocalPlugins',
  localPluginLabel: 'Web Local with Plug-ins',
  /** Name of the single-page app of the four SPA entries. */
  spa: 'spaExample',
  publicWebSite: 'https://www.lumeno.example/',
  /** A screen of the shell by its full class name. */
  nativeScreen: 'android://com.lumeno.example.ExampleFragment',
} as const;

export const examplePageAddress = (page: string): string => `${ExamplePages.folder}${page}.html`;
