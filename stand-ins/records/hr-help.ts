/*
 * Holds the knowledge base's categories, articles and request forms, and a tree of sites for the
 * forms' dataset fields. Categories come first, because the default question form derives its own
 * list from them. Articles refer to a category by its prefixed id, forms by its bare slug. Form
 * conditions refer to fields by slug and to answers by value, so renaming a slug or a label can
 * disconnect them. Sites are looked up one level at a time through sitesBelow.
 */
import {
  FieldType,
  type Article,
  type Category,
  type DatasetValue,
  type RequestForm,
} from '@tovira/communication/knowledge-base/knowledge-base-api';

/** Articles and forms in the made-up companies' HR knowledge base. */

type With<Name extends keyof Entry, Entry> = Entry & Required<Pick<Entry, Name>>;

/**
 * Name and fields are optional in the API's type but required here, so code that reads these forms
 * needs no checks for them.
 */
export interface HelpForm extends With<'name', RequestForm> {
  /** The slugs of the categories that offer it. */
  categories: string[];
  form_definition: With<'fields', RequestForm['form_definition']>;
}

/**
 * The id is the slug with "cat-" in front, and article() builds its references in the same way, so
 * both have to change together. `more` is spread last and can therefore add properties or replace
 * the ones above.
 */
const category = (
  slug: string,
  name: string,
  description: string,
  french: [string, string],
  more = {},
): With<'versions', Category> => ({
  id: `cat-${slug}`,
  slug,
  versions: [
    { language_code: 'en-us', name, description },
    { language_code: 'fr-ca', name: french[0], description: french[1] },
  ],
  ...more,
});

/**
 * The slugs are repeated as plain strings in ARTICLES and FORMS, where the compiler doesn't
 * compare them with this list. A new category is offered the general question form without further
 * changes, as that form leaves out only "pay".
 */
export const CATEGORIES = [
  category('pay', 'Pay and taxes', 'Pay days, corrections and letters for your bank', [
    'Paie et impôts',
    'Jours de paie, corrections et lettres',
  ]),
  category('leave', 'Leave', 'Parental, medical and unpaid leave', [
    'Congés',
    'Congés parentaux, de maladie et sans solde',
  ]),
  category('workplace', 'Workplace', 'Equipment, badges and moving to another site', [
    'Milieu de travail',
    'Équipement, badges et mutations',
  ]),
  category('policies', 'Policies', 'The rules that hold for everyone', ['Politiques', 'Les règles communes'], {
    disable_default_form: true,
  }),
];

/**
 * The pay-days article embeds this address in its HTML, so a change here also changes the
 * article's body.
 */
export const PAY_CYCLE_PICTURE = '/api/v2/employee/knowledge-base-pictures/pay-cycle.svg';

/**
 * Takes bare slugs and turns them into category ids: ['leave', 'pay'] becomes ['cat-leave',
 * 'cat-pay'], which puts one article into two categories. The body is HTML and is used as it is.
 * Unlike categories, articles have an English version only.
 */
const article = (id: string, slugs: string[], title: string, body: string): Required<Article> => ({
  id,
  categories_ids: slugs.map(slug => `cat-${slug}`),
  versions: [{ language_code: 'en-us', title, body }],
});

/**
 * The position determines the article's id: "Data protection" is the ninth entry and becomes
 * policy-9. An entry added anywhere but at the end renumbers those after it.
 */
const POLICIES = [
  'Anti-harassment',
  'Attendance',
  'Breaks and meals',
  'Business travel',
  'Code of conduct',
  'Company vehicles',
  'Confidentiality',
  'Conflicts of interest',
  'Data protection',
  'Dress code',
  'Drugs and alcohol',
  'Emergency closures',
  'Equal opportunity',
  'Expenses',
  'Gifts and hospitality',
  'Health and safety',
  'Overtime',
  'Passwords and devices',
  'Referrals',
  'Remote work',
  'Social media',
  'Training',
  'Visitors',
];

/**
 * Five articles written by hand, then one for each of the 23 policies, 28 in all. The generated
 * ones differ only in their id and in the policy's name, which is put into lower case inside the
 * sentence.
 */
