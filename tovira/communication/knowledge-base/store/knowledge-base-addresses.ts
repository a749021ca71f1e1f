import type {
  Article,
  ArticleFilters,
  Category,
  DatasetLevel,
  DatasetValue,
  Draft,
  HelpRequest,
  RequestComment,
  RequestForm,
  RequestStatus,
  SearchResult,
} from '../knowledge-base-api';

/** The lists in the store, with the type of their rows. */
export interface ListRows {
  categories: Category;
  /** By the slug of their category. */
  defaultForms: RequestForm;
  otherForms: RequestForm;
  /** By the ids of their categories. */
  articles: Article;
  relatedArticles: Article;
  /** By their group of statuses. */
  requests: HelpRequest;
  drafts: Draft;
  /** By the id of their request. */
  comments: RequestComment;
  /** Of the select that the user has opened last. */
  datasetValues: DatasetValue;
  searchResults: SearchResult;
}

/** The single records in the store, by their ids. */
export interface RecordValues {
  category: Category;
  article: Article;
  form: RequestForm;
  request: HelpRequest;
  /** By the id of the request. */
  requestForm: RequestForm;
  draft: Draft;
  dataset: DatasetLevel[];
  /** Of the request that is being edited, or of the draft that is being resumed. */
  currentForm: RequestForm;
}

/** Names one list in the store. There is no key where there is only one list of its kind. */
export interface ListAddress {
  list: keyof ListRows;
  key?: string;
}

/** Names one record in the store. */
export interface RecordAddress {
  record: keyof RecordValues;
  key?: string;
}

export type ArticlesQuery = ArticleFilters & { isRelatedArticles?: boolean };

export const articlesList = ({ categoriesIds, isRelatedArticles }: ArticlesQuery): ListAddress => ({
  list: isRelatedArticles ? 'relatedArticles' : 'articles',
  key: categoriesIds?.join(),
});

export const requestsList = (group: readonly RequestStatus[]): ListAddress => ({ list: 'requests', key: group.join() });
