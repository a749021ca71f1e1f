/** HR help at the gateway: its paths and records. */

const BASE = '/api/v2/employee';

export const HrsdPath = {
  clientSettings: `${BASE}/client/settings`,
  upload: `${BASE}/upload`,
  dataset: `${BASE}/knowledge-base-datasets/:id`,
  datasetValues: `${BASE}/knowledge-base-datasets/:id/values`,
  categories: `${BASE}/knowledge-base-categories`,
  category: `${BASE}/knowledge-base-categories/:id`,
  articles: `${BASE}/knowledge-base-articles`,
  article: `${BASE}/knowledge-base-articles/:id`,
  search: `${BASE}/knowledge-base-search`,
  forms: `${BASE}/request-forms`,
  form: `${BASE}/request-forms/:id`,
  requests: `${BASE}/requests`,
  request: `${BASE}/requests/:id`,
  requestForm: `${BASE}/requests/:id/form`,
  reopen: `${BASE}/requests/:id/reopen`,
  comments: `${BASE}/requests/:id/comments`,
  pageCount: `${BASE}/requests/:id/attachments/:attachmentId/page-count`,
  preview: `${BASE}/requests/:id/attachments/:attachmentId/pages/:page`,
  drafts: `${BASE}/request-drafts`,
  draft: `${BASE}/request-drafts/:id`,
  draftForm: `${BASE}/request-drafts/:id/form`,
  draftAttachment: `${BASE}/request-drafts/:id/attachments/:attachmentId`,
} as const;

export const HRSD_AUTHORIZATION = 'Hrsd-Authorization';
export const NEXT_CURSOR = 'next-cursor';
export const PAGE_SIZE = 20;
export const EMBED = ['creator', 'employee'] as const;

export enum RequestStatus {
  CREATED = 'created',
  PENDING = 'pending',
  OPENED = 'opened',
  CLOSED = 'closed',
  ARCHIVED = 'archived',
  DRAFT = 'draft',
}
export const OPEN_GROUP = [RequestStatus.CREATED, RequestStatus.PENDING, RequestStatus.OPENED] as const;
export const CLOSED_GROUP = [RequestStatus.CLOSED, RequestStatus.ARCHIVED] as const;

export enum FieldType {
  TEXT = 'text',
  PARAGRAPH = 'paragraph',
  EMAIL = 'email',
  DATE = 'date',
  NUMBER = 'number',
  MULTIPLE_ANSWER = 'multiple_answer',
  RADIO = 'radio',
  RADIO_BUTTONS = 'radio_buttons',
  DROPDOWN = 'dropdown',
  FILE = 'file',
  DATASET_DROPDOWN = 'dataset_dropdown',
  CHECKBOX = 'checkbox',
}

export enum DocumentType {
  FILES = 'files',
  COMMENTS = 'comments',
  ATTACHMENTS = 'attachments',
}

/** One language's wording. Its code has any case, such as "en-us". */
export interface Version {
  language_code?: string;
}

export interface Category {
  id: string;
  slug: string;
  disable_default_form?: boolean;
  versions?: (Version & { name: string; description?: string })[];
}

export interface Article {
  id: string;
  categories_ids?: string[];
  /** `body` is markup; its pictures may have paths at the gateway. */
  versions?: (Version & { title: string; body?: string })[];
}

export interface ArticleFilters {
  embeddedInfo?: string[] | null;
  featuredOnEmployeeHomepage?: boolean | null;
  permanentOnEmployeeHomepage?: boolean | null;
  onceOnEmployeeHomepage?: boolean | null;
  categoriesIds?: readonly string[] | null;
  searchText?: string | null;
  sort?: string | null;
}

export interface Attachment {
  id: string;
  name: string;
}

export interface UploadResult {
  id: string;
  filename: string;
}

export interface DatasetLevel {
  level: number;
  name: string;
}

/** Its `id` is the `dimensionId` of the values below it. */
export interface DatasetValue {
  id?: string;
  name: string;
}

