import { toCamelCase } from './attributes';
import { designSystemVersion } from './version';

interface Analytics {
  isReady?: () => boolean;
  track: (name: string, properties: Record<string, string>) => void;
}

const REPORTED_ATTRIBUTES = 10;
const FRAMEWORK_ATTRIBUTE = /^_?ng/i;
/** These hold what a user typed or chose: account numbers, passwords, dates of birth. */
const VALUE_ATTRIBUTES = ['value', 'data-date-value', 'start-date', 'end-date', 'select-text'];
/** Their label names what the user chose, or the person or thing that a row shows. */
const LABELLED_BY_CONTENT = [
  'zuv-select',
  'zuv-select-custom',
  'zuv-radio-group',
  'zuv-date-range-selector',
  'zuv-item',
  'zuv-list-item',
  'zuv-tree-item',
];
/** Their marks tell which day the user has chosen. */
const CHOICES = ['zuv-calendar-day', 'zuv-calendar-grid-cell'];

/** Reports the use of an element to the page's analytics service, if that is ready. Call it after the first render. */
export function trackComponentUsage(element: Element | null | undefined): void {
  if (!element) return;
  const { pendo } = window as { pendo?: Analytics };
  if (!pendo?.isReady?.()) return;

  const selector = element.tagName.toLowerCase();
  const record: Record<string, string> = {
    version: designSystemVersion,
    selector,
    hostname: location.hostname,
    pathname: location.pathname,
  };
  for (const { name, value } of Array.from(element.attributes).slice(0, REPORTED_ATTRIBUTES)) {
    if (!FRAMEWORK_ATTRIBUTE.test(name) && !holdsUserValue(selector, name)) record[toCamelCase(name)] = value;
  }
  pendo.track(selector, record);
}

function holdsUserValue(selector: string, attribute: string): boolean {
  return (
    VALUE_ATTRIBUTES.includes(attribute) ||
    CHOICES.includes(selector) ||
    // The option that is "selected" is the user's choice.
    (selector === 'zuv-select-option' && ['label', 'meta-label'].includes(attribute)) ||
    (attribute === 'aria-label' && LABELLED_BY_CONTENT.includes(selector))
  );
}
