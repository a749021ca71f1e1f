import { Injectable } from '@angular/core';

/** What it takes to name a person. */
export interface InsightPerson {
  eeid: string;
  firstName: string;
  lastName: string;
  preferredName?: string | null;
}

@Injectable({ providedIn: 'root' })
export class InsightsBaseService {
  toEEId(person: InsightPerson): string {
    return person.eeid;
  }

  toFullName({ preferredName, firstName, lastName }: InsightPerson): string {
    return `${preferredName || firstName} ${lastName}`;
  }
}