export const ARTICLES = [
  article(
    'pay-days',
    ['pay'],
    'When you are paid',
    `<p>You are paid <b>every two weeks</b>, for the period that has just ended.</p><img src="${PAY_CYCLE_PICTURE}" alt="Two weeks of work, then pay day"><ul><li>Submit your timesheet by the period's last day.</li><li>Your statement is in the app on pay day.</li></ul>`,
  ),
  article(
    'pay-mistake',
    ['pay'],
    'If your pay looks wrong',
    '<p>Compare the hours on your statement with your timesheet first. If they differ, send a <i>Pay correction</i>: we correct mistakes with the next pay.</p>',
  ),
  article(
    'parental-leave',
    ['leave', 'pay'],
    'Parental leave and your pay',
    '<p>Tell us at least four weeks ahead. The first twelve weeks are paid in full, and your benefits go on.</p>',
  ),
  article(
    'sick-notes',
    ['leave'],
    'When we need a medical note',
    '<p>From the fourth day of an illness. A photo of the note is enough.</p>',
  ),
  article(
    'lost-badge',
    ['workplace'],
    'If you lose your badge',
    '<p>Tell reception at once, so that it is blocked. You get a day pass until the new one is ready.</p>',
  ),
  ...POLICIES.map((name, index) =>
    article(
      `policy-${index + 1}`,
      ['policies'],
      `${name} policy`,
      `<p>This policy holds for all employees at all sites. It is reviewed every year.</p><p>Ask your manager or HR about anything that concerns ${name.toLowerCase()}.</p>`,
    ),
  ),
];

/**
 * Derives the value from the label: "For a time" becomes "for-a-time". The conditions in FORMS
 * compare with such values, so rewording a label there means changing the condition too.
 */
const choices = (...labels: string[]) =>
  labels.map(label => ({ label, value: label.toLowerCase().replaceAll(' ', '-') }));

export const SITES_DATASET = 'sites';
/**
 * Levels count from 1 and follow the nesting of SITES: country 1, region 2, site 3.
 */
export const SITE_LEVELS = ['Country', 'Region', 'Site'].map((name, index) => ({ level: index + 1, name }));
/**
 * Countries contain regions, and regions contain lists of sites. The names become parts of ids
 * that are split at "/", so a name must not contain a slash. Ohio has 26 sites, "Depot 1" to
 * "Depot 26".
 */
const SITES: Record<string, Record<string, string[]>> = {
  Canada: { Ontario: ['Ottawa', 'Toronto'], Quebec: ['Montréal', 'Sherbrooke'] },
  'United States': {
    Ohio: Array.from({ length: 26 }, (_, index) => `Depot ${index + 1}`),
    Texas: ['Austin', 'Dallas'],
  },
  // Has neither regions nor sites.
  'From home': {},
};

/** The child values of the value with this id; ids are paths. Without an id, the countries. */
export function sitesBelow(parentId = ''): DatasetValue[] {
  // Splitting an empty text gives one empty part, so `country` is falsy and the countries are
  // returned. For "Canada", `region` is undefined and the regions follow; "Canada/Quebec" leads to
  // Montréal and Sherbrooke.
  const [country, region] = parentId.split('/');
  // Unknown countries or regions give an empty list instead of an error, and so does "From home",
  // which has nothing below it.
  const names = !country
    ? Object.keys(SITES)
    : !region
      ? Object.keys(SITES[country] ?? {})
      : (SITES[country]?.[region] ?? []);
  // A country's id is its bare name; below that, the parent's id goes in front, as in
  // "Canada/Quebec/Sherbrooke". A returned id can thus be passed back in to get the next level.
  return names.map(name => ({ id: parentId ? `${parentId}/${name}` : name, name }));
}

/**
 * The two default forms share out the categories: pay-question has "pay", and question has the
 * others, so no category has two defaults. In a condition, `field_id` and `depends_on` are slugs
 * of fields in the same form. The values have the type of the answer: false for the checkbox
 * "told", a derived text such as "by-email" for choices, and a country's id for "site".
 */
