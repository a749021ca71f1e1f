import { Injectable, NgModule, Pipe, type PipeTransform } from '@angular/core';
import type { I18nContentDetail } from './i18n-content';
import type { PerformancePersonRecord, PersonName } from './performance-person';

// These pipes are also created with `new`, so they can't use `inject()`.

type MaybePerson = PerformancePersonRecord | null | undefined;

const nameObjectOf = (person: MaybePerson): PersonName | null =>
  typeof person?.name === 'object' ? person.name : null;

function firstNameOf(person: MaybePerson): string {
  const name = nameObjectOf(person);
  if (name) return name.preferredName || name.firstName || '';
  return person?.preferredName || person?.preferred_name || person?.firstName || person?.first_name || '';
}

/** The preferred name, or else the first name, or else the last name. */
@Injectable({ providedIn: 'root' })
@Pipe({ name: 'performanceFirstName' })
export class PerformanceFirstNamePipe implements PipeTransform {
  transform(person: MaybePerson): string {
    return firstNameOf(person) || new PerformanceFullNamePipe().transform(person);
  }
}

@Injectable({ providedIn: 'root' })
@Pipe({ name: 'performanceFullName' })
export class PerformanceFullNamePipe implements PipeTransform {
  transform(person: MaybePerson): string {
    return `${this.getFirstName(person)} ${this.getLastName(person)}`.trim();
  }

  getFirstName(person: MaybePerson): string {
    return firstNameOf(person);
  }

  getLastName(person: MaybePerson): string {
    const name = nameObjectOf(person);
    return (name ? name.lastName : person?.lastName || person?.last_name) || '';
  }
}

interface FeedbackItem {
  title: unknown;
  subjectPeople?: readonly PerformancePersonRecord[] | null;
}

/** The person whom a feedback item is about. Returns a person unchanged. */
@Injectable({ providedIn: 'root' })
@Pipe({ name: 'performanceFeedbackSubjectPerson' })
export class PerformanceFeedbackSubjectPersonPipe implements PipeTransform {
  transform(item: MaybePerson | FeedbackItem): MaybePerson {
    if (!item) return null;
    if ('name' in item) return item;
    return 'title' in item ? item.subjectPeople?.[0] : null;
  }
}

const FALLBACK_LANGUAGE = 'en-US';

/** The text in the given language, or else in American English. Language tags must match exactly. */
@Injectable({ providedIn: 'root' })
@Pipe({ name: 'i18n', pure: false })
export class I18nPipe implements PipeTransform {
  transform(content: I18nContentDetail | null | undefined, languageTag?: string | null): string {
    const textIn = (tag: string) =>
      content?.resources?.find(resource => resource.languageTag?.toLowerCase() === tag.toLowerCase())?.text;
    return textIn(languageTag || FALLBACK_LANGUAGE) || textIn(FALLBACK_LANGUAGE) || '';
  }
}

export type InterpolationValues = Readonly<Record<string, string | null | undefined>>;

/** Fills the placeholders of a question, such as "{{SKILL_NAME}}". One without a value becomes an ellipsis. */
@Injectable({ providedIn: 'root' })
@Pipe({ name: 'performanceInterpolation' })
export class PerformanceInterpolationPipe implements PipeTransform {
  transform(text: string | null | undefined, values?: InterpolationValues | null): string {
    return (text ?? '').replace(/\{\{\s*([A-Z_]+)\s*\}\}/g, (_placeholder, key: string) => values?.[key] || '…');
  }
}

const PIPES = [
  I18nPipe,
  PerformanceFeedbackSubjectPersonPipe,
  PerformanceFirstNamePipe,
  PerformanceFullNamePipe,
  PerformanceInterpolationPipe,
];

/** Holds the pipes above. @public */
@NgModule({ imports: PIPES, exports: PIPES })
export class PerformancePipesModule {}

/** A person's record with the names as they are shown. @public */
export class PerformancePerson {
  private readonly fullNamePipe = new PerformanceFullNamePipe();
  private ownTeam?: { subordinates?: readonly unknown[] | null } | null;

  readonly id: string | undefined;
  readonly nameObject: PerformancePersonRecord['name'];

  constructor(readonly person: PerformancePersonRecord) {
    this.id = person.id;
    this.nameObject = person.name;
  }

  get firstName(): string {
    return this.fullNamePipe.getFirstName(this.person);
  }

  get lastName(): string {
    return this.fullNamePipe.getLastName(this.person);
  }

  set team(team: { subordinates?: readonly unknown[] | null } | null) {
    this.ownTeam = team;
  }

  get isManager(): boolean {
    return !!this.ownTeam?.subordinates?.length;
  }
}
