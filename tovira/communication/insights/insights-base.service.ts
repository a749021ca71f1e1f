/*
 * Reads a person's id and builds their display name.
 */
import { Injectable } from '@angular/core';
import type { InsightPerson } from './insights-api';

@Injectable({ providedIn: 'root' })
export class InsightsBaseService {
  toEEId(person: InsightPerson): string {
    return person.eeid;
  }

  toFullName({ preferredName, firstName, lastName }: InsightPerson): string {
    // An empty preferred name also gives way to the first name, and a missing last name leaves no
    // trailing space.
    return [preferredName || firstName, lastName].filter(Boolean).join(' ');
  }
}