export const FORMS: HelpForm[] = [
  {
    id: 'question',
    name: 'Question to HR',
    is_default: true,
    categories: CATEGORIES.map(({ slug }) => slug).filter(slug => slug !== 'pay'),
    form_definition: {
      fields: [
        { slug: 'subject', label: 'Subject', type_id: FieldType.TEXT, required: true },
        { slug: 'question', label: 'Your question', type_id: FieldType.PARAGRAPH, required: true },
      ],
    },
  },
  {
    id: 'pay-question',
    name: 'Question about your pay',
    is_default: true,
    categories: ['pay'],
    form_definition: {
      fields: [
        { slug: 'question', label: 'Your question', type_id: FieldType.PARAGRAPH, required: true },
        { slug: 'pay_day', label: 'Pay day', type_id: FieldType.DATE, required: true },
      ],
    },
  },
  {
    id: 'pay-correction',
    name: 'Pay correction',
    categories: ['pay'],
    success_message: '<p>Thank you. Payroll answers <b>within two working days</b>.</p>',
    form_definition: {
      fields: [
        { slug: 'pay_day', label: 'Pay day', type_id: FieldType.DATE, required: true },
        { slug: 'hours', label: 'Hours missing', type_id: FieldType.NUMBER },
        { slug: 'details', label: 'What is wrong?', type_id: FieldType.PARAGRAPH, required: true },
        { slug: 'cause', label: 'Cause', type_id: FieldType.DROPDOWN, items: choices('Missing punch', 'Wrong rate') },
        {
          slug: 'parts',
          label: 'Parts of your pay',
          type_id: FieldType.MULTIPLE_ANSWER,
          multiple: true,
          items: choices('Base pay', 'Overtime', 'Night premium'),
        },
        { slug: 'site', label: 'Where you worked', type_id: FieldType.DATASET_DROPDOWN, dataset_id: SITES_DATASET },
        { slug: 'province', label: 'Province that you live in', type_id: FieldType.TEXT },
        { slug: 'receipts', label: 'Receipts', type_id: FieldType.FILE, multiple: true },
        { slug: 'told', label: 'My manager knows of this mistake', type_id: FieldType.CHECKBOX },
        { slug: 'why_not', label: 'Why not?', type_id: FieldType.TEXT },
      ],
      conditions: [
        { field_id: 'province', depends_on: 'site', values: ['Canada'] },
        { field_id: 'why_not', depends_on: 'told', values: [false] },
      ],
    },
  },
  {
    id: 'site-move',
    name: 'Move to another site',
    categories: ['workplace'],
    form_definition: {
      description: 'Talk to your manager first. A move takes about a month.',
      fields: [
        { slug: 'subject', label: 'Subject', type_id: FieldType.TEXT, required: true },
        {
          slug: 'site',
          label: 'New site',
          type_id: FieldType.DATASET_DROPDOWN,
          dataset_id: SITES_DATASET,
          required: true,
          description: 'Only sites with <b>open places</b> are listed.',
        },
        { slug: 'start', label: 'Earliest start', type_id: FieldType.DATE },
        {
          slug: 'duration',
          label: 'For how long?',
          type_id: FieldType.RADIO_BUTTONS,
          required: true,
          items: [
            { label: 'For good', value: 'for-good', description: 'You get a new contract.' },
            ...choices('For a time'),
          ],
        },
        { slug: 'months', label: 'Months', type_id: FieldType.NUMBER, required: true, placeholder: '1–24' },
        {
          slug: 'reason',
          label: 'Reason',
          type_id: FieldType.DROPDOWN,
          items: choices('Family', 'Career', 'Shorter commute'),
        },
        {
          slug: 'equipment',
          label: 'Equipment to move',
          type_id: FieldType.MULTIPLE_ANSWER,
          multiple: true,
          items: choices('Laptop', 'Monitor', 'Chair', 'Tools'),
        },
        {
          slug: 'contact',
          label: 'How shall we answer?',
          type_id: FieldType.RADIO,
          items: choices('Here', 'By email'),
        },
        { slug: 'email', label: 'Email address', type_id: FieldType.EMAIL, required: true },
        { slug: 'remarks', label: 'Remarks', type_id: FieldType.PARAGRAPH },
        {
          slug: 'approval',
          label: 'Your manager’s approval',
          type_id: FieldType.FILE,
          description: 'A photo or PDF of up to 2 MB.',
        },
        { slug: 'agreed', label: 'My manager knows of this request', type_id: FieldType.CHECKBOX, required: true },
      ],
      conditions: [
        { field_id: 'months', depends_on: 'duration', values: ['for-a-time'] },
        { field_id: 'email', depends_on: 'contact', values: ['by-email'] },
      ],
    },
  },
];
