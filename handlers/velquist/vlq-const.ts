/** Paths are appended to the company's workforce address. */
export const vlqConst = {
  SUCCESS: 200,
  /** Time between two requests that keep the product's session alive, in milliseconds. */
  SESSION_KEEP_ALIVE_INTERVAL: 600_000,
  /** Where the shell keeps the device's push token. */
  GLOBAL_PROP_FCM_TOKEN: 'appFCMToken',
  HANDLER: 'velquist-handler',
  logoutEndpoint: `/user/logout?ts=${Date.now()}`,
  sessionResetEndpoint: '/session/reset',
  propertyEndpoint: '/property/get?context=container_web-common_embedded_strings.properties&cacheControl=',
  propertyFileName: 'container_web-common_embedded_strings.properties',
  menuItemsEndpoint: '/embedded/getMenuItems?isAll=true',
  mobilePushTokenEndPoint: '/mobileapp/pushtoken',
} as const;