export interface FormField {
  slug: string;
  label: string;
  type_id: FieldType;
  required?: boolean;
  multiple?: boolean;
  /** Answers may have a choice's value in another form: 2 for "2". And HR may have removed the chosen one since. */
  items?: { value: string; label: string; description?: string }[];
  /** Texts, a number, true, an `UploadResult`, or a `DatasetValue` for each level. */
  values?: unknown[];
  dataset_id?: string;
  placeholder?: string;
  /** Markup. */
  description?: string;
}

/** The field shows only while the one it depends on holds one of the values. */
interface FormCondition {
  field_id: string;
  depends_on: string;
  /** Texts, numbers, or true or false for a checkbox. For a dataset field: ids or names. */
  values?: unknown[];
}

interface FormDefinition {
  description?: string;
  fields?: FormField[];
  conditions?: FormCondition[];
}

export interface RequestForm {
  id: string;
  name?: string;
  is_default?: boolean;
  /** Markup shown after a submission. */
  success_message?: string;
  /** Of a request or draft: its fields hold the answers. */
  form_definition: FormDefinition;
}

export const isTextField = ({ type_id }: FormField) => type_id === FieldType.TEXT || type_id === FieldType.PARAGRAPH;

/** Whether a default form requires an answer that isn't a text, or has questions that depend on other answers. */
export const needsFullForm = ({ form_definition: { fields = [], conditions } }: RequestForm): boolean =>
  !!conditions?.length || fields.some(field => field.required && !isTextField(field));

export interface FieldAnswer {
  field_id: string;
  values: unknown[];
}

/** What a new request or draft consists of, or what changes in it. */
export interface RequestBody {
  form_id: string;
  form_data: FieldAnswer[];
  /** New files. Those that the request or draft already has stay. */
  attachments?: { upload_id: string }[];
  /** The draft that becomes this request. */
  draft_id?: string;
  /** For a default form, which serves several categories. */
  category_slug?: string;
}

/** Without files, there is no list: an empty one could be taken for "remove all". */
export const attachmentsOf = (files: readonly Attachment[]): Pick<RequestBody, 'attachments'> =>
  files.length ? { attachments: files.map(({ id }) => ({ upload_id: id })) } : {};

export interface HelpRequest {
  id: string;
  name?: string;
  status: RequestStatus;
  request_number?: number;
  closed_at?: string;
  read_only?: boolean;
  attachments?: Attachment[];
}

export interface Draft {
  id: string;
  name?: string;
  updated_at: string;
  attachments?: Attachment[];
}

export interface RequestComment {
  id: string;
  content: string;
  created_at: string;
  creator?: { external_id?: string; name?: string };
  attachments?: Attachment[];
}

export interface NewComment extends Pick<RequestBody, 'attachments'> {
  content: string;
  reopen: boolean;
}

export type SearchResult =
  { type: 'CATEGORY'; item: Category } | { type: 'ARTICLE'; item: Article } | { type: 'FORM'; item: RequestForm };

/** An answer as the texts that a condition may name. */
const textsOf = (answer: unknown): string[] =>
  (typeof answer === 'object' ? Object.values(answer ?? {}) : [answer]).map(String);

/** Whether a field is visible. A field that depends on a hidden one is hidden, too. */
export function isFieldVisible(
  slug: string,
  { fields = [], conditions = [] }: FormDefinition,
  answersOf: (slug: string) => readonly unknown[],
): boolean {
  // Leaves out the field's own conditions, so that two fields that depend on each other don't recurse forever.
  const others = conditions.filter(({ field_id }) => field_id !== slug);
  return conditions
    .filter(({ field_id }) => field_id === slug)
    .every(({ depends_on, values = [] }) => {
      const answers = answersOf(depends_on);
      const isUnticked =
        !answers.length && fields.some(field => field.slug === depends_on && field.type_id === FieldType.CHECKBOX);
      return (
        (isUnticked ? [false] : answers).flatMap(textsOf).some(text => values.map(String).includes(text)) &&
        isFieldVisible(depends_on, { fields, conditions: others }, answersOf)
      );
    });
}
