/*
 * Chooses the wording that HR help's records show for the signed-in language. Category and article
 * getters go through one private picker, which ranks a record's versions against the current
 * language; forms have a single name, and statuses come from a fixed table. The language is a
 * signal that is read on each call, so a template that calls a getter follows a language change.
 */
import { Injectable, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslationService } from '@frame/language';
import { STATUS_TONES, type StatusTone } from '@tovira/ui';
import { RequestStatus, type Article, type Category, type RequestForm, type Version } from './knowledge-base-api';

/**
 * The labels are translation keys, which callers still have to translate. The Record type makes a
 * new status without an entry a compile error.
 */
const STATUSES: Record<RequestStatus, { label: string; tone: StatusTone }> = {
  [RequestStatus.CREATED]: { label: 'hrsd.new', tone: STATUS_TONES.open },
  [RequestStatus.PENDING]: { label: 'hrsd.pending', tone: STATUS_TONES.pending },
  [RequestStatus.OPENED]: { label: 'hrsd.inProgress', tone: STATUS_TONES.inProgress },
  [RequestStatus.CLOSED]: { label: 'hrsd.closed', tone: STATUS_TONES.done },
  [RequestStatus.ARCHIVED]: { label: 'hrsd.archived', tone: STATUS_TONES.inactive },
  [RequestStatus.DRAFT]: { label: 'hrsd.draft', tone: STATUS_TONES.draft },
};

/** Names of HR help's records in the user's language. */
@Injectable({ providedIn: 'root' })
export class HrsdTextsService {
  private readonly translation = inject(TranslationService);
  private readonly language = toSignal(this.translation.currentLang$);

  get preferredLanguage(): string {
    // Lower case, because `pick` compares lower-case codes.
    return this.language()?.toLowerCase() || 'en-us';
  }

  getCategoryName(category: Category): string {
    return this.pick(category.versions)?.name ?? this.translation.instant('hrsd.unnamed');
  }

  getCategoryDescription(category: Category): string {
    return this.pick(category.versions)?.description ?? '';
  }

  getArticleDetailVersion(article: Article) {
    return this.pick(article.versions);
  }

  getArticleName(article: Article): string {
    return this.getArticleDetailVersion(article)?.title ?? this.translation.instant('hrsd.unnamed');
  }

  getFormName({ name }: RequestForm): string {
    // Unlike `??` in the getters above, `||` also replaces an empty name.
    return name || this.translation.instant('hrsd.unnamed');
  }

  getStatus(status: RequestStatus) {
    return STATUSES[status] ?? { label: 'hrsd.open', tone: STATUS_TONES.open };
  }

  /** The user's language and region, else the language, else English, else whatever there is. */
  private pick<T extends Version>(versions: readonly T[] = []): T | undefined {
    // For "fr-CA" these are "fr-ca", "fr", "en" and "". Each version starts with "", so the first
    // in the list is the last resort.
    const beginnings = [this.preferredLanguage, this.preferredLanguage.split('-')[0], 'en', ''];
    return beginnings
      .flatMap(start => versions.filter(({ language_code = '' }) => language_code.toLowerCase().startsWith(start)))
      .at(0);
  }
}
