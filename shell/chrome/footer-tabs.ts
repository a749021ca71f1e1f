import { escapeMarkup } from './escape-markup';
import type { MenuItem } from './menu-model';

/** How the tabs are found and marked. */
export const FooterTabProperties = {
  data_id: 'data-id',
  tabClass: '.tab-btn',
  tabIconClass: 'tab-icon',
  parentClass: '.footer-button-group',
  activeClass: 'active',
  badgeValue: 'badge-value',
} as const;

export const ProductSpecificUrls = {
  /** On the main product's gateway: the number of open items in the user's inbox. */
  tovInboxCountApi: 'api/v1/inbox/items/todo/count',
  /** On the same gateway: the company's colours, also before a sign-in. */
  tovBrandingApi: 'api/v1/branding',
  /** The company's service that is that gateway. */
  tovGatewayExternalServiceName: 'Mobile.App.Gateway.External',
  /** On the workforce product's address. */
  velquistHomeUrl: '/pzr/home',
  velquistControlCenterUrl: '/controlCenter#/controlCenter',
} as const;

type TabItem = Pick<MenuItem, 'id' | 'label' | 'url' | 'icon'>;

export function dynamicFooterTabWithBadge(
  item: TabItem,
  moduleID: string,
  automationId: string,
  badgeValue: number | string,
): string {
  const badge = ` has-badge badge-position="top" badge-value="${escapeMarkup(badgeValue)}" badge-color="important"`;
  return tab(item, moduleID, automationId, badge);
}

export function dynamicFooterTabWithoutBadge(item: TabItem, moduleID: string, automationId: string): string {
  return tab(item, moduleID, automationId, '');
}

function tab({ id, label, url, icon }: TabItem, moduleID: string, automationId: string, badge: string): string {
  return (
    `<a class="tab-btn" aria-label="${escapeMarkup(label)}" tabindex="0" role="button"` +
    ` data-url="${escapeMarkup(url)}" data-id="${escapeMarkup(id)}"` +
    ` data-moduleid="${escapeMarkup(moduleID)}" data-automationid="${escapeMarkup(automationId)}">` +
    `<zuv-icon class="tab-icon" aria-hidden="true" name="${escapeMarkup(icon)}"${badge}></zuv-icon>` +
    `<span aria-hidden="true" class="label">${escapeMarkup(label)}</span></a>`
  );
}
