import type { ContentHit } from '@frame/contracts/search-api';

/** Company news and information: boxes group items. */
export const NEWS: (ContentHit & { text: string })[] = [
  { id: 'box-benefits', type: 'CONTENTBOX', title: 'Benefits', text: 'Health, retirement and everything around them.' },
  { id: 'box-safety', type: 'CONTENTBOX', title: 'Health and safety', text: 'What to do before somebody gets hurt.' },
  {
    id: 'item-open-enrolment',
    type: 'ITEM',
    title: 'Benefits enrolment opens on 2 November',
    text: 'You have three weeks to choose your plans for the coming year.',
  },
  {
    id: 'item-holiday-hours',
    type: 'ITEM',
    title: 'Opening hours over the holidays',
    text: 'Shifts between 24 December and 2 January, and how to swap them.',
  },
  {
    id: 'item-first-aid',
    type: 'ITEM',
    title: 'First aid refresher',
    text: 'Book a place in one of the six courses before the end of the month.',
  },
];
